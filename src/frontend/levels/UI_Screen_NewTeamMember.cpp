/*
 * Presents the pending class, rolls names for the new hero and hires him on CONTINUE. The
 * arrangement places the class row above a title bar, and description, ability, name and buttons
 * below it. Each step then draws another name until the timer runs out; shuffling starts the timer
 * again. proceed() hires with the name on display, clears the pending class and opens either the
 * tutorial or the briefing. The pending class has to be set before the screen opens, as nearly
 * everything here is derived from it.
 */
#include "frontend/levels/UI_Screen_NewTeamMember.h"

#include <algorithm>
#include <utility>

#include "driver/GE_Main.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/widgets/ClassPortraits.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/player/AchievementManager.h"

namespace {

constexpr float margin = 16.0f;
// The two colours are multiplied channel by channel, alpha included, at compile time.
constexpr Color fadedBlue = [] {
    const Color &blue = Palette::gcol_btnBlue, &half = Palette::gcol_transparency50;
    return Color{blue.r * half.r, blue.g * half.g, blue.b * half.b, blue.a * half.a};
}();

// Between his class on the left and his name on the right.
float columnBorderIn(const UIO_SlicedPanel& frame) {
    // The right column keeps at least 395. A frame with a half width of 500 puts the border at 75;
    // with 400 it moves left to 5.
    constexpr float roomForButtons = 395.0f;
    return std::min(75.0f, frame.w2() - roomForButtons);
}

// Who joins late has to keep up with the others.
int startingExperienceOf(ENUM_HeroClass heroClass) {
    // Classes not listed here start with no experience.
    switch (heroClass) {
        case ENUM_HeroClass::rocketeer:
        case ENUM_HeroClass::saboteur: return 3000;
        case ENUM_HeroClass::bombardier: return 4000;
        case ENUM_HeroClass::scientist: return 6100;
        default: return 0;
    }
}

}  // namespace

// The textures are loaded before the base opens the screen; closeScreen() is the counterpart that
// unloads them, so the two have to stay paired.
void UI_Screen_NewTeamMember::openScreen() {
    BruntkeepAssets::LoadHeroViewTextures();
    UI_Screen_BaseBruntkeepMenuScreen::openScreen();
}

void UI_Screen_NewTeamMember::closeScreen() {
    BruntkeepAssets::UnloadHeroViewTextures();
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_NewTeamMember::createScreenArrangement() {
    createBaseElementsWithScreenTitle("NEW HERO", true, false);
    _btnBack->setVisible(false);
    _screenTitle->setX(leftBorder() + 2.0f * _paddingSide);
    _nameRandomizeTimer = 1.0f;
    // Reset on every arrangement, so that another new hero gets his own rolling names, greeting
    // and confirmation.
    _nameResting = _didGreeting = _heroConfirmed = false;
    UI_Transition_Item::triggerTransitions = true;

    UIO_SlicedPanel& frame = *createCustomObject<UIO_SlicedPanel>("ScreenFrame");
    frame.initObject("gFrameWithTitle", "A NEW HERO HAS BEEN UNLOCKED", width() - 2.0f * _paddingSide,
                     GetFullPanelHeight(), Palette::gcol_btnBlue);
    frame.setLy(bottomBorder() + frame.h2() + _paddingVertical);
    UI_Transition_Item::TemplatePanel({&frame.object()});
    if (_pendingClass == ENUM_HeroClass::UNUSED) return;

    auto& label = *createCustomObject<UIO_StretchedPanel>("classLabel");
    label.initObject("gTitleBar", classNameInCapitals(_pendingClass), frame.w(), Palette::gcol_btnBlue);
    label.centerTextVertically();
    label.object().setParent(&frame.object());
    // The bar anchors the rest: the class row is built up from its upper border, and both columns
    // hang from its lower one.
    label.object().setLocalPosition({0.0f, 0.115f * frame.h2(), -2.0f});
    createClassRow(frame, label.lBorderTop());

    const float top = label.lBorderBottom();
    createFirstAbility(frame, createDescription(frame, top));
    createNameAndButtons(frame, top);

    auto& border = *createCustomObject<UIO_StretchedPanel>("Vert Divider");
    // Made as a horizontal bar and turned by 90 degrees, so the width given here becomes its
    // height. With top at 40 and a half height of 300 it is 340 long and centred at -130, reaching
    // from 40 down to -300.
    border.initObject("gDividerHorThick", "", top + frame.h2(), Palette::gcol_btnBlue);
    border.object().setParent(&frame.object());
    border.object().setLocalPosition({columnBorderIn(frame), (top - frame.h2()) * 0.5f, -2.0f});
    border.object().setLocalEuler({0.0f, 0.0f, 90.0f});
}

// All classes, and those that are employed by now; the new one points down to the bottom.
void UI_Screen_NewTeamMember::createClassRow(UIO_SlicedPanel& frame, float bottom) {
    constexpr float pointerLength = 56.0f;
    const auto count = static_cast<float>(heroClasses().size());
    // Centres the row: five boxes get the places -2 to 2.
    float place = (1.0f - count) * 0.5f;
    for (const HeroClass& shown : heroClasses()) {
        const bool isNew = shown.id == _pendingClass;
        RVBaseObject* box = createSpriteNamed("gNewHeroLockBox");
        box->object().setParent(&frame.object());
        // Boxes stand 10 apart unless the row would outgrow the frame; then they move closer
        // together.
        const float pitch = std::min(box->w() + 10.0f, (frame.w() - 2.0f * margin) / count);
        box->object().setLocalPosition({place++ * pitch, bottom + pointerLength + box->h2(), -5.0f});
        RVMeshUtil::setMeshColorOnGameObject(box->object(), isNew ? Palette::gcol_btnOrange : fadedBlue);
        // Relies on the ids rising in the order of hiring. Later classes keep an empty box, which
        // still takes up its place in the row.
        if (shown.id > _pendingClass) continue;

        RVBaseObject* portrait = createFadingSprite(*this, cellPortraitOf(shown.id));
        portrait->object().setParent(&box->object());
        portrait->object().setLocalPosition({0.0f, 0.0f, -1.0f});
        if (!isNew) continue;

        RVBaseObject* pointer = createSpriteNamed("gDividerVertThick");
        pointer->object().setParent(&box->object());
        // Stretched to exactly pointerLength. As the box stands that much above bottom, the
        // pointer spans the gap from the box to the label.
        pointer->object().setLocalScale({2.0f, pointerLength / pointer->h(), 1.0f});
        pointer->object().setLocalPosition({0.0f, -box->h2() - pointerLength * 0.5f, 0.0f});
        RVMeshUtil::setMeshColorOnGameObject(pointer->object(), Palette::gcol_btnOrange);
    }
}

float UI_Screen_NewTeamMember::createDescription(UIO_SlicedPanel& frame, float top) {
    const float left = margin - frame.w2();
    // The text starts one margin inside the frame and ends one margin before the column border.
    // With a half width of 400 and the border at 5, lines are 373 wide.
    const RVSpriteString& text =
        addText(frame, GE_GameData::getClassDescription(_pendingClass), {left, top - 2.0f * margin},
                {.font = Palette::font_body, .lineWidth = columnBorderIn(frame) - margin - left});
    return text.lBorderBottom();
}

void UI_Screen_NewTeamMember::createFirstAbility(UIO_SlicedPanel& frame, float top) {
    const auto ability = GE_GameData::getActiveAbilityByName(GE_GameData::GetFirstAbilityName(_pendingClass), true);
    // Without an ability the divider is left out too, and the description stands alone.
    if (!ability) return;
    const float left = -frame.w2(), columnWidth = columnBorderIn(frame) - left;
    auto& divider = *createCustomObject<UIO_StretchedPanel>("crossDivider");
    divider.initObject("gDividerHorThick", "", columnWidth, Palette::gcol_btnBlue);
    divider.object().setParent(&frame.object());
    divider.object().setLocalPosition({left + columnWidth * 0.5f, top - margin, -2.0f});

    RVBaseObject* icon = createSpriteNamed(ability->getSkillIcon());
    icon->object().setParent(&frame.object());
    icon->object().setLocalScale(0.75f);
    icon->object().setLocalPosition({left + margin + icon->w2(), divider.lBorderBottom() - 10.0f - icon->h2(), -5.0f});
    RVMeshUtil::setMeshColorOnGameObject(icon->object(), Palette::gcol_ref_activeSkillColor);
    addText(frame, ability->getDisplayName(), {icon->lBorderRight() + 10.0f, icon->ly()});
    addText(frame, ability->getSkillDescription(), {left + margin, icon->lBorderBottom() - margin},
            {.font = Palette::font_body, .lineWidth = columnWidth - 2.0f * margin});
}

void UI_Screen_NewTeamMember::createNameAndButtons(UIO_SlicedPanel& frame, float top) {
    const float left = columnBorderIn(frame), middle = (left + frame.w2()) * 0.5f;
    // What a name may take up, one margin off on either side: a half width of 500 and a border at
    // 75 leave 393. showName() fits every name into it.
    _nameRoom = frame.w2() - left - 2.0f * margin;
    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    const auto addButton = [&](RVBaseObject& button, float y) {
        button.object().setParent(&frame.object());
        button.object().setLocalPosition({middle, y, -10.0f});
    };
    RVBaseObject& proceedButton = *createLabeledRectangularBtn(
        "CONTINUE", {.color = Palette::gcol_btnOrange, .font = Palette::font_heading, .width = 2.0f, .height = 1.5f});
    addButton(proceedButton, proceedButton.h2() + 30.0f - frame.h2());
    onClick(proceedButton, [this] { proceed(); }, {.sound = sounds.sfx_uiPositive});
    UI_Transition_Item::TemplateButton(proceedButton.object(), true, 0.6f);

    // Name and shuffle lie in the middle of what is left.
    RVBaseObject& shuffleButton = *createLabeledRectangularBtn("SHUFFLE NAME", {.width = 1.5f});
    const float centre = (top + proceedButton.lBorderTop()) * 0.5f;
    addButton(shuffleButton, centre - 35.0f);
    onClick(shuffleButton, [this] { randomizeName(); }, {.sound = sounds.sfx_uiShuffle});

    // A placeholder, which the first step replaces with a rolled name. The pointer is kept for
    // showName().
    _heroNameObj = &addText(frame, "HERO NAME", {middle, centre + 35.0f}, {.alignment = stringAlignment::center});
}

// Every step shows a new name until the timer reaches zero. With steps of 0.25 the opening second
// takes four, and the fourth name stays. _nameResting is set before showName(), so that this last
// one is asked for as unique. The greeting sounds the first time a name rests, not after a
// shuffle.
void UI_Screen_NewTeamMember::onStep() {
    if (_heroConfirmed || !_heroNameObj || _nameResting) return;
    _nameRandomizeTimer -= RVTime::deltaTime;
    _nameResting = _nameRandomizeTimer <= 0.0f;
    showName(_nameResting);
    if (_nameResting && !std::exchange(_didGreeting, true)) greet();
}

void UI_Screen_NewTeamMember::showName(bool unique) {
    // The record keeps this spelling; capitals are just for the display.
    _heroName = GE_GameData::generateHeroName(_pendingClass, unique);
    _heroNameObj->setString(RVTools::ToUpper(_heroName), Palette::font_heading, Palette::gcol_btnBlue);
    _heroNameObj->fitInto(_nameRoom);
}

void UI_Screen_NewTeamMember::randomizeName() {
    // Clicks while the names are still rolling change nothing, so they cannot prolong the roll.
    if (!std::exchange(_nameResting, false)) return;
    _nameRandomizeTimer = 0.5f;
}

void UI_Screen_NewTeamMember::greet() {
    const auto& chatter = BruntkeepAssets::instance()->heroChatter;
    const auto own = chatter.find(nameOf(_pendingClass));
    // A class without chatter, or without a greeting, stays silent.
    if (own == chatter.end()) return;
    const auto greetings = own->second.find("greeting");
    if (greetings == own->second.end() || greetings->second.empty()) return;
    RVSoundManager::instance()->playSoundByName(greetings->second.front());
}

void UI_Screen_NewTeamMember::proceed() {
    // A second click must not hire a second hero. The flag also stops onStep(), so the name cannot
    // change any more.
    if (std::exchange(_heroConfirmed, true)) return;
    const ENUM_HeroClass hired = _pendingClass;
    if (hired == ENUM_HeroClass::UNUSED) {
        UI_MenuSystem::instance()->openUIScreen("levelSelect");
        return;
    }
    // A name caught in mid-roll was not asked for as unique, so another is drawn before hiring.
    if (!_nameResting) showName(true);
    hire();
    // Cleared after hire(), which still reads it; the copy in hired decides where to go next.
    _pendingClass = ENUM_HeroClass::UNUSED;
    if (hired == ENUM_HeroClass::engineer) {  // whose first day it is
        GE_Main& driver = *GE_Main::instance();
        // The loading screen picks the mode from this flag, so a leftover endless mode would start
        // the tutorial as an endless mission.
        driver.SetEndless(false);
        driver.currentMap = driver.selectedLevel = "tutorial";
        LevelList::currentLevelNum = 0;
        UI_MenuSystem::instance()->openUIScreen("loading", "game_normal");
    } else {
        UI_Transition_Item::triggerTransitions = false;  // the briefing was seen a moment ago
        // The briefing checks the team again, so if another class is still due, it leads straight
        // back here for the next one.
        UI_MenuSystem::instance()->openUIScreen("missionView");
    }
}

// Gear and experience are given before the hero joins the team, and saving comes last so that it
// includes him.
void UI_Screen_NewTeamMember::hire() {
    const HeroRecord hero = GE_GameData::createNewHero(_pendingClass, _heroName);
    GE_GameData::createDefaultWeaponForHero(*hero);
    GE_GameData::createDefaultArmourForHero(*hero);
    hero->giveXP(startingExperienceOf(_pendingClass));
    GE_GameData::addHeroToTeam(hero);
    // Ids count from 0, so hiring the class with id 2 means three are open.
    const int classesOpen = static_cast<int>(_pendingClass) + 1;
    GE_GameData::setHeroSlotsUnlocked(classesOpen, false);
    AchievementManager::AchievementUnlockAllClasses(classesOpen);
    GE_GameData::dataSave_heroTeam();
}
