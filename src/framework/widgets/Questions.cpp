#include "framework/widgets/Questions.h"

#include <utility>

#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"

void Questions::ask(const Question& asked) {
    cancel();
    createBox(asked);

    const bool hasNo = !asked.noText.empty();
    const Color &first = Palette::gcol_btnOrange, &second = Palette::gcol_btnBlue;
    RVBaseObject& yes = addAnswer(asked.yesText, hasNo ? -1.0f : 0.0f, asked.focusNo ? second : first,
                                  gameHooks().positiveSound(), asked.yes, asked.isUrgent ? 1.1f : 1.0f);
    if (!asked.isUrgent) UI_Transition_Item::TemplateButton(yes.object(), true, 0.3f);
    if (hasNo) {
        RVBaseObject& no =
            addAnswer(asked.noText, 1.0f, asked.focusNo ? first : second, gameHooks().negativeSound(), asked.no);
        UI_Transition_Item::TemplateButton(no.object(), true, 0.4f);
    }
    showPopup(*box, !asked.isUrgent);
}

void Questions::cancel() {
    if (box) box->destruct();
}

void Questions::createBox(const Question& asked) {
    box = screen.createCustomObject<UIO_SlicedPanel>("confirmationBox");
    buildPopup(*box, asked.header, {450.0f, 250.0f}, -600.0f);
    box->centerTextHorizontally();
    addDivider(*box, box->h() / -6.0f);

    RVSpriteString& message = addText(*box, asked.message, {0.0f, 14.0f},
                                      {.alignment = stringAlignment::center,
                                       .vertAlignment = stringVerticalAlignment::center,
                                       .lineWidth = 0.9f * box->w()});
    message.setLz(-10.0f);
}

RVBaseObject& Questions::addAnswer(std::string_view text, float place, const Color& color, const SfxItem& sound,
                                   std::function<void()> act, float height) {
    const bool isHalf = place != 0.0f;
    RVBaseObject& button = *screen.createFittedLabeledRectangularBtn(
        RVTools::ToUpper(text), *box, isHalf, Palette::font_heading, "", color, Palette::gcol_btnTextLabelDarkBlue,
        screen.innerPaddingSide() * 2.0f, height);
    button.object().setLocalPosition(
        {place * (screen.innerPaddingSide() * 0.5f + button.w2()), button.h2() - box->h2() + 10.0f, -50.0f});
    const auto answer = [this, act = std::move(act)] {
        cancel();  // first, for the answer may ask the next question
        if (act) act();
    };
    onClick(button, answer, {.sound = sound, .reach = 1.1f});
    return button;
}
