/*
 * Builds a row of buttons with labels, of which one is drawn as chosen. build() creates and places
 * them and ties each click to show(), which recolours the whole row, and then to the caller's
 * function. It appends to the buttons, so a second call would add another row over the first.
 */
#include "framework/widgets/UIO_ChoiceRow.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"

void UIO_ChoiceRow::build(const Choices& choices) {
    RVUIScreenBase& screen = *uiScreen();
    const auto count = static_cast<float>(choices.labels.size());
    for (int index = 0; index < std::ssize(choices.labels); ++index) {
        RVBaseObject* button = screen.createSpriteNamed("gOptionsHollowButton");
        buttons.emplace_back(button);
        button->object().setParent(&object());
        button->object().setLocalScale(Vec3(choices.buttonScale, 1.0f));
        const float pitch = button->w() - choices.overlap;
        // Centres the row: four buttons at a pitch of 100 stand at -150, -50, 50 and 150.
        const Vec3 place{pitch * (static_cast<float>(index) - (count - 1.0f) * 0.5f), 0.0f, 0.0f};
        button->object().setLocalPosition(place);
        // The size is known only once there is a button, and each round sets the same. Four of 110
        // with an overlap of 10 make 410.
        setW(pitch * count + choices.overlap);
        setH(button->h());

        auto* label = screen.createCustomObject<RVSpriteString>("choiceLabel");
        label->alignment = stringAlignment::center;
        label->object().setParent(&object());
        // In front of the chosen button too, which show() brings forward to -10.
        label->object().setLocalPosition(place + Vec3(0.0f, 0.0f, -15.0f));
        label->setString(choices.labels[static_cast<size_t>(index)], Palette::font_subHeading, Palette::gcol_btnBlue);

        const auto act = [this, index, choose = choices.choose] {
            UI_Transition_Item::Destroy(object());  // a flash would bring the old colours back
            show(index);
            // Called last, so the row already shows the new choice, and without a check, so a
            // function has to be given.
            choose(index);
        };
        onClick(*button, act, {.sound = choices.sound, .reach = 1.2f, .growth = 1.25f, .grows = label});
    }
    show(choices.chosen);

    // From left to right, or the chosen one before all others.
    using enum Choices::Flash;
    const auto flash = [this](int index, float delay) {
        UI_Transition_Item::TemplateButton(button(index).object(), false, delay);
    };
    // The delay grows with the place in the row: index 2 waits 0.5. The index has to be that of a
    // button here, as button() does not check it.
    if (choices.flash == Chosen) flash(choices.chosen, 0.3f + 0.1f * static_cast<float>(choices.chosen));
    if (choices.flash != All) return;
    for (int index = 0; index < std::ssize(buttons); ++index) flash(index, index == choices.chosen ? 0.3f : 0.4f);
}

// An index that no button has turns them all off.
void UIO_ChoiceRow::show(int chosen) {
    for (int index = 0; index < std::ssize(buttons); ++index) {
        const bool isChosen = index == chosen;
        RVMeshUtil::setMeshColorOnGameObject(button(index).object(),
                                             isChosen ? Palette::gcol_btnBlue : Palette::gcol_deepBlue);
        button(index).setLz(isChosen ? -10.0f : 0.0f);  // its edges lie over its neighbours'
    }
}
