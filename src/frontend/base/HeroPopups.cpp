// News about single heroes: they are alive again, or there is something new for them.
#include <utility>

#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/widgets/MaskLayer.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/widgets/UIO_BaseDeadCell.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

template <class Cell>
Cell& UI_Screen_BaseBruntkeepMenuScreen::openUnlockPopup() {
    closeUnlockPopup();
    Cell& cell = *createCustomObject<Cell>("unlock");
    cell.object().setLocalPosition({0.0f, 5.0f, -300.0f});
    _newUnlockBox = cell;
    return cell;
}

void UI_Screen_BaseBruntkeepMenuScreen::showUnlockPopup() {
    moveToMaskLayer(*_newUnlockBox);
    UI_Transition_Item::TemplatePanelPopup({&_newUnlockBox->object()});
    UI_Transition_Item::Trigger(_newUnlockBox->object(), eTriggerType::intro);
}

void UI_Screen_BaseBruntkeepMenuScreen::closeUnlockPopup() {
    if (_newUnlockBox) _newUnlockBox->destruct();
}

void UI_Screen_BaseBruntkeepMenuScreen::createWeaponUnlockPopup(const HeroRecord& hero, GE_BaseWeapon& weapon,
                                                                UIO_BaseUnlockCell::Answers answers) {
    openUnlockPopup<UIO_UnlockWeaponCell>().initGridCell(hero, weapon, std::move(answers));
    showUnlockPopup();
}

void UI_Screen_BaseBruntkeepMenuScreen::createArmourUnlockPopup(const HeroRecord& hero, GE_BaseArmour& armour,
                                                                UIO_BaseUnlockCell::Answers answers) {
    openUnlockPopup<UIO_UnlockArmourCell>().initGridCell(hero, armour, std::move(answers));
    showUnlockPopup();
}

void UI_Screen_BaseBruntkeepMenuScreen::createSkillUnlockPopup(const HeroRecord& hero,
                                                               UIO_BaseUnlockCell::Answers answers) {
    openUnlockPopup<UIO_UnlockSkillCell>().initGridCell(hero, std::move(answers));
    showUnlockPopup();
}

void UI_Screen_BaseBruntkeepMenuScreen::createFreeRevivePopup(const HeroRecord& hero) {
    openUnlockPopup<UIO_UnlockReviveCell>().initGridCell(hero, [this] { showNextRevived(); });
    showUnlockPopup();
}

void UI_Screen_BaseBruntkeepMenuScreen::showNextRevived() {
    if (heroesToRevive.empty()) return closeUnlockPopup();
    const HeroRecord hero = heroesToRevive.front();
    heroesToRevive.pop_front();
    createFreeRevivePopup(hero);
}

void UI_Screen_BaseBruntkeepMenuScreen::CheckHeroFreeRevive() {
    const std::vector<HeroRecord> revived = HeroTeam::reviveForFree();
    heroesToRevive.assign(revived.begin(), revived.end());
    if (!heroesToRevive.empty()) showNextRevived();
}

bool UI_Screen_BaseBruntkeepMenuScreen::buyRevival(std::string_view heroName) {
    const HeroRecord hero = HeroTeam::getHeroByName(heroName);
    if (!hero || !HeroTeam::buyRevival(*hero)) return false;
    RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_uiSkillUp);
    return true;
}

void UI_Screen_BaseBruntkeepMenuScreen::reviveHero(std::string_view heroName) {
    if (!buyRevival(heroName)) return;

    // The screen shows him alive, without moving in again.
    destructObjects();
    createScreenArrangement();
}
