// The root system of all screens, the HUD included. A screen opens two frames after it is asked for, so that the old
// one can disappear first.
#pragma once

#include "framework/screens/RVCoreSystem.h"

class UI_MenuSystem : public RVCoreSystem {
public:
    static UI_MenuSystem* instance() { return _instance.get(); }

    void init() override;
    void openUIScreen(std::string_view key, std::string_view customInputVal = "") override;
    void trackUIScreen(std::string_view screenName) override;

    // While a switch is under way; the loading interstitial sets it again for itself.
    bool Loading() const { return _loading; }
    void setLoading(bool loading) { _loading = loading; }

    void ResetUICameras();                            // after the screen's size changed
    static void fitCamera(Camera& camera);            // sees the whole screen; settles UIScale as well
    static float UIScale() { return _uiScale; }       // pixels an interface unit spans: the shorter side has 768 units
    static void reset() { _uiScale = scaleAtStart; }  // for tests

    // The darkened background that the menus share.
    void CreateBG();
    void DestructBG(bool justHide);
    static void fillScreen(RVBaseObject& picture);  // whatever the screen's shape

    bool ShowCustomCursor() const { return showCustomCursor; }
    void setShowCustomCursor(bool show);

    void onStep() override;
    void fields(Fields& f) override;

    Ref<Camera> uiCam;
    Ref<Camera> uiCam_maskLayers;  // for scrolled lists and topmost pop-ups; follows uiCam

private:
    inline static Ref<UI_MenuSystem> _instance;
    static constexpr float scaleAtStart = 0.55f;
    inline static float _uiScale = scaleAtStart;

    std::string _delayedScreenOpenDest, _delayedScreenInputVal;
    int _delayedScreenCounter = 0;  // frames until the switch
    Ref<RVBaseObject> _bg;
    bool _loading = false;
    bool showCustomCursor = false;
};
