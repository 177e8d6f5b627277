/*
 * Keeps the player's choice and comment in members, not in the widgets, so that a new arrangement
 * can restore both. Changes of the choice by a tap go through choose(), which brings the faces and
 * the send button into line with it. Sending runs as a task under the spinner, and its end decides
 * whether the form closes.
 */
#include "service/screens/popupFeedbackLRScreen.h"

#include "framework/widgets/UIO_InputField.h"
#include "service/core/corvellPlusSystem.h"
#include "service/screens/SmallWidgets.h"
#include "service/screens/mainMenu.h"

void popupFeedbackLRScreen::whenShown() {
    // Only a new showing empties the form; arranging it again does not.
    state = LikeState::None;
    comment.clear();
    EmitEvent(ServiceEvents::popup_feedback_lr_shown{});
}

void popupFeedbackLRScreen::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Hub/FeedbackTitle", {.onClose = [this] { cancelAction(); }});
    auto* question = createCustomObject<gameNameFormat>("question");
    question->build("Hub/FeedbackInfo",
                    {.color = Palette::gcol_btnBlue, .width = sheet.innerWidth(), .align = TextAlign::Center});
    sheet.body().add(*question);
    like = addFace("gServiceLike", LikeState::Like);
    dislike = addFace("gServiceDislike", LikeState::Dislike);
    sheet.body().addRow({like.get(), dislike.get()}, {});

    auto* field = createCustomObject<UIO_InputField>("comment");
    field->build({.width = sheet.innerWidth(),
                  .height = 130.0f,
                  .placeholder = Translation::GetTranslation("Hub/FeedbackHint"),
                  .longest = 1000,
                  .hasLines = true,
                  .scroll = sheet.scroll()});
    // Puts back what was typed before the arrangement was made anew. onChange is attached
    // afterwards, so this does not call it.
    field->setText(comment);
    field->onChange = [this](const std::string& text) { comment = text; };
    sheet.body().add(*field);

    const float half = UIO_Column::halfOf(sheet.innerWidth());
    send = createCustomObject<UIO_TextButton>("send");
    send->build(Translation::GetTranslation("Hub/FeedbackSend"), {.width = half, .color = Palette::gcol_btnOrange},
                [this] { okAction(); });
    auto* cancel = createCustomObject<UIO_TextButton>("cancel");
    cancel->build(Translation::GetTranslation("Hub/FeedbackCancel"),
                  {.width = half, .sound = gameHooks().negativeSound()}, [this] { cancelAction(); });
    sheet.foot().addRow({send.get(), cancel}, {});
    sheet.settle();
    // Comes last because choose() uses both faces and the send button. For the same reason it must
    // not be called from outside before the first arrangement.
    choose(state);
}

RVBaseObject* popupFeedbackLRScreen::addFace(std::string_view sprite, LikeState choice) {
    RVBaseObject* face = createSpriteNamed(sprite);
    // A second tap on the chosen face takes the choice back: Like on Like gives None, Like on
    // Dislike gives Like.
    onClick(*face, [=, this] { choose(state == choice ? LikeState::None : choice); },
            {.sound = gameHooks().positiveSound(), .isSwitch = true, .growth = 1.1f});
    return face;
}

void popupFeedbackLRScreen::choose(LikeState choice) {
    state = choice;
    like->setCurrentFrame(state == LikeState::Like ? 1 : 0);
    dislike->setCurrentFrame(state == LikeState::Dislike ? 1 : 0);
    send->setInteractable(state != LikeState::None);
}

void popupFeedbackLRScreen::okAction() {
    // Runs before the sending, so it says nothing about success.
    if (m_okAction) m_okAction();
    mainMenu::Instance()->ShowSpinningWheel(true);
    // Like is sent as 0 and Dislike as 1. None would be -1, but the button cannot be pressed then.
    theService().SendFeedback(comment, static_cast<int>(state)).onEnd(*this, [this](const Task<void>&) {
        // The spinner goes first, whatever the result, or a failed attempt would leave it over the
        // form.
        mainMenu::Instance()->ShowSpinningWheel(false);
        if (theService().GetLastErrorCode() == AuthError::None) dismiss();
    });
}

void popupFeedbackLRScreen::cancelAction() {
    if (m_cancelAction) m_cancelAction();
    EmitEvent(ServiceEvents::popup_feedback_lr_closed{.closing_reason = "popup_closed"});
    dismiss();
}
