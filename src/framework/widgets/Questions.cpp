/*
 * Shows one question at a time as a pop-up with one or two buttons. ask() removes the old box,
 * builds the new one, adds the answers and shows it last, so that everything on it moves to the
 * mask layer. Each answer closes the box and then runs its function.
 */
#include "framework/widgets/Questions.h"

#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"

void Questions::ask(const Question& asked) {
    cancel();
    createBox(asked);

    const Color &focused = Palette::gcol_btnOrange, &other = Palette::gcol_btnBlue;
    RVBaseObject& yes =
        addAnswer(asked.yesText, asked.yes, {.sound = gameHooks().positiveSound(), .isCostly = asked.focusNo},
                  {.color = asked.focusNo ? other : focused,
                   .height = asked.isUrgent ? 1.1f : 1.0f,
                   .isHalf = !asked.noText.empty()});
    if (!asked.isUrgent) UI_Transition_Item::TemplateButton(yes.object(), true, 0.3f);
    if (!asked.noText.empty()) {
        RVBaseObject& no = addAnswer(asked.noText, asked.no, {.sound = gameHooks().negativeSound()},
                                     {.color = asked.focusNo ? focused : other, .isHalf = true});
        // With a padding of 20 and a button 200 wide, the middles lie 110 to either side, which
        // leaves the padding free between two equal buttons. A single answer stays in the middle,
        // where addAnswer() put it.
        const float side = screen.innerPaddingSide() * 0.5f + no.w2();
        yes.setLx(-side);
        no.setLx(side);
        UI_Transition_Item::TemplateButton(no.object(), true, 0.4f);
    }
    showPopup(*box, !asked.isUrgent);
}

void Questions::cancel() {
    if (box) box->destruct();
}

void Questions::createBox(const Question& asked) {
    box = screen.createCustomObject<UIO_SlicedPanel>("confirmationBox");
    buildPopup(*box, asked.header, {450.0f, 250.0f}, -850.0f);  // before the options
    box->centerTextHorizontally();
    // A sixth of the height below the middle, between message and buttons.
    addDivider(*box, box->h() / -6.0f);
    addText(*box, asked.message, {0.0f, 14.0f},
            {.alignment = stringAlignment::center,
             .vertAlignment = stringVerticalAlignment::center,
             .lineWidth = 0.9f * box->w()});
}

RVBaseObject& Questions::addAnswer(std::string_view text, const std::function<void()>& act, TouchOptions touch,
                                   ButtonLook look) {
    look.font = Palette::font_heading;
    look.inset = screen.innerPaddingSide() * 2.0f;
    RVBaseObject& button = *screen.createFittedLabeledRectangularBtn(RVTools::ToUpper(text), *box, look);
    // The lower edge lies 10 above that of the box: 30 - 125 + 10 = -85 for a button 60 high.
    button.object().setLocalPosition({0.0f, button.h2() - box->h2() + 10.0f, -50.0f});
    // Copies the function, because the question it came from may be gone by the time of the click.
    const auto answer = [this, act] {
        cancel();  // first, for the answer may ask the next question
        if (act) act();
    };
    touch.reach = 1.1f;
    onClick(button, answer, touch);
    return button;
}
