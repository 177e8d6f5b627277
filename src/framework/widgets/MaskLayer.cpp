/*
 * Puts objects on the menus' mask layer and covers what sticks out of a scrolled window. Each
 * object moved there gets a guest component, and the guests together switch the layer's camera on
 * and off. The occluders are children of their window and so move along with it.
 */
#include "framework/widgets/MaskLayer.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/tools/RVTools.h"

namespace {

// Keeps the camera on while its object is shown.
class MaskLayerGuest : public Component {
public:
    void onEnable() override { update(true); }
    void onDisable() override { update(false); }

private:
    void update(bool isShown) {
        const UI_MenuSystem* menus = UI_MenuSystem::instance();
        if (!menus) return;
        // The guest's own state comes in as isShown, so it skips itself; one other guest awake is
        // enough to keep the camera on.
        for (const MaskLayerGuest* guest : menus->object().getAllBelow<MaskLayerGuest>())
            isShown |= guest != this && guest->isAwake();
        menus->uiCam_maskLayers->object().setActive(isShown);
    }
};

}  // namespace

void moveToMaskLayer(RVBaseObject& shown) {
    RVTools::recursiveLayerChange(shown.object(), "RVUIMask");
    shown.object().add<MaskLayerGuest>();
}

void hideAboveAndBelow(RVBaseObject& window) {
    constexpr float inFront = -50.0f;  // of everything in the window
    constexpr float stretch = 100.0f;  // far beyond the screen's edge
    for (const float side : {1.0f, -1.0f}) {
        RVBaseObject* occluder = window.uiScreen()->createSpriteNamed("gWhiteSquare");
        occluder->meshRenderer()->material = Material::named("mat_maskOccluder");
        occluder->object().setParent(&window.object());
        occluder->object().setLocalScale({window.w() / occluder->w(), stretch, 1.0f});
        // The two half heights together put the inner edge on the window's edge: a window 400 high
        // and an occluder 1000 high lie 700 apart, middle to middle.
        occluder->object().setLocalPosition({0.0f, side * (window.h2() + occluder->h2()), inFront});
        window.uiScreen()->setObjectInteraction(*occluder, {});
    }
}
