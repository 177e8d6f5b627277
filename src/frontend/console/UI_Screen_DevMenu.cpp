/*
 * Offers a column of buttons that change stored data for testing. addButton() places them by row
 * and wraps their actions so that a press also shows a white square, which onStep() hides again.
 * The choice between keeping and clearing data is stored globally, and the screen is opened anew
 * to show it.
 */
#include "frontend/console/UI_Screen_DevMenu.h"

#include "framework/screens/UI_MenuSystem.h"
#include "framework/storage/RVLocalStorage.h"
#include "frontend/console/Cheats.h"
#include "frontend/levels/UI_Screen_LevelSelect.h"
#include "gamedata/GE_GameData.h"

namespace {

void clearEverything() {
    GE_GameData::clearListsAndDictionaries();
    for (int slot = 0; slot < RVLocalStorage::slotCount; ++slot) {
        // deleteCurrentSlot() works on the chosen slot, so each has to be chosen in turn. The
        // lists in memory were emptied before.
        RVLocalStorage::setSaveSlot(slot);
        RVLocalStorage::deleteCurrentSlot();
    }
    RVLocalStorage::deleteAll();
}

}  // namespace

void UI_Screen_DevMenu::createScreenArrangement() {
    _whitesquare = createSpriteNamed("gWhiteSquare");
    _whitesquare->object().setLocalScale(500.0f);
    _whitesquare->setVisible(false);

    RVBaseObject& back = *createLabeledRectangularBtn("back");
    back.setX(leftBorder() + back.w2() + _paddingSide);
    back.setY(topBorder() - back.h2() - _paddingSide);
    onClick(back, [this] { goBackHandler(); });

    addButton("unlock levels", 1, [] { UI_Screen_LevelSelect::dropLevelLocks(); });
    addButton("clear data", 2, clearEverything);
    createKeepDataButtons(3);
    addButton("full team", 4, [] {
        // Chosen first, so that the team is completed and stored in slot 0, whichever was in use.
        GE_GameData::chooseSlot(0);
        Cheats::completeTeam();
    });
    addButton("lots of cash", 5, [] {
        GE_GameData::chooseSlot(0);
        GE_GameData::giveHeroCoins(1000000);
        GE_GameData::giveGems(10000);
    });
    addButton("lots of xp", 6, [] {
        GE_GameData::chooseSlot(0);
        Cheats::giveEverybodyXP(10000000);
    });
}

// side: -1 and 1 for two wide ones beside each other
RVBaseObject& UI_Screen_DevMenu::addButton(std::string_view label, float row, std::function<void()> act, float side,
                                           const Color& color) {
    constexpr float gap = 6.0f, gapBetween = 10.0f;
    RVBaseObject& button = *createLabeledRectangularBtn(label, {.color = color, .width = side == 0.0f ? 1.0f : 2.0f});
    // Side 0 centres the button. With a width of 400, sides -1 and 1 put the centres at -210 and
    // 210, leaving 20 between the two.
    button.setX(side * (button.w2() + gapBetween));
    button.setY(topBorder() - row * (button.h() + gap));
    const auto actAndFlash = [this, act = std::move(act)] {
        // Set before act(), which may open another screen, so nothing here touches this one
        // afterwards.
        _squaredelay = true;
        _whitesquare->setVisible(true);
        act();
    };
    // As far as the next one: those of wide buttons would reach over their neighbours.
    onClick(button, actAndFlash,
            {.area = Rect{button.borderLeft(), button.borderBottom() - gap * 0.5f, button.w(), button.h() + gap}});
    return button;
}

void UI_Screen_DevMenu::createKeepDataButtons(float row) {
    constexpr std::string_view key = "alwaysKeepData";
    // Only exactly 1 counts as keeping; the button of the current choice is orange.
    const bool keeps = RVLocalStorage::getGlobalFloat(key) == 1.0f;
    const auto choose = [key](float value) {
        RVLocalStorage::setGlobalFloat(key, value);
        UI_MenuSystem::instance()->openUIScreen("devMenu");
    };
    addButton(
        "keep data across versions", row, [choose] { choose(1.0f); }, -1.0f,
        keeps ? Palette::gcol_btnOrange : Palette::gcol_btnBlue);
    addButton(
        "clear data on new version", row, [choose] { choose(0.0f); }, 1.0f,
        keeps ? Palette::gcol_btnBlue : Palette::gcol_btnOrange);
}

void UI_Screen_DevMenu::goBackHandler() { UI_MenuSystem::instance()->openUIScreen("mainMenu"); }

void UI_Screen_DevMenu::onStep() {
    // The first step after a press only clears the flag, and the next one hides the square, so it
    // stays visible in between.
    if (_whitesquare && !_squaredelay) _whitesquare->setVisible(false);
    _squaredelay = false;
}
