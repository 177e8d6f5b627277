// The base of every screen: builds all its content when it opens, destroys it all when it closes, and in between knows
// which of its controls is touched.
//
// Sizes are interface units: the screen is 768 of them high, y counts up from its middle, and smaller z is nearer. Each
// object created through a screen lies half a unit nearer than the one before.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Input.h"
#include "framework/screens/RVSubSystem.h"
#include "framework/screens/RVUIInteraction.h"
#include "framework/tools/Palette.h"

// How a button with a label looks; name only what differs.
struct ButtonLook {
    static constexpr float labelRise = 4.5f;  // a raised button has a lip below its face
    Color color = Palette::gcol_btnBlue, labelColor = Palette::gcol_btnTextLabelDarkBlue;
    std::string_view font = Palette::font_subHeading, sprite = "gRectangularBtnA";
    float width = 1.0f, height = 1.0f;  // times the sprite's

    // for fitted buttons, which are as wide as their parent
    bool isHalf = false;  // or half as wide
    float inset = 0.0f;   // taken from that
};

class RVUIScreenBase : public RVSubSystem {
public:
    static constexpr Vec3 ALIGNMENT_CENTRE{0, 0, 0}, ALIGNMENT_LEFT{-1, 0, 0}, ALIGNMENT_RIGHT{1, 0, 0},
        ALIGNMENT_TOP{0, 1, 0}, ALIGNMENT_BOTTOM{0, -1, 0}, ALIGNMENT_TOPLEFT{-1, 1, 0};

    // life
    void init(RVCoreSystem* parentSystem) override;
    virtual void openScreen();
    virtual void closeScreen();
    virtual void createScreenArrangement() {}  // screens build their content here
    virtual void destructObjects();
    virtual void goBackHandler() {}  // the back key
    virtual Camera* screenCamera() const;
    bool ScreenOpen() const { return _screenOpen; }
    void setCustomInputVal(std::string_view value) { _customInputVal = value; }
    const std::string& readCustomInputVal() const { return _customInputVal; }
    void ResetZStack(float value) { _zStack = value; }

    // measures; the safe area is free of notches and system bars, "real" means the whole screen
    float width() const;
    float height() const;
    float leftBorder() const { return width() * -0.5f; }
    float rightBorder() const { return width() * 0.5f; }
    float bottomBorder() const { return height() * -0.5f; }
    float topBorder() const { return height() * 0.5f; }
    float realWidth() const;
    float realHeight() const;
    float realLeftBorder() const { return realWidth() * -0.5f; }
    float realRightBorder() const { return realWidth() * 0.5f; }
    float realBottomBorder() const { return realHeight() * -0.5f; }
    float realTopBorder() const { return realHeight() * 0.5f; }
    float innerPaddingSide() const { return _paddingSide * 0.5f; }  // of panels
    float innerPaddingVertical() const { return _paddingVertical * 0.5f; }

    // Layouts: templates whose children mark where things go, and by their scale how large a box they have there.
    void initLayoutDictionaryFromTransform(const Template& layout);
    float getLayoutObjectWidth(std::string_view name) const;
    RVBaseObject* transferLayoutObjectToScreenObject(std::string_view name);
    void setObjTransformFromLayoutObj(SceneObject& object, std::string_view layoutObject, Vec3 outerAlignment);

    // widgets
    void CreatePanelUnderlay(RVBaseObject& parent, Color underlayColor, Color backwashColor);
    RVBaseObject* createLabeledRectangularBtn(std::string_view label, const ButtonLook& look = {});
    RVBaseObject* createFittedLabeledRectangularBtn(std::string_view label, RVBaseObject& parent,
                                                    const ButtonLook& look = {});  // lies on its parent
    RVBaseObject* createSkillCircle(int number, float scale);
    template <class Badge>  // which shows the number: InitNotificationCircle(object, number)
    Badge* setNotificationOnObject(RVBaseObject& object, int number, bool top, bool right);

    // Touches. Buttons are made with onClick().
    void setObjectInteraction(RVBaseObject& control, RVUIInteraction::Handler handler,
                              const TouchOptions& options = {});
    void purgeRedundantInteractions();
    RVBaseObject* controlAt(Vec3 position) const;  // whose area lies in front there; none on bare ground
    void SetObjectHoverInteraction(SceneObject& object, Color defaultColor = {0, 0, 0, 0},
                                   SceneObject* altRecolorObject = nullptr);

    // In this frame, for what follows a finger wherever it goes. Screens over the game hear what they keep from it.
    virtual std::span<const Touch> touches() const { return Input::touches(); }
    virtual float wheel() const { return Input::wheel(); }

    // Something else takes the place of what the player saw, and whoever still presses that lets go. For a moment,
    // fingers that come down reach nobody. Screens and everything with a panel underlay say so by themselves.
    void startPage();
    void letGo();                                 // something lies over the whole screen
    void expectTapOn(const RVBaseObject& going);  // it goes by itself, and taps that come late mean nothing else
    // Whether it came down on something of this screen: then it means nothing to what lies below.
    bool holds(int finger) const { return heldFingers.contains(finger); }

    virtual void playKey(const RVBaseObject& /*field*/, bool /*isDone*/) {}  // typed into it; done: with Enter

    SecondTaps::Target targetAt(Vec3 position) const override;
    bool handleDown(int finger, Vec3 position) override;
    bool handleUp(int finger, Vec3 position) override;
    void handleCancel(int finger) override;
    bool handleHover(int finger, Vec3 position) override;

    std::string screenKey;

protected:
    void place(RVBaseObject& object) override;
    void placeTyped(RVBaseObject& object) override;
    void reBuildBaseObj();
    virtual void playClick(const SfxItem& sound, const RVBaseObject* control);  // which may have gone by now

    std::string _customInputVal;
    float _zStack = -1.0f;
    std::map<std::string, std::shared_ptr<RVUIInteraction>, std::less<>> _interactions;  // by the collider's name
    int _interactionID = 0;
    LayerMask hitMask;
    bool _screenOpen = false;
    Ref<SceneObject> _layoutTransform;
    std::map<std::string, Ref<SceneObject>, std::less<>> _layoutObjects;
    float _adjustedScreenScale = 1.0f;  // for the screens' own use
    Ref<SceneObject> _uiObjects;        // holds what the screen creates
    float _paddingSide = 14.0f, _paddingVertical = 14.0f;

private:
    struct Hit {
        bool any = false;  // something of this screen lies there
        std::shared_ptr<RVUIInteraction> interaction;
    };
    void endHover();
    Hit hitAt(Vec3 position) const;
    std::shared_ptr<RVUIInteraction> nearestNeighbour(const std::shared_ptr<RVUIInteraction>& hit, Vec2 place) const;
    std::vector<std::shared_ptr<RVUIInteraction>> allInteractions() const;  // handlers may add and remove some
    BoxCollider& colliderOf(RVBaseObject& control) const;
    void createTouchArea(RVUIInteraction& interaction, const TouchOptions& options) const;
    static void putIntoCorner(RVBaseObject& badge, const RVBaseObject& object, bool top, bool right);
    void buildButton(RVBaseObject& container, std::string_view label, Vec2 size, const ButtonLook& look);

    class Cover;
    FirstGlance glanceAtPage;
    std::set<int> heldFingers;  // as far as they are down
};

template <class Badge>
Badge* RVUIScreenBase::setNotificationOnObject(RVBaseObject& object, int number, bool top, bool right) {
    Badge* badge = createCustomObject<Badge>("notificationCircle");
    badge->InitNotificationCircle(object, number);
    putIntoCorner(*badge, object, top, right);
    return badge;
}
