/*
 * Runs the team screen, which shows one view at a time: hero grid, hero view, item list or skill
 * tree. A text set before opening says what the visit is for, and together with the hero asked for
 * it picks the first view and where back leads. beginView swaps the old view for a new one. The
 * inspected hero is shared by the views and forgotten on closing.
 */
#include "frontend/team/UI_Screen_ManageTeam.h"

#include <algorithm>
#include <array>

#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "frontend/base/TeamErrand.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UI_Screen_ManageTeam::init(RVCoreSystem* parentSystem) {
    _instance = this;
    UI_Screen_BaseBruntkeepMenuScreen::init(parentSystem);
}

void UI_Screen_ManageTeam::openScreen() {
    BruntkeepAssets::LoadHeroViewTextures();
    UI_Screen_BaseBruntkeepMenuScreen::openScreen();
}

void UI_Screen_ManageTeam::closeScreen() {
    BruntkeepAssets::UnloadHeroViewTextures();
    // Cleared only while it still equals what this visit read. If another value was set in the
    // meantime, it is kept for the next opening.
    if (_customInput == _customInputVal) _customInputVal.clear();  // it counts for one visit
    GE_BaseHero::_inspectedHero = nullptr;
    _inspectedHeroData = nullptr;
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_ManageTeam::createScreenArrangement() {
    // The input is copied, so the rest of the visit does not depend on later changes to the shared
    // value.
    _customInput = _customInputVal;
    UI_Transition_Item::triggerTransitions = true;
    const bool comesFromBriefing = _customInput.ends_with("FromBriefingScreen");
    backFunction = comesFromBriefing ? ENUM_BackFunction::toMissionView : ENUM_BackFunction::toLevelSelect;
    _inspectedHeroData = heroAskedFor();
    CheckHeroFreeRevive();

    constexpr std::array<std::string_view, 4> forHero = {"editingFromBriefingScreen", "heroView", "weaponNotification",
                                                         "armourNotification"};
    constexpr std::array<std::string_view, 2> forSkills = {"skills", "skillNotification"};
    if (_inspectedHeroData && std::ranges::count(forSkills, _customInput)) return buildSkillTree();
    // The grid is the fallback: it also appears when a hero was asked for but none was found, or
    // when the input is not known here.
    if (!_inspectedHeroData || !std::ranges::count(forHero, _customInput))
        return buildHeroSelectorGrid(isInput("recruitingFromBriefingScreen") ? ENUM_GridType::heroRecruit
                                                                             : ENUM_GridType::teamSelect);
    buildHeroView();
    if (!_customInput.ends_with("Notification")) return;
    openItemList(isInput("weaponNotification") ? ENUM_ItemListType::weaponShop : ENUM_ItemListType::armourShop);
    // Set after both views are built, so that back leaves the screen whatever they have put into
    // backFunction.
    backFunction = ENUM_BackFunction::toLevelSelect;  // he has seen what he came for
}

// Only editing from the briefing goes by the team place; other inputs take the hero of the class
// in notificationClass. An invalid place, one with no team member or a dead hero gives null, and
// the grid is shown instead.
HeroRecord UI_Screen_ManageTeam::heroAskedFor() const {
    if (!isInput("editingFromBriefingScreen")) return GE_GameData::getHerobyClass(TeamErrand::notificationClass);
    const int* place = pendingPlace();
    const auto& team = GE_GameData::getHeroTeam();
    const auto member = place ? team.find(*place) : team.end();
    return member == team.end() || member->second->IsDead() ? nullptr : member->second;
}

// Places count from 1 outside and from 0 in the array: 1 gives the first element, while 0 becomes
// -1 and gives null. The pointer leads into the shared team array, so writing through it changes
// the team itself.
int* UI_Screen_ManageTeam::pendingPlace() {
    const int place = TeamErrand::pendingHeroSwapSlot - 1;
    const bool exists = place >= 0 && place < static_cast<int>(HeroTeam::activeHeroSlots.size());
    return exists ? &HeroTeam::activeHeroSlots[static_cast<size_t>(place)] : nullptr;
}

void UI_Screen_ManageTeam::goBackHandler() {
    // What lies on top is dealt with first: an open confirmation or popup uses up the back step,
    // and the view beneath stays.
    if (isConfirmationOpen()) return cancelConfirmation();
    if (isUnlockPopupOpen()) return showNextRevived();
    switch (backFunction) {
        case ENUM_BackFunction::backToHeroSelector: return buildHeroSelectorGrid(ENUM_GridType::teamSelect);
        case ENUM_BackFunction::backToHeroView: return buildHeroView();
        case ENUM_BackFunction::toMissionView: return UI_MenuSystem::instance()->openUIScreen("missionView");
        case ENUM_BackFunction::toLevelSelect: return UI_MenuSystem::instance()->openUIScreen("levelSelect");
    }
}

void UI_Screen_ManageTeam::beginView(ENUM_CurrentScreen view, const Header& header, float depth) {
    // The same view again shows the next hero or what he has learned, and may be touched at once.
    if (currentScreen != view) startPage();
    // The old view goes before the new one is made, so pointers to its parts must not be used
    // after this.
    if (_view) _view->destruct();
    currentScreen = view;
    ResetZStack(-1.0f);
    createBaseElementsWithScreenTitle(header.title, header.showsMoney, header.showsSkillPoints);
    // The title and the other base elements are created at -1; the depth the caller chose applies
    // from here on, to the view.
    ResetZStack(depth);
    _view = createCustomObject<RVBaseObject>("view");
    _view->LPZ();
}

// for the console

void UI_Screen_ManageTeam::giveXP(int amount, bool rebuildHeroView) {
    // There is no inspected hero once the screen is closed, nor when the visit found none to show.
    if (!_inspectedHeroData) return;
    _inspectedHeroData->giveXP(amount);
    GE_GameData::dataSave_heroTeam();
    if (rebuildHeroView) buildHeroView();
}

void UI_Screen_ManageTeam::resetHero() {
    if (_inspectedHeroData) _inspectedHeroData->resetHero();
}
