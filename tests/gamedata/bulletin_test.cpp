/*
 * Follows the bulletin text through one player's state: a fresh slot, a won mission, a lost one
 * and endless levels.
 */
#include <gmock/gmock.h>

#include "gamedata/LoadedGame.h"

using testing::HasSubstr;

namespace {

TEST(Bulletin, TellsAboutTheLastMission) {
    const LoadedGame game;
    GE_GameData::chooseSlot(0);
    const auto& campaign = GE_GameData::getCampaignLevels();
    const auto woods = std::ranges::find(campaign, "theWoods", &GE_LevelInfo::prefabName);
    ASSERT_NE(woods, campaign.end());
    EXPECT_THAT(GE_GameData::getBulletinCopy(), HasSubstr("war efforts continue"));

    GE_GameData::setCampaignLevelRecord("theWoods", 1);
    EXPECT_EQ(GE_GameData::getBulletinCopy(), woods->bulletinMessage);
    // Counted from the woods, this many steps lead just past the last level, where the list starts
    // over at the first.
    EXPECT_EQ(GE_GameData::getDebugBulletinCopy(static_cast<int>(campaign.end() - woods)), campaign[0].bulletinMessage);

    GE_GameData::lastLevelLost = true;
    EXPECT_EQ(GE_GameData::getBulletinCopy(), GE_GameData::GetRandomBulletinLoss());

    // lastLevelLost is still true here, so the endless text goes before the one for a loss.
    GE_GameData::lastLevelEndless = true;
    GE_GameData::currentLevelNum = 4;
    EXPECT_EQ(GE_GameData::getBulletinCopy(), GE_GameData::getEndlessLevels()[4].bulletinMessage);
    GE_GameData::currentLevelNum = 99;
    EXPECT_NE(GE_GameData::getBulletinCopy(), "");
}

}  // namespace
