#include "service/screens/InboxNotification.h"

#include <fmt/format.h>

#include "engine/tweens/Tween.h"
#include "framework/screens/RVSpriteString.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/Palette.h"
#include "service/core/QuivexManager.h"

void InboxNotification::build(RVBaseObject& ribButton) {
    object().setParent(&ribButton.object());
    LPZ();
    const auto add = [this](std::string_view sprite, Vec3 place) {
        RVBaseObject* part = uiScreen()->createSpriteNamed(sprite);
        part->object().setParent(&object());
        part->object().setLocalPosition(place);
        return part;
    };
    constexpr float towardsCorner = 0.7f;  // not all the way: the button may stand at the screen's edge
    countObject = add("gNotificationCircle", {ribButton.w2() * towardsCorner, ribButton.h2() * towardsCorner, -2.0f});
    countText = uiScreen()->createCustomObject<RVSpriteString>("unreadCount");
    countText->alignment = stringAlignment::center;
    countText->object().setParent(&countObject->object());
    countText->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    // It beckons about its natural size, and is small by what holds it.
    constexpr float handSize = 0.8f;  // within the button, which may stand at the screen's edge
    handObject = uiScreen()->createCustomObject<RVBaseObject>("hand");
    handObject->object().setParent(&object());
    handObject->object().setLocalScale(handSize);
    hand = uiScreen()->createSpriteNamed("gServiceHand");
    handObject->object().setLocalPosition({-ribButton.w2() * 0.5f, hand->h2() * handSize - ribButton.h2(), -3.0f});
    hand->object().setParent(&handObject->object(), Reparent::KeepLocalPlace);
    hand->LPZ();

    QuivexManager& inbox = *QuivexManager::Instance();
    inbox.OnUnreadCountChanged.subscribe(*this, [this](int count) { showCount(count); });
    showCount(inbox.UnreadCount());
}

void InboxNotification::showCount(int count) {
    countObject->object().setActive(count > 0);
    handObject->object().setActive(count > 0);
    if (count <= 0) return;
    countText->setString(fmt::format("{}", count), Palette::font_subHeading, Palette::white);
    beckoning.stop();
    beckoning = startRoutine(*this, beckon(hand->object()));
}

Routine InboxNotification::beckon(Ref<SceneObject> hand) {
    constexpr int times = 3;  // then it rests: a still menu is not drawn
    constexpr float pause = 1.2f, growing = 0.28f, shrinking = 0.12f, peak = 1.15f;
    tweenScale(*hand, Vec3(1.0f), {.duration = 0.0f});  // it may have been hidden in the middle
    for (int time = 0; time < times && hand; ++time) {
        co_await realSeconds(pause);
        if (hand) tweenScale(*hand, Vec3(peak), {.duration = growing});
        co_await realSeconds(growing);
        if (hand) tweenScale(*hand, Vec3(1.0f), {.duration = shrinking});
    }
}
