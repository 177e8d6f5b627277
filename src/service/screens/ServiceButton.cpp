/*
 * Makes a sprite button as the child of an anchor on one of the game's menus, at most one at a
 * time. A press is told to HubScreen first, and then the stored action runs.
 */
#include "service/screens/ServiceButton.h"

#include "framework/screens/GameHooks.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/widgets/PanelParts.h"
#include "service/screens/HubScreen.h"

RVBaseObject* ServiceButton::setAnchor(SceneObject* anchor, bool hasShadow) {
    if (!anchor && button) button->destruct();
    RVUIScreenBase* menu = anchor ? anchor->getAbove<RVUIScreenBase>() : nullptr;
    // Besides a null anchor, an anchor with no RVUIScreenBase above it ends here too. A button
    // must be gone before another anchor can get one.
    if (!menu || button) return nullptr;
    const auto add = [&](SceneObject& parent, Vec3 place) {
        RVBaseObject* part = createFadingSprite(*menu, sprite);
        part->object().setParent(&parent, Reparent::KeepLocalPlace);
        part->object().setLocalPosition(place);
        return part;
    };
    button = add(*anchor, {});
    if (hasShadow)
        RVMeshUtil::setMeshColorOnGameObject(add(button->object(), {0.0f, -6.0f, 1.0f})->object(),
                                             {0.0f, 0.0f, 0.0f, 0.4f});
    // The closure holds this, so the ServiceButton must stay where it is for as long as its button
    // can be pressed.
    const auto press = [this] {
        HubScreen::rememberPress(*button);
        act();
    };
    onClick(*button, press, {.sound = gameHooks().positiveSound(), .reach = 1.2f, .growth = 1.1f});
    button->object().add<UI_Transition_Item>().SetFadeMove();
    return button.get();
}
