// The briefing before a mission: who goes there, and what it is about. Whoever lacks a class that the mission needs is
// sent to hire one first.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "gamedata/kinds/GE_LevelInfo.h"

class UIO_HeroGridCell;

class UI_Screen_MissionView : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    static ENUM_HeroClass classMissingFor(int levelIndex);  // that the team must hire first; UNUSED for none

    void createScreenArrangement() override;
    void goBackHandler() override;
    void onStep() override;
    void manageTeam();  // all of it; the cards lead to their own heroes

private:
    void createSquad();
    UIO_HeroGridCell& createHeroSquadCell(UIO_SlicedPanel& frame, int slot);
    struct Control;
    void addControl(UIO_HeroGridCell& cell, int slot, const Control& control);

    void createDetails(const GE_LevelInfo& level);
    float createRating(UIO_SlicedPanel& frame, const GE_LevelInfo& level);  // returns where it ends
    float createRecords(UIO_SlicedPanel& frame, const GE_LevelInfo& level, float top);
    void rollout();
};
