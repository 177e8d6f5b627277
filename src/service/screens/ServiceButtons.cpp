/*
 * Lays out up to two buttons in the corners of a screen that belongs to the service's overlay.
 * setProfile and setInbox hand the wanted look to change, which stores it and closes and reopens
 * the screen when a button comes or goes. createScreenArrangement builds from the stored looks,
 * and addButton works out each place from a corner of the screen.
 */
#include "service/screens/ServiceButtons.h"

#include "framework/screens/UI_MenuSystem.h"
#include "framework/sprites/RVMeshUtil.h"
#include "service/screens/InboxNotification.h"
#include "service/screens/ServiceOverlay.h"

void ServiceButtons::setProfile(bool isShown, bool hasShadow) { change(profile, {isShown, hasShadow}); }
void ServiceButtons::setInbox(bool isShown, bool hasShadow) { change(inbox, {isShown, hasShadow}); }

void ServiceButtons::change(Look& button, Look wanted) {
    // Only isShown is compared: setInbox(true, true) after setInbox(true, false) leaves the stored
    // look alone, shadow included.
    if (button.isShown == wanted.isShown) return;  // a button that is there stays as it is
    button = wanted;
    ServiceOverlay::instance()->setBottom(this);
    // Hidden first, so that show() starts afresh with both looks. When neither button is wanted
    // any more, the screen stays hidden.
    hide();
    if (profile.isShown || inbox.isShown) show();
}

// On the title they stand beside its own two buttons; on the other menus the letters lie at the end of the title bar.
void ServiceButtons::createScreenArrangement() {
    constexpr float besideTheCorner = 86.0f;
    // The profile button is the sign of the title. With it the letters go to the bottom right, 86
    // units inwards; without it to the top right, with no shift.
    const bool isTitle = profile.isShown;
    if (profile.isShown)
        addButton("gServiceProfile", profile, {leftBorder(), bottomBorder()}, {besideTheCorner, 0.0f}, openProfile);
    if (!inbox.isShown) return;
    RVBaseObject& letters = addButton("gServiceInbox", inbox, {rightBorder(), isTitle ? bottomBorder() : topBorder()},
                                      {isTitle ? -besideTheCorner : 0.0f, 0.0f}, openInbox);
    createCustomObject<InboxNotification>("unread")->build(letters);
}

bool ServiceButtons::handleDown(int finger, Vec3 position) {
    const RVUIScreenBase* menu = UI_MenuSystem::instance() ? UI_MenuSystem::instance()->getCurrentScreen() : nullptr;
    // While the current menu has a pop-up, false is returned and HubScreen never hears of the
    // finger. Without a menu system there is nothing to ask, and the touch goes on as usual.
    return !(menu && menu->hasPopup()) && HubScreen::handleDown(finger, position);
}

RVBaseObject& ServiceButtons::addButton(std::string_view sprite, const Look& look, Vec2 corner, Vec2 shift,
                                        std::function<void()> open) {
    const bool isInTitleBar = corner.y > 0.0f;
    const auto place = [&](RVBaseObject& part) {
        constexpr float titleBarButton = 60.0f / 72.0f, belowStart = 20.0f;
        if (isInTitleBar) part.object().setLocalScale(titleBarButton);
        // Points from the corner to the middle of the screen: (1, 1) at the bottom left, (-1, -1)
        // at the top right. With a left border of -400, a shift of 86, a half width of 36 and a
        // padding of 10, the middle lies at x = -400 + 86 + 46 = -268.
        const Vec2 inward(corner.x < 0.0f ? 1.0f : -1.0f, corner.y < 0.0f ? 1.0f : -1.0f);
        const Vec2 middle =
            corner + shift +
            inward * Vec2(part.w2() + _paddingSide, part.h2() + (isInTitleBar ? _paddingVertical : belowStart));
        part.setLx(middle.x);
        part.setLy(middle.y);
    };
    if (look.hasShadow) {
        RVBaseObject* shadow = createSpriteNamed(sprite);
        place(*shadow);
        shadow->setLy(shadow->ly() - 6.0f);
        RVMeshUtil::setMeshColorOnGameObject(shadow->object(), {0.0f, 0.0f, 0.0f, 0.4f});
    }
    RVBaseObject* button = createSpriteNamed(sprite);
    place(*button);
    // The action was copied when the button was made, so openProfile and openInbox must be set
    // before the screen is laid out.
    onClick(*button, std::move(open), {.reach = 1.2f, .growth = 1.1f});
    return *button;
}
