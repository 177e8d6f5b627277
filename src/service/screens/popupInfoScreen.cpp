/*
 * One screen serves all notices: Show() stores the notice, then arranges the screen again if it is
 * up or pushes it if not. The arrangement and the answers read that stored copy. Each answer
 * reports its name and then runs the action that came with the notice.
 */
#include "service/screens/popupInfoScreen.h"

#include <algorithm>
#include <functional>

#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_Sheet.h"
#include "framework/widgets/UIO_TextButton.h"
#include "service/core/corvellPlusSystem.h"

namespace {

void run(std::function<void()> action) {  // a copy, for it may show the next notice
    // An answer without an action is reported all the same, but the box stays open.
    if (action) action();
}

}  // namespace

void popupInfoScreen::Show(const Notice& shown) {
    if (theService().isOver()) return;
    if (shown.isLastWord) theService().DestroyScreen(*this);  // or it would take the place of the notice before
    // Must come before the screen is arranged or pushed, since createScreenArrangement() and
    // isLastWord() read the member.
    notice = shown;
    if (isShown())
        layOutAgain();
    else
        theService().PushScreen(*this, true);
    reportPopup(notice.type, notice.context);
}

void popupInfoScreen::ShowWithoutBackButton(Notice shown) {
    // The parameter is a copy, so the caller's notice keeps its own setting.
    shown.backKeyCancels = false;
    Show(shown);
}

void popupInfoScreen::createScreenArrangement() {
    constexpr float widest = 620.0f, answerHeight = 60.0f;
    auto* sheet = createCustomObject<UIO_Sheet>("notice");
    const bool isError = notice.type == "error";
    // On a screen 500 wide the sheet takes 460; from 660 on it stays at 620.
    UIO_Sheet::Look look{.width = std::min(width() - 40.0f, widest),
                         .mostHeight = height() - 60.0f,
                         .color = isError ? Palette::gcol_uiRed : Palette::gcol_btnBlue,
                         .isPopup = true};
    // A notice without onCancel gets no way to close the sheet, which leaves the OK button.
    if (notice.onCancel) look.onClose = [this] { closeAction(); };
    sheet->build(notice.title, look);

    auto* text = createCustomObject<UIO_RichText>("noticeText");
    text->setText(notice.text, {.color = isError ? Palette::white : Palette::gcol_btnBlue,
                                .width = sheet->innerWidth(),
                                .align = TextAlign::Center});
    sheet->body().add(*text);

    // The button needs both an action and a label. With an action alone, the player can still
    // cancel by closing the sheet.
    const bool hasCancel = notice.onCancel && !notice.cancel.empty();
    const float answerWidth = UIO_Column::halfOf(sheet->innerWidth());
    const auto addAnswer = [&](const std::string& label, const Color& color, const SfxItem& sound,
                               void (popupInfoScreen::*act)()) {
        // The button's handler copies this and act, because it runs long after addAnswer and its
        // parameters are gone.
        auto* button = createCustomObject<UIO_TextButton>("answer");
        button->build(label, {.width = answerWidth, .height = answerHeight, .color = color, .sound = sound},
                      [this, act] { (this->*act)(); });
        return button;
    };
    UIO_TextButton* ok =
        addAnswer(notice.ok, Palette::gcol_btnOrange, gameHooks().positiveSound(), &popupInfoScreen::okAction);
    if (hasCancel)
        sheet->foot().addRow({ok, addAnswer(notice.cancel, Palette::gcol_btnBlue, gameHooks().negativeSound(),
                                            &popupInfoScreen::cancelAction)},
                             {});
    else
        sheet->foot().add(*ok);
    sheet->settle();
}

void popupInfoScreen::okAction() {
    ServiceAnalytics::SendInteractionAnalyticsButton("action_ok");
    run(notice.onOk);
}

void popupInfoScreen::cancelAction() {
    ServiceAnalytics::SendInteractionAnalyticsButton("action_cancel");
    run(notice.onCancel);
}

void popupInfoScreen::closeAction() {
    ServiceAnalytics::SendInteractionAnalyticsButton("action_close");
    // Closing does the same as cancelling; only the reported name tells them apart.
    run(notice.onCancel);
}

void popupInfoScreen::goBackHandler() {
    // Where the key is allowed it counts as cancelling, so without onCancel it is reported but
    // closes nothing.
    if (notice.backKeyCancels) cancelAction();
}
