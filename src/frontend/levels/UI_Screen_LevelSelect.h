// The hub between missions: the missions of the campaign or the endless ones, how far the player has come, the
// company's news, and the ways to his team, the encyclopedia and the story.
//
// When it opens, notices tell of what his heroes can now afford (UnlockNotices.cpp).
#pragma once

#include <deque>

#include "framework/widgets/UIO_VerticalItemList.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "gamedata/kinds/GE_LevelInfo.h"

// PLAY or REPLAY on a mission's row.
class UIO_LevelSelectBtn : public RVBaseObject {
public:
    const GE_LevelInfo* levelInfo = nullptr;
    int worldType = 1;  // as the driver counts worlds
};

class UI_Screen_LevelSelect : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    static UI_Screen_LevelSelect* instance() { return _instance.get(); }

    void init(RVCoreSystem* parentSystem) override;
    void createScreenArrangement() override;
    void closeScreen() override;
    void goBackHandler() override;

    // Collect what is new for the heroes; showNextNotice() tells one thing after the other.
    void CheckWeaponUnlocks();
    void CheckSkillUnlocks();
    void CheckArmourUnlocks();
    void showNextNotice();

    // for the console; they change the screen while it is open
    void RandomBulletinMessage();  // news of a later mission each time
    void RandomBulletinNews();
    void RandomBulletinPropaganda();
    void RandomDeadHeroBuletin();
    void unlockLevels();                                     // until the game ends
    static void dropLevelLocks() { useLevelLocks = false; }  // the same, for the next time it opens

private:
    // the left half
    void createProgress(float top);
    void createBulletin(float top, float bottom);
    void showBulletinExtra(std::string_view text);
    float createWaysOut();  // returns where they begin
    // It stands at an edge, with its label on the inner side: inward is 1 at the left edge, and -1 at the right one.
    RVBaseObject& createWayOut(std::string_view icon, std::string_view label, Vec2 edge, float inward,
                               std::function<void()> open);

    // the list of missions (LevelRows.cpp)
    void createLevelList(float top);
    void createTab(std::string_view label, bool endless);
    void BuildLevelList();
    void ToggleEndlessMode();
    void scrollToLastLevel();
    struct LevelState;
    static LevelState stateOf(const GE_LevelInfo& level, int index);
    void createLevelRow(const GE_LevelInfo& level, int index);
    void showLock(UIO_ListItem& row, int starsToUnlock);
    void showResult(UIO_ListItem& row, const GE_LevelInfo& level, const LevelState& state);
    void selectLevel(const UIO_LevelSelectBtn& button);

    // notices (UnlockNotices.cpp)
    struct Notice {
        ENUM_HeroClass heroClass;
        std::string gear = "";  // a template's name; empty for skill points
        bool isArmour = false;
    };
    void show(const Notice& notice);
    void follow(const Notice& notice);

    inline static Ref<UI_Screen_LevelSelect> _instance;
    inline static int lastLevelSelected = -1;  // its place in its list
    inline static bool lastWasEndless = false;
    inline static int slotOfLastLevel = -1;  // and whose it was
    inline static bool useLevelLocks = true;

    std::deque<Notice> notices;  // still to be shown

    Ref<UIO_SlicedPanel> _levelFrame, _bulletinFrame;
    Ref<UIO_SlicedPanel> _tabCampaign, _tabEndless;
    Ref<UIO_VerticalItemList> _itemList;
    Ref<RVSpriteString> _bulletinBody, _bulletinPropaganda;
    Ref<UIO_StretchedPanel> _bulletinDivider;
    int bulletinIncrement = 0;
};
