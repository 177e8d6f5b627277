/*
 * Builds the briefing from the driver's mode and LevelList::currentLevelNum. If the team lacks a
 * class, it hands that class to the hiring screen and builds nothing; otherwise it lays out the
 * squad on the left and the mission on the right. The parts in the right panel are stacked: each
 * helper returns its lower border, and the next one starts from there. From here the cards lead to
 * the team screen, and BEGIN leads through the loading screen to the mission.
 */
#include "frontend/levels/UI_Screen_MissionView.h"

#include <fmt/format.h>

#include "driver/GE_Main.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Figures.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/base/TeamErrand.h"
#include "frontend/levels/UI_Screen_NewTeamMember.h"
#include "frontend/levels/Worlds.h"
#include "frontend/widgets/HeroModel.h"
#include "frontend/widgets/UIO_HeroGridCell.h"
#include "frontend/widgets/UIO_RatingFrame.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr float margin = 10.0f;

bool isEndless() { return GE_Main::instance()->endlessMode; }

// The same number indexes either list, depending on the mode, so mode and number must be set
// together. There is no range check here: the number has to be a valid place in the chosen list.
const GE_LevelInfo& chosenLevel() {
    const auto index = static_cast<size_t>(LevelList::currentLevelNum);
    if (isEndless()) return LevelList::getEndlessLevels()[index];
    return LevelList::getCampaignLevels()[index];
}

}  // namespace

// Every second mission calls for another class, in the order in which they open.
ENUM_HeroClass UI_Screen_MissionView::classMissingFor(int levelIndex) {
    // A class is due from mission index 2 * id onwards. Index 5 therefore calls for ids 0 to 2, as
    // id 3 is due at 6. The first one the team lacks, in the order of heroClasses(), is returned,
    // so several gaps are filled one at a time.
    constexpr int missionsPerClass = 2;
    for (const HeroClass& next : heroClasses())
        if (levelIndex >= missionsPerClass * static_cast<int>(next.id) && !HeroTeam::getHerobyClass(next.id))
            return next.id;
    return ENUM_HeroClass::UNUSED;
}

// The views must point at text that outlives the screen, because the click handler keeps errand
// after the Control itself is gone. The literals used below do.
struct UI_Screen_MissionView::Control {  // on a hero's card
    std::string_view label, errand;
    float side;  // 1: on the right
    Color color;
};

void UI_Screen_MissionView::createScreenArrangement() {
    // This looks at the number alone, so endless levels ask for classes by the same count as
    // campaign ones.
    const ENUM_HeroClass missing = classMissingFor(LevelList::currentLevelNum);
    if (missing != ENUM_HeroClass::UNUSED) {
        // The class is handed over before the screen opens, because that screen arranges itself
        // around it. The return then keeps the briefing from being built behind it.
        UI_Screen_NewTeamMember::SetPendingUnlock(missing);
        UI_MenuSystem::instance()->openUIScreen("newTeamMember");
        return;
    }
    const GE_LevelInfo& level = chosenLevel();
    createBaseElementsWithScreenTitle(titleOf(level), true, false);
    CheckHeroFreeRevive();
    createSquad();
    createDetails(level);
}

void UI_Screen_MissionView::onStep() { UI_Transition_Item::triggerTransitions = true; }  // who came here did without

void UI_Screen_MissionView::createSquad() {
    UIO_SlicedPanel& frame = *createCustomObject<UIO_SlicedPanel>("heroFrame");
    frame.initObject("gFrameWithTitle", "CURRENT SQUAD", GetPanelHalfWidth(), GetFullPanelHeight(),
                     Palette::gcol_btnBlue);
    // Positions are those of centres, so half the frame's size is added to put its edges at the
    // paddings.
    frame.setLx(leftBorder() + _paddingSide + frame.w2());
    frame.setLy(bottomBorder() + _paddingVertical + frame.h2());
    UI_Transition_Item::TemplatePanel({&frame.object()});

    UI_Transition_Item::Elements cells;
    // Slots count from 1 here and in TeamErrand; the lookup in activeHeroSlots subtracts 1.
    for (int slot = 1; slot <= std::ssize(HeroTeam::activeHeroSlots); ++slot)
        cells.push_back(&createHeroSquadCell(frame, slot).object());
    UI_Transition_Item::TemplatePanel(cells);
}

// An active slot holds a key into the team. A key that the team does not know makes the card an
// empty one, with a lock and no buttons.
UIO_HeroGridCell& UI_Screen_MissionView::createHeroSquadCell(UIO_SlicedPanel& frame, int slot) {
    auto& cell = *createCustomObject<UIO_HeroGridCell>("heroGridCell");
    cell.object().setParent(&frame.object());
    const auto& team = HeroTeam::getHeroTeam();
    const auto member = team.find(HeroTeam::activeHeroSlots[static_cast<size_t>(slot - 1)]);
    const bool isEmpty = member == team.end();

    GE_BaseHero* hero = isEmpty ? nullptr : createHeroModel(cell, member->second);
    cell.initGridCell(hero, frame.w() - 0.75f * _paddingSide, false);
    if (hero) hero->destruct();  // the card has read him
    const float gap = 0.5f * innerPaddingVertical(), titleBar = 57.0f;
    // Each further slot lies one card and one gap lower. With cards 150 high and a gap of 10, slot
    // 3 starts 320 below slot 1. Half the card's height is then taken off, since the position is
    // that of its centre.
    const float top = frame.h2() - titleBar - innerPaddingVertical() - static_cast<float>(slot - 1) * (cell.h() + gap);
    cell.object().setLocalPosition({0.0f, top - cell.h() * 0.5f, -10.0f});

    if (isEmpty) {
        RVBaseObject* lock = createSpriteNamed("gIconLevelLock");
        lock->object().setParent(&cell.object());
        lock->object().setLocalPosition({0.0f, 0.0f, -5.0f});
        // Tinting comes after the lock is attached, so that the recursion reaches it as well.
        RVMeshUtil::setRecursiveMeshColorOnAllObjectsIn(cell.object(), Palette::gcol_btnBlue * 0.4f);
        return cell;
    }
    constexpr Control edit{"EDIT", "editingFromBriefingScreen", 1.0f, Palette::gcol_btnOrange};
    constexpr Control swap{"SWAP", "selectingFromBriefingScreen", -1.0f, Palette::gcol_btnBlue};
    addControl(cell, slot, edit);
    // More heroes than slots means that at least one has no slot and can be swapped in. With as
    // many heroes as slots, the card offers EDIT alone.
    if (team.size() > HeroTeam::activeHeroSlots.size()) addControl(cell, slot, swap);
    return cell;
}

void UI_Screen_MissionView::addControl(UIO_HeroGridCell& cell, int slot, const Control& control) {
    RVBaseObject* button = createFittedLabeledRectangularBtn(
        control.label, cell, {.color = control.color, .height = 0.65f, .isHalf = true, .inset = innerPaddingSide()});
    constexpr float edge = 5.0f;
    // The side mirrors the button about the card's centre: on a card 400 wide, a button with a
    // half width of 60 sits at 135 or -135. Its lower edge is 5 above the card's.
    button->object().setLocalPosition(
        {control.side * (cell.w() * 0.5f - edge - button->w2()), edge + button->h2() - cell.h() * 0.5f, -30.0f});
    // Slot and errand are copied, as the click comes long after this call has returned.
    const auto openTeam = [slot, errand = control.errand] {
        TeamErrand::pendingHeroSwapSlot = slot;
        UI_MenuSystem::instance()->openUIScreen("manageTeam", errand);
    };
    onClick(*button, openTeam, {.sound = BruntkeepAssets::sfx().sfx_uiPositive, .growth = 1.05f});
    UI_Transition_Item::TemplateButton(button->object(), false, 0.6f);
}

void UI_Screen_MissionView::createDetails(const GE_LevelInfo& level) {
    UIO_SlicedPanel& frame = *createCustomObject<UIO_SlicedPanel>("loadoutFrame");
    frame.initObject("gFrameWithTitle", "MISSION DETAILS", GetPanelHalfWidth(), GetFullPanelHeight(),
                     Palette::gcol_uiTeal);
    frame.setLx(rightBorder() - _paddingSide - frame.w2());
    frame.setLy(bottomBorder() + _paddingVertical + frame.h2());
    UI_Transition_Item::TemplatePanel({&frame.object()});

    const GROUND_TEXTURE world = BruntkeepAssets::instance()->GetTextureByName(level.prefabName);
    RVBaseObject* worldIcon = createEmblem(*this, world, 432.0f);
    worldIcon->object().setParent(&frame.object());
    worldIcon->object().setLocalPosition({0.0f, -20.0f, -2.0f});

    float top = createRating(frame, level);
    // Endless levels push the description down by two more lines; campaign ones start right below
    // the rating.
    if (isEndless()) top = createRecords(frame, level, top);
    const TextLook look{
        .font = Palette::font_body, .color = Palette::gcol_uiTeal, .lineWidth = frame.w() - 2.0f * (margin + 6.0f)};
    // Measured from the frame's centre. A frame 500 wide gives left = -234 and a line width of
    // 468, which leaves 16 free on both sides.
    const float left = margin + 6.0f - frame.w2();
    const RVSpriteString& description = addText(frame, level.levelDescription, {left, top - 25.0f}, look);
    // Hangs below the description's last line, wherever wrapping has put that. The text is drawn
    // anew whenever the screen is arranged.
    addText(frame, GE_GameData::GetRandomBulletinPropaganda(), {left, description.lBorderBottom() - 40.0f}, look);

    RVBaseObject* begin = createFittedLabeledRectangularBtn(
        isEndless() ? "BEGIN ENDLESS" : "BEGIN", frame,
        {.color = Palette::gcol_btnOrange, .font = Palette::font_heading, .height = 1.5f, .inset = 2.0f * margin});
    begin->object().setLocalPosition({0.0f, margin + begin->h2() - frame.h2(), -30.0f});
    onClick(*begin, [this] { rollout(); },
            {.sound = BruntkeepAssets::sfx().sfx_uiPositive, .reach = 1.05f, .growth = 1.03f});
    UI_Transition_Item::TemplateButton(begin->object(), true, 0.6f);
}

float UI_Screen_MissionView::createRating(UIO_SlicedPanel& frame, const GE_LevelInfo& level) {
    auto& rating = *createCustomObject<UIO_RatingFrame>("ratingFrame");
    rating.object().setParent(&frame.object());
    // Campaign and endless stars are separate records, though both are looked up by the prefab's
    // name.
    rating.InitRatingFrame(frame.w() - 2.0f * innerPaddingSide(),
                           {.stars = isEndless() ? Progress::getEndlessLevelRecord(level.prefabName)
                                                 : Progress::getCampaignLevelRecord(level.prefabName),
                            .color = Palette::gcol_uiTeal});
    rating.object().setLocalPosition(
        {0.0f, frame.h2() - frame.titleBarHeight() - innerPaddingVertical() - rating.h2(), -5.0f});
    if (isEndless())
        rating.SetRatingWaveRequirements(
            LevelList::getEndlessLevels()[static_cast<size_t>(LevelList::currentLevelNum)]);
    return rating.lBorderBottom();
}

float UI_Screen_MissionView::createRecords(UIO_SlicedPanel& frame, const GE_LevelInfo& level, float top) {
    // Captures top by reference: each line starts 28 below the previous one and moves top to its
    // own lower border, which is what gets returned.
    const auto addLine = [&](const std::string& text, std::string_view font) {
        const RVSpriteString& line =
            addText(frame, text, {0.0f, top - 28.0f},
                    {.font = font, .color = Palette::gcol_uiTeal, .alignment = stringAlignment::center});
        top = line.lBorderBottom();
    };
    addLine("HIGHSCORE: " + moneyText(Progress::getEndlessLevelHighscore(level.prefabName)), Palette::font_heading);
    addLine(fmt::format("HIGHEST WAVE: {}", Progress::getEndlessLevelBestWave(level.prefabName)),
            Palette::font_subHeading);
    return top;
}

// A mission without a map goes back to the list with a message key instead of reaching the loading
// screen. "game_normal" is the value that makes UI_Screen_LoadingInterstitial start the mission.
void UI_Screen_MissionView::rollout() {
    if (BruntkeepAssets::instance()->hasMap(chosenLevel().prefabName))
        UI_MenuSystem::instance()->openUIScreen("loading", "game_normal");
    else
        UI_MenuSystem::instance()->openUIScreen("levelSelect", "missionMissing");
}

void UI_Screen_MissionView::manageTeam() { UI_MenuSystem::instance()->openUIScreen("manageTeam"); }

void UI_Screen_MissionView::goBackHandler() {
    // While a popup is open, going back moves on through the revived heroes and stays on this
    // screen.
    if (isUnlockPopupOpen()) return showNextRevived();
    UI_MenuSystem::instance()->openUIScreen("levelSelect");
}
