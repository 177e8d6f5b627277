/*
 * Shows the service's last error in a banner whose place depends on age alone. Play pushes the
 * screen, or starts it afresh if it is up already. Each step adds unscaled time to age and lets
 * slide() place the banner, until the time is over and the screen is dismissed.
 */
#include "service/screens/errorNotification.h"

#include <algorithm>

#include "engine/time/Time.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/UIO_RichText.h"
#include "service/core/corvellPlusSystem.h"

namespace {

constexpr float slideSeconds = 0.25f, playSeconds = 4.0f;

std::string whatHappened() {
    const AuthError code = theService().GetLastErrorCode();
    // None and Failure say nothing that would help the player, so both get the general text.
    const bool isKnown = code != AuthError::None && code != AuthError::Failure;
    return isKnown ? AuthErrors::GetHumanErrorMessage(code) : Translation::GetTranslation("Hub/SomethingFailed");
}

}  // namespace

void errorNotification::Play() {
    if (isShown()) return whenShown(), layOutAgain();
    theService().PushScreen(*this, true);
}

void errorNotification::whenShown() { age = 0.0f; }

void errorNotification::createScreenArrangement() {
    constexpr float widest = 700.0f, leastHeight = 84.0f;
    constexpr Vec2 padding(24.0f, 18.0f);
    const float bannerWidth = std::min(width() - 24.0f, widest);

    // Whoever sees the banner wants to go on with what lies under it.
    auto* beside = createCustomObject<RVBaseObject>("besideBanner");
    beside->setW(realWidth());
    beside->setH(realHeight());
    beside->setLz(10.0f);
    onClick(*beside, [this] { leave("action_close"); }, {.growth = 1.0f});

    banner = createCustomObject<RVBaseObject>("banner");
    RVBaseObject* mark = createSpriteNamed("gMarkWrong");
    auto* text = createCustomObject<UIO_RichText>("bannerText");
    // Three paddings: left of the mark, between mark and text, and right of the text. With a
    // banner of 700 and a mark of 40, the text gets 588.
    text->setText(whatHappened(), {.width = bannerWidth - 3.0f * padding.x - mark->w(), .align = TextAlign::Left});
    banner->setW(bannerWidth);
    banner->setH(std::max(text->h() + 2.0f * padding.y, leastHeight));

    auto* frame = createCustomObject<UIO_SlicedPanel>("bannerFrame");
    frame->initObject("gFrame", "", banner->w(), banner->h(), Palette::gcol_uiRed);
    for (RVBaseObject* part : std::initializer_list<RVBaseObject*>{frame, mark, text}) {
        part->object().setParent(&banner->object());
        part->object().setLocalPosition({0.0f, 0.0f, part == frame ? 0.0f : -5.0f});
    }
    CreatePanelUnderlay(*frame, Palette::gcol_deepRed, {0.0f, 0.0f, 0.0f, 0.0f});
    mark->setLx(padding.x + mark->w2() - banner->w2());
    text->setLx(banner->w2() - padding.x - text->w2());
    onClick(*banner, [this] { leave("action_ok"); }, {.growth = 1.0f});
    // Places the banner at once, so that it does not wait for the first step.
    slide();
}

void errorNotification::leave(std::string_view action) {
    ServiceAnalytics::SendInteractionAnalyticsButton(action);
    dismiss();
}

void errorNotification::onStep() {
    HubScreen::onStep();
    age += Time::unscaledDelta();
    if (age < playSeconds) return slide();
    // Time running out is not a tap, so this way out bypasses leave() and its event.
    dismiss();
}

void errorNotification::slide() {
    const float in = std::clamp(age / slideSeconds, 0.0f, 1.0f);
    const float out = std::clamp((playSeconds - age) / slideSeconds, 0.0f, 1.0f);
    // The smaller value rules: in at the start, out at the end. At 0.125 seconds shown is 0.5 and
    // eased 0.75, so the banner slows down as it arrives.
    const float shown = std::min(in, out), eased = shown * (2.0f - shown);
    // At 0 the banner lies just above the top border, at 1 it hangs 16 units below it.
    banner->setLy(topBorder() + banner->h2() - eased * (banner->h() + 16.0f));
}
