#include "frontend/base/MaskLayer.h"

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
