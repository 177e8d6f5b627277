#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "frontend/PlayedGame.h"
#include "frontend/start/CloudSaveId.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/player/TRV_Cloud.h"

using namespace std::chrono;

namespace {

// At the save slots, with coins in slot 0 and a cloud that answers at once.
struct CloudPopupTest : testing::Test {
    CloudPopupTest() {
        TRV_Cloud::upload = [this](const std::string& packed) {
            if (isFull) return false;
            stored = packed;
            return true;
        };
        TRV_Cloud::download = [this] {
            if (isReachable) TRV_Cloud::loadCloudDataForKeySucceededEvent(stored);
        };
        game.waitFor("mainMenu");
        GE_GameData::chooseSlot(0);
        GE_GameData::setHeroCoins(700);
        game.tap("START GAME");
        game.waitFor("saveSlot");
    }
    ~CloudPopupTest() override { TRV_Cloud::upload = nullptr, TRV_Cloud::download = nullptr; }

    void choose(std::string_view button) {
        if (!game.sees(button)) game.tap("CLOUD DATA");
        game.run(60);
        game.tap(button);
        game.run(60);
    }

    const LogCapture log;
    bool isFull = false, isReachable = true;
    std::string stored;
    PlayedGame game;
};

TEST_F(CloudPopupTest, GamesGoThereAndComeBack) {
    choose("SAVE TO CLOUD");
    ASSERT_TRUE(game.sees("SAVE SUCCESSFUL"));
    game.tap("OK");
    game.waitFor("saveSlot");

    GE_GameData::setHeroCoins(5);
    Time::setCalendar([] { return std::time(nullptr) + 2 * 24 * 3600 + 600; });
    choose("RESTORE FROM CLOUD");
    ASSERT_TRUE(
        game.sees("You will overwrite your current game state with a cloud save from 2 days ago. Are you sure?"));
    game.tap("CANCEL");
    EXPECT_EQ(GE_GameData::summariseSlot(0).heroCoins, 5);
    choose("RESTORE FROM CLOUD");
    game.tap("REPLACE");
    game.waitFor("saveSlot");
    EXPECT_TRUE(game.sees("700"));
}

TEST_F(CloudPopupTest, AskBeforeTheyOverwriteACopy) {
    stored = "cloudTimeStamp~2013.1.1 0:0:0~";
    choose("SAVE TO CLOUD");
    ASSERT_TRUE(game.sees("OVERWRITE CLOUD SAVE?"));
    game.pressBack();
    EXPECT_EQ(stored, "cloudTimeStamp~2013.1.1 0:0:0~");
    choose("SAVE TO CLOUD");
    game.tap("OK");
    game.run(60);
    EXPECT_TRUE(game.sees("SAVE SUCCESSFUL"));
    EXPECT_THAT(stored, testing::HasSubstr("0heroCoins~700"));
}

TEST_F(CloudPopupTest, FailuresAreToldAsSuch) {
    isFull = true;
    choose("SAVE TO CLOUD");
    EXPECT_TRUE(game.sees("SAVE FAILED"));
    game.tap("OK");
    game.waitFor("saveSlot");

    choose("RESTORE FROM CLOUD");
    EXPECT_TRUE(game.sees("You have no cloud saves to restore."));
    game.tap("OK");

    stored = "cloudTimeStamp~2013.1.1 0:0:0~";  // and nothing else
    choose("RESTORE FROM CLOUD");
    game.tap("REPLACE");
    game.run(60);
    EXPECT_TRUE(game.sees("ERROR"));
    EXPECT_EQ(GE_GameData::summariseSlot(0).heroCoins, 700);
}

TEST_F(CloudPopupTest, DoNotWaitForEver) {
    isReachable = false;
    choose("SAVE TO CLOUD");
    game.pressBack();
    game.tap("gameSprite_gBtnClose");
    EXPECT_TRUE(game.sees("SAVE TO CLOUD")) << "it is busy";
    game.run(10 * 60);
    ASSERT_TRUE(game.sees("CONNECTION TIMED OUT"));
    TRV_Cloud::loadCloudDataForKeySucceededEvent("");  // too late
    game.run(60);
    EXPECT_FALSE(game.sees("SAVE SUCCESSFUL"));
    EXPECT_EQ(stored, "");
}

TEST(CloudData, IsNotOfferedWithoutACloud) {
    PlayedGame game;
    game.waitFor("mainMenu");
    game.tap("START GAME");
    game.waitFor("saveSlot");
    EXPECT_FALSE(game.sees("CLOUD DATA"));
}

TEST(CloudSaveId, TellsWhenACopyWasMade) {
    const LocalMoment moment = local_days{2024y / March / 7d} + 9h + 5min + 12s;
    EXPECT_EQ(GenerateCloudId(moment), "2024.3.7 9:5:12");
    EXPECT_EQ(GetDateTimeFromId("2024.3.7 9:5:12"), moment);
    const LocalMoment unknown = local_days{2013y / January / 1d};
    for (const std::string_view id : {"", "2024.3.7", "2024.13.7 9:5:12", "99999999999.3.7 9:5:12", "yesterday noon"})
        EXPECT_EQ(GetDateTimeFromId(id), unknown) << id;
}

TEST(CloudSaveId, AgesAreToldInTheirLargestUnit) {
    const std::pair<seconds, std::string_view> ages[] = {
        {0s, "0 seconds"}, {1s, "1 seconds"},       {59s, "59 seconds"},   {60s, "1 minute"}, {119min, "1 hour"},
        {23h, "23 hours"}, {days{1} + 5h, "1 day"}, {days{40}, "40 days"}, {-3h, "3 hours"},
    };
    for (const auto& [age, text] : ages) EXPECT_EQ(FormatTimeSpan(age), text);
}

}  // namespace
