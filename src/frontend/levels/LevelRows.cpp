// The missions that can be chosen, a row each.
#include <algorithm>
#include <fmt/format.h>

#include "driver/GE_Main.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/levels/UI_Screen_LevelSelect.h"
#include "frontend/levels/Worlds.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/player/Progress.h"

namespace {

constexpr float tabHeight = 60.0f;
constexpr float listDepth = -100.0f, beforeTheList = -200.0f;  // which keeps fingers off what lies around it
constexpr float contentY = -15.0f;                             // the middle of what a row's title leaves free

// The mode is kept by the driver, not by this screen, so it is asked for anew each time. After a
// switch the functions below answer for the other list.
bool isEndless() { return GE_Main::instance()->endlessMode; }

int levelCount() {
    return static_cast<int>(isEndless() ? LevelList::getEndlessLevels().size() : LevelList::getCampaignLevels().size());
}

// The place has to be at least 0 and below levelCount(). It returns a reference, as a row's button
// keeps a pointer to the entry; the lists have to outlive the rows.
const GE_LevelInfo& levelAt(int place) {
    const auto index = static_cast<size_t>(place);
    if (isEndless()) return LevelList::getEndlessLevels()[index];
    return LevelList::getCampaignLevels()[index];
}

}  // namespace

// What a row shows of its level, worked out by stateOf when the row is built. A level can be
// locked and new at once; then the lock decides how the row looks.
struct UI_Screen_LevelSelect::LevelState {
    int stars = 0;
    bool isLocked = false;
    bool isNew = false;  // not won yet
};

void UI_Screen_LevelSelect::createLevelList(float top) {
    // The tabs hang from the frame's lower edge, so their height is left free beneath it.
    const float bottom = bottomBorder() + _paddingVertical + tabHeight;
    _levelFrame = createCustomObject<UIO_SlicedPanel>("Level Frame");
    _levelFrame->initObject("gFrame", "", GetPanelHalfWidth(), top - bottom, Palette::gcol_btnBlue);
    _levelFrame->setLx(rightBorder() - _paddingSide - _levelFrame->w2());
    _levelFrame->setLy((top + bottom) * 0.5f);
    createTab("CAMPAIGN", false);
    createTab("ENDLESS", true);

    constexpr float edge = 5.0f;
    _itemList = createCustomObject<UIO_VerticalItemList>("levels");
    _itemList->object().setPosition({_levelFrame->x(), _levelFrame->y(), listDepth});
    _itemList->gap = _itemList->margin = edge;
    _itemList->build(_levelFrame->w() - 2.0f * edge, _levelFrame->h() - 2.0f * edge);
    BuildLevelList();
}

void UI_Screen_LevelSelect::createTab(std::string_view label, bool endless) {
    const Color& color = endless == isEndless() ? Palette::gcol_btnOrange : Palette::gcol_btnBlue;
    UIO_SlicedPanel& tab = *createCustomObject<UIO_SlicedPanel>(endless ? "endlessTab" : "campaignTab");
    tab.initObject("gFrameFilled", "", _levelFrame->w2(), tabHeight, color);
    // The tabs meet under the middle of the frame. If it is 600 wide, each tab is 300 wide, and
    // their centres lie 150 to the left and to the right.
    tab.object().setPosition(
        {_levelFrame->x() + (endless ? tab.w2() : -tab.w2()), _levelFrame->borderBottom() - tab.h2(), beforeTheList});
    RVSpriteString& text = addText(tab, label, {}, {.color = color, .alignment = stringAlignment::center});
    const auto choose = [this, endless] {
        // A click on the tab that is already chosen leaves the rows as they are.
        if (endless != isEndless()) ToggleEndlessMode();
    };
    onClick(tab, choose, {.sound = BruntkeepAssets::sfx().sfx_uiSubtleClick, .growth = 1.1f, .grows = &text});
    (endless ? _tabEndless : _tabCampaign) = tab;
}

// The driver's mode has to change first: the tabs' colours and the new rows are both chosen by
// isEndless().
void UI_Screen_LevelSelect::ToggleEndlessMode() {
    GE_Main::instance()->SetEndless(!isEndless());
    for (const Ref<UIO_SlicedPanel>& tab : {_tabCampaign, _tabEndless}) {
        // True for the endless tab in endless mode, and for the campaign tab outside it, where
        // both sides are false.
        const bool isChosen = (tab == _tabEndless) == isEndless();
        RVMeshUtil::setRecursiveMeshColorOnAllObjectsIn(tab->object(),
                                                        isChosen ? Palette::gcol_btnOrange : Palette::gcol_btnBlue);
    }
    BuildLevelList();
    UI_Transition_Item::Trigger(_itemList->object(), eTriggerType::intro);
}

// Throws away the old rows and builds those of the present mode. Locks, stars and colours are
// worked out only here, so whoever changes the mode or the locks has to call this for it to show.
void UI_Screen_LevelSelect::BuildLevelList() {
    _itemList->clearItems();
    for (int index = 0; index < levelCount(); ++index) createLevelRow(levelAt(index), index);
    scrollToLastLevel();
}

// So that one sees what has been played last, and what comes next; it glides there to show that there is more.
void UI_Screen_LevelSelect::scrollToLastLevel() {
    // The remembered number may come from the longer list: 20 becomes 11 in a list of 12. An empty
    // list gives -1, which is caught before levelAt is asked.
    int last = std::min(lastLevelSelected, levelCount() - 1);
    const bool isOfThisList = slotOfLastLevel == RVLocalStorage::getCurrentSaveSlot() && lastWasEndless == isEndless();
    const bool isOpen = last >= 0 && !stateOf(levelAt(last), last).isLocked;  // not if the game began anew
    // The memory counts only for the same save slot and mode, and if the level is open. Otherwise
    // the campaign goes to the last level completed, while the endless list stays at its
    // beginning.
    if (!isOfThisList || !isOpen) last = isEndless() ? -1 : Progress::GetLastLevelCompleted();
    if (last < 0) return;
    const float place = _itemList->placeOf(last);
    constexpr float glide = 100.0f;
    // Starts 100 units short of the place: for a row at 400 it jumps to 300 and glides the rest.
    _itemList->scroll.jumpTo(place - glide);
    _itemList->scroll.glideTo(place);
}

UI_Screen_LevelSelect::LevelState UI_Screen_LevelSelect::stateOf(const GE_LevelInfo& level, int index) {
    // Locks can be lifted in two ways: by unlockLevels(), which clears the flag, or by a stored
    // unlockOverride above 0.
    const bool canBeLocked = useLevelLocks && RVLocalStorage::getInt("unlockOverride") <= 0;
    if (isEndless()) {
        const int stars = Progress::getEndlessLevelRecord(level.prefabName);
        const int needed = LevelList::getEndlessLevels()[static_cast<size_t>(index)].starsToUnlock;
        // An endless level opens by the sum of campaign stars: one that needs 12 is locked at 11
        // and open at 12. It stays new as long as either its stars or its best wave is 0.
        return {.stars = stars,
                .isLocked = canBeLocked && needed > Progress::getCampaignStars(),
                .isNew = stars == 0 || Progress::getEndlessLevelBestWave(level.prefabName) == 0};
    }
    const int stars = Progress::getCampaignLevelRecord(level.prefabName);
    // The first level is open, and so is one with stars or one whose predecessor is completed. If
    // the last completed is 3, index 4 is open, as 3 is not below 3; index 5 is locked unless it
    // has stars.
    return {.stars = stars,
            .isLocked = canBeLocked && index > 0 && stars == 0 && Progress::GetLastLevelCompleted() < index - 1,
            .isNew = stars == 0};
}

void UI_Screen_LevelSelect::createLevelRow(const GE_LevelInfo& level, int index) {
    const LevelState state = stateOf(level, index);
    // Numbers start at 1 for the player: index 4 of the endless list reads "E5 - LOCKED" while it
    // is locked.
    const std::string title =
        fmt::format("{}{} - {}", isEndless() ? "E" : "", index + 1, state.isLocked ? "LOCKED" : titleOf(level));
    const Color color = state.isNew && !state.isLocked ? Palette::gcol_btnOrange : Palette::gcol_btnBlue;
    constexpr float height = 113.0f;
    UIO_ListItem& row = *createCustomObject<UIO_ListItem>("listItem_" + level.prefabName);
    row.object().setPosition(_itemList->object().position());
    // The panel gives the row its size, so it has to be built before showLock or showResult, as
    // the latter measures the row to place its icons and its button.
    row.buildPanel(title, _itemList->w(), height, color);
    UI_Transition_Item::TemplateTextSlide(row.header().objTitle()->object());
    // A campaign level has no price in stars, so 0 is handed over, and showLock then draws the
    // lock alone.
    if (state.isLocked)
        showLock(row, isEndless() ? LevelList::getEndlessLevels()[static_cast<size_t>(index)].starsToUnlock : 0);
    else
        showResult(row, level, state);
    _itemList->addItem(row);
}

void UI_Screen_LevelSelect::showLock(UIO_ListItem& row, int starsToUnlock) {
    Color dim = Palette::gcol_btnBlue * 0.5f;
    dim.a = 1.0f;  // what moves in ends up opaque
    // Dims what the row holds so far. Lock, star and number are added afterwards, so they keep
    // their own colours.
    RVMeshUtil::setRecursiveMeshColorOnAllObjectsIn(row.object(), dim);
    RVBaseObject* lock = createSpriteNamed("gIconLevelLock");
    lock->object().setParent(&row.object());
    lock->object().setLocalPosition({0.0f, contentY, -10.0f});
    RVMeshUtil::setMeshColorOnGameObject(lock->object(), Palette::gcol_btnBlue * 0.75f);
    // A locked row gets no button, so the row itself is made known to the scroll as ground.
    _itemList->scroll.addGround(row);
    if (starsToUnlock == 0) return;

    RVBaseObject* star = createSpriteNamed("gRatingStar_f0002");
    star->object().setParent(&row.object());
    star->object().setLocalPosition({0.0f, contentY, -10.0f});
    // Lock, star and number stand side by side, with the star in the middle. If half the star is
    // 20 and half the lock 25, the lock's centre goes to -50, which leaves 5 units between them.
    lock->setLx(-star->w2() - 5.0f - lock->w2());
    addText(row, fmt::format(": {}", starsToUnlock), {star->w2() + 5.0f, contentY});
}

void UI_Screen_LevelSelect::showResult(UIO_ListItem& row, const GE_LevelInfo& level, const LevelState& state) {
    const Color color = state.isNew ? Palette::gcol_btnOrange : Palette::gcol_btnBlue;
    const float gap = _paddingSide * 0.75f * RVDeviceData::ratioMultier();
    // The left edge of the next icon, in the row's own units with 0 in its middle. addIcon moves
    // it on, so the icons stand in the order of the calls, and what it reaches in the end limits
    // the button.
    float x = gap - row.w() * 0.5f;
    const auto addIcon = [&](std::string_view sprite, float scale) {
        RVBaseObject* icon = createFadingSprite(*this, sprite);
        icon->object().setParent(&row.object());
        icon->object().setLocalScale(scale);
        icon->object().setLocalPosition({x + icon->w2(), contentY, -5.0f});
        x += icon->w() + gap;
        return icon;
    };
    RVMeshUtil::setMeshColorOnGameObject(addIcon(worldOf(level.prefabName).icon, 0.5f)->object(), color);
    constexpr int mostStars = 3;
    // The stars that were won come first: with 2 of them the frames are 1, 1, 0.
    for (int star = 0; star < mostStars; ++star)
        addIcon(isEndless() ? "gEndlessStar" : "gRatingStar", 1.0f)->setCurrentFrame(star < state.stars ? 1 : 0);

    constexpr float edge = 10.0f;
    const float usualWidth = RVAtlasLoader::getSpriteNamed(ButtonLook().sprite)->size().x;
    const float room = row.w() * 0.5f - edge - x;  // on nearly square screens it is narrower
    // The button is only ever narrowed. If 200 units are free and it is usually 250 wide, it gets
    // 0.8 of its width; with more room than that it stays at 1.
    auto* button = createTypedLabeledRectangularBtn<UIO_LevelSelectBtn>(
        state.isNew ? "PLAY" : "REPLAY", {.color = color, .width = std::min(room / usualWidth, 1.0f)});
    // Points into the level list and isn't a copy. selectLevel reads it, together with the world's
    // number, when the row is clicked.
    button->levelInfo = &level;
    button->worldType = worldOf(level.prefabName).number;
    button->object().setParent(&row.object());
    button->object().setLocalPosition({row.w() * 0.5f - edge - button->w2(), contentY, -10.0f});
    // The whole row is the button.
    _itemList->scroll.addButton(*button, [this, button] { selectLevel(*button); },
                                {.sound = BruntkeepAssets::sfx().sfx_uiPositive,
                                 .area = Rect{row.x() - row.w() * 0.5f, row.y() - row.h() * 0.5f, row.w(), row.h()}});
    UI_Transition_Item::TemplateButton(button->object(), state.isNew, 0.6f);
}

void UI_Screen_LevelSelect::selectLevel(const UIO_LevelSelectBtn& button) {
    // These three are for scrollToLastLevel, which takes the level's number as its place in the
    // list. Slot and mode are kept with it, since the same number means another level elsewhere.
    lastLevelSelected = LevelList::currentLevelNum = button.levelInfo->levelNum;
    slotOfLastLevel = RVLocalStorage::getCurrentSaveSlot();
    lastWasEndless = isEndless();
    GE_Main& driver = *GE_Main::instance();
    // Has to be set before the next screen opens: UIO_PendingLevelDisplay, for one, finds its
    // world by currentMap.
    driver.selectedLevel = driver.currentMap = button.levelInfo->prefabName;
    driver.currentWorldNum = button.worldType;
    UI_MenuSystem::instance()->openUIScreen("missionView");
}
