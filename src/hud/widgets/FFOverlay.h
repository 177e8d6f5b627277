// What lies over the battle while time runs fast: arrows that blink, a sun that flickers, and lines that run up the
// screen. It keeps its pace whatever the game's speed is.
#pragma once

#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"

// Shows it and takes it away. There is one as long as a battle is on the screen.
class OverlayManager : public Component {
public:
    static OverlayManager* instance() { return _instance.get(); }
    void ToggleFastForward(bool on);

    void onCreate() override { _instance = this; }
    void fields(Fields& f) override;

private:
    inline static Ref<OverlayManager> _instance;
    Ref<SceneObject> ffOverlay;
};

// The arrows and the sun, for as long as its object is active.
class FFOverlay : public Component {
public:
    void onEnable() override;
    void onDisable() override;  // the sun shines as before
    void onStep() override;
    void fields(Fields& f) override;

private:
    Ref<SceneObject> arrows;
    float arrowFlickerGap = 0.5f, lightFlickerGap = 0.3f;  // seconds

    float secondsToArrows = 0.0f, secondsToLight = 0.0f;
    Ref<Light> mapLight;
    float lightIntensity = 0.0f;  // at full strength
    bool isDimmed = false;
};

// One of the lines. It trembles, and its parent climbs and comes back from below.
class Scanline : public Component {
public:
    void onEnable() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    float moveSpeed = 5.0f;  // a frame
    float topThreshold = 800.0f, bottomThreshold = -1050.0f;
    float tremble = 12.0f;
    bool rises = true;
};
