/*
 * Lays out the choice of missions: progress, bulletin and the ways to other screens on the left,
 * the list of levels on the right. The parts on the left are measured from above and from below,
 * and the bulletin takes what remains between them. Once the screen stands, news of unlocked
 * weapons and skills is shown notice by notice, unless a missing mission has to be reported first.
 * Later changes replace the bulletin's texts in place or build the list anew.
 */
#include "frontend/levels/UI_Screen_LevelSelect.h"

#include <fmt/format.h>

#include "driver/GE_Main.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/levels/UI_Screen_StoryIntro.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/AchievementManager.h"

namespace {

constexpr int starsOfLevel = 3;

void openScreenNamed(std::string_view key) { UI_MenuSystem::instance()->openUIScreen(key); }

// Runs whenever the screen is arranged and may find several levels with 3 stars, so the first
// achievement has to bear being reported again.
void checkStarAchievements() {
    for (const GE_LevelInfo& level : LevelList::getCampaignLevels())
        if (Progress::getCampaignLevelRecord(level.prefabName) >= starsOfLevel)
            AchievementManager::AchievementFirst3StarRating();
    AchievementManager::AchievementCheckStarRatings(Progress::getCampaignStars());
}

}  // namespace

void UI_Screen_LevelSelect::init(RVCoreSystem* parentSystem) {
    UI_Screen_BaseBruntkeepMenuScreen::init(parentSystem);
    _instance = this;
}

void UI_Screen_LevelSelect::createScreenArrangement() {
    createBaseElementsWithScreenTitle("SELECT MISSION", true, false);
    // Measured from the back button, so the base elements have to exist by now.
    const float top = _btnBack->borderBottom() - innerPaddingVertical();
    createProgress(top);
    const float waysOut = createWaysOut();
    // The 120 is the height of the frame in createProgress; the two have to change together. With
    // top at 300 and a padding of 10 the bulletin begins at 170.
    createBulletin(top - 120.0f - innerPaddingVertical(), waysOut + innerPaddingVertical());
    checkStarAchievements();
    createLevelList(top);

    // Emptied before the early return below, so that nothing left from an earlier visit turns up
    // after the popup.
    notices.clear();
    if (_customInputVal == "missionMissing") {
        _customInputVal.clear();  // it is said once
        createConfirmationPopup({.header = "RIFT CLOSED",
                                 .message = "Our scanners have lost that battlefield. Pick another one, soldier!"});
        return;  // other news can wait
    }
    CheckWeaponUnlocks();
    CheckSkillUnlocks();
    showNextNotice();
}

void UI_Screen_LevelSelect::closeScreen() {
    LevelList::lastLevelLost = false;  // it was in the news
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_LevelSelect::createProgress(float top) {
    auto& frame = *createCustomObject<UIO_SlicedPanel>("Campaign Frame");
    constexpr float height = 120.0f;
    frame.initObject("gFrameWithTitle", "CAMPAIGN PROGRESS", GetPanelHalfWidth(), height, Palette::gcol_btnBlue);
    frame.setLx(leftBorder() + _paddingSide + frame.w2());
    frame.setLy(top - frame.h2());

    RVBaseObject* star = createFadingSprite(*this, "gRatingStar");
    star->setCurrentFrame(1);
    star->object().setParent(&frame.object());
    star->object().setLocalPosition({20.0f + star->w2() - frame.w2(), -29.0f, -5.0f});
    // The most that can be won: 20 missions make 60 stars.
    const size_t possible = starsOfLevel * LevelList::getCampaignLevels().size();
    const RVSpriteString& count = addText(frame, fmt::format("{} / {}", Progress::getCampaignStars(), possible),
                                          {star->lBorderRight() + 10.0f, star->ly()}, {.font = Palette::font_heading});
    UI_Transition_Item::TemplatePanel({&frame.object()});
    UI_Transition_Item::TemplatePanelContent(eDir::rt, {&star->object(), &count.object()});
}

void UI_Screen_LevelSelect::createBulletin(float top, float bottom) {
    _bulletinFrame = createCustomObject<UIO_SlicedPanel>("Bulletin Frame");
    UIO_SlicedPanel& frame = *_bulletinFrame;
    frame.initObject("gFrameWithTitle", fmt::format("REVURIZA{} BULLETIN", GE_GameData::TM()), GetPanelHalfWidth(),
                     top - bottom, Palette::gcol_btnBlue);
    frame.setLx(leftBorder() + _paddingSide + frame.w2());
    frame.setLy((top + bottom) * 0.5f);

    const TextLook look{.font = Palette::font_body, .lineWidth = frame.w() - 2.0f * _paddingSide};
    const float left = _paddingSide - frame.w2();
    _bulletinBody = addText(frame, GE_GameData::getBulletinCopy(), {left, frame.h2() - 80.0f}, look);
    TextLook low = look;
    // The extra text stands on the frame's lower edge and grows upwards, while the body hangs from
    // the top.
    low.vertAlignment = stringVerticalAlignment::bottom;
    // Created empty, as its text is set by showBulletinExtra. That also moves the divider, which
    // therefore has to be created before the call.
    _bulletinPropaganda = addText(frame, "", {left, 28.0f - frame.h2()}, low);
    _bulletinDivider = createCustomObject<UIO_StretchedPanel>("Bulletin Divider");
    _bulletinDivider->initObject("gDividerHorThick", "", frame.w(), Palette::gcol_btnBlue);
    _bulletinDivider->object().setParent(&frame.object());
    showBulletinExtra(GE_GameData::GetRandomBulletinExtra());

    UI_Transition_Item::TemplatePanel({&frame.object()});
}

void UI_Screen_LevelSelect::showBulletinExtra(std::string_view text) {
    _bulletinPropaganda->setString(text, Palette::font_body, Palette::gcol_btnBlue);
    constexpr float gap = 10.0f;
    // Read after the new text is set: a longer one reaches higher and pushes the divider up with
    // it.
    _bulletinDivider->object().setLocalPosition({0.0f, _bulletinPropaganda->lBorderTop() + gap, -5.0f});
}

// Places two rows of buttons from the lower edge upwards and returns the upper edge of the higher
// one, where the bulletin has to end. With the screen's edge at -360, paddings of 20 and 10 and
// buttons of 60, the rows are centred at -310 and -240.
float UI_Screen_LevelSelect::createWaysOut() {
    const float left = leftBorder() + _paddingSide, right = left + GetPanelHalfWidth();
    constexpr float buttonSize = 60.0f;
    const float low = bottomBorder() + _paddingVertical + buttonSize * 0.5f;
    const float high = low + buttonSize + innerPaddingVertical();
    RVBaseObject& team =
        createWayOut("gBtnCornerTeamSelect", "TEAM", {left, high}, 1.0f, [] { openScreenNamed("manageTeam"); });
    createWayOut("gBtnReplay", "INTRO", {right, high}, -1.0f, [] {
        UI_Screen_StoryIntro::isReplay = true;
        openScreenNamed("storyIntro");
    });
    createWayOut("gBtnEncyc", "ENCYCLOPEDIA", {right, low}, -1.0f, [] { openScreenNamed("encyclopedia"); });
    return team.borderTop();
}

// The edge is the point where the button's outer side lies, and inward tells which way it and its
// label extend: 1 to the right, -1 to the left. One 60 wide at the left edge -300 has its centre
// at -270; one at the right edge 0 has it at -30.
RVBaseObject& UI_Screen_LevelSelect::createWayOut(std::string_view icon, std::string_view label, Vec2 edge,
                                                  float inward, std::function<void()> open) {
    RVBaseObject& button = *createFadingSprite(*this, icon);
    button.object().setPosition({edge.x + inward * button.w2(), edge.y, -20.0f});
    const RVSpriteString& text =
        addText(button, label, {inward * (button.w2() + 10.0f), 0.0f},
                {.color = Palette::white, .alignment = inward > 0.0f ? stringAlignment::left : stringAlignment::right});
    constexpr float margin = 3.0f, besideText = 20.0f;  // the first is half of the way to the next one
    // The label can be clicked as well. A button of 60 and a text of 80 make 60 + 10 + 80 + 20 =
    // 170.
    const float width = button.w() + 10.0f + text.w() + besideText;
    // The area starts at the button's outer side. On the right it runs leftwards, so its beginning
    // is found by going back the whole width.
    const float from = inward > 0.0f ? button.borderLeft() : button.borderRight() - width;
    onClick(button, std::move(open),
            {.sound = BruntkeepAssets::sfx().sfx_uiPositive,
             .area = Rect{from, button.borderBottom() - margin, width, button.h() + 2.0f * margin},
             .growth = 1.1f});
    button.object().add<UI_Transition_Item>().SetFadeMove();
    UI_Transition_Item::TemplateButton(button.object(), false, 0.6f);
    return button;
}

// Closes what lies on top first: a confirmation is cancelled, and an unlock notice gives way to
// the next one. Only with neither open does it leave for the save slots.
void UI_Screen_LevelSelect::goBackHandler() {
    if (isConfirmationOpen()) return cancelConfirmation();
    if (isUnlockPopupOpen()) return showNextNotice();
    openScreenNamed("saveSlot");
}

void UI_Screen_LevelSelect::RandomBulletinMessage() {
    logInfo("Bulletin body changed");
    // Counts on before asking, so a repeated call asks with the next number.
    _bulletinBody->setString(GE_GameData::getDebugBulletinCopy(++bulletinIncrement), Palette::font_body,
                             Palette::gcol_btnBlue);
}

void UI_Screen_LevelSelect::RandomBulletinNews() {
    logInfo("Bulletin extra changed (random News)");
    GE_GameData::GenerateNewBulletinSeeds();
    showBulletinExtra(GE_GameData::GetRandomBulletinExtra());
}

void UI_Screen_LevelSelect::RandomBulletinPropaganda() {
    logInfo("Bulletin extra changed (random Propaganda)");
    GE_GameData::GenerateNewBulletinSeeds();
    showBulletinExtra(GE_GameData::GetRandomBulletinPropaganda());
}

// Unlike the two above, this draws no new seeds.
void UI_Screen_LevelSelect::RandomDeadHeroBuletin() {
    logInfo("Bulletin extra changed (random dead hero message)");
    showBulletinExtra(GE_GameData::GetRandomHeroDiedMessage());
}

// The rows fixed their locks when they were built, so the flag alone would change nothing on the
// screen until the list is built again.
void UI_Screen_LevelSelect::unlockLevels() {
    useLevelLocks = false;
    BuildLevelList();
}
