// What the campaign asks of its players, found out by playing it.
#include <gtest/gtest.h>
#include <span>
#include <vector>

#include "autoplay/Match.h"
#include "framework/ResetFramework.h"

namespace {

// The missions whose maps exist, by their places in the campaign.
const std::vector<MatchOrder> missions = {
    {.map = "tutorial", .levelNumber = 0},
    {.map = "secondContact", .levelNumber = 1},
    {.map = "blundercliff", .levelNumber = 2},
    {.map = "theWoods", .levelNumber = 3},
    {.map = "surrounded", .levelNumber = 4},
    {.map = "screwForest", .levelNumber = 5},
    {.map = "rockpool", .levelNumber = 6},
    {.map = "midBossAirfield", .levelNumber = 7},
    {.map = "aDarkenedSleekTree", .levelNumber = 17},
};

MatchResult playAs(PlayerKind player, MatchOrder order) {
    resetFramework();
    order.player = player;
    const MatchResult result = play(order);
    EXPECT_EQ(result.errors, "");
    return result;
}

TEST(Campaign, IsWonByCare) {
    int perfect = 0;
    for (const MatchOrder& mission : missions) {
        const MatchResult result = playAs(PlayerKind::Careful, mission);
        EXPECT_TRUE(result.won) << mission.map;
        perfect += result.stars == 3;
    }
    EXPECT_GT(perfect, std::ssize(missions) / 2);
}

TEST(Campaign, ForgivesBeginnersAtFirst) {
    for (const MatchOrder& mission : std::span(missions).first(4))
        EXPECT_TRUE(playAs(PlayerKind::Beginner, mission).won) << mission.map;
}

TEST(Campaign, IsLostByDoingNothingOnceTheTutorialIsOver) {
    for (const MatchOrder& mission : std::span(missions).subspan(1))
        EXPECT_FALSE(playAs(PlayerKind::Idle, mission).won) << mission.map;
}

}  // namespace
