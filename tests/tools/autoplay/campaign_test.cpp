// What the campaign asks of its players, found out by playing it.
#include <gtest/gtest.h>
#include <vector>

#include "autoplay/Tournament.h"

namespace {

std::vector<MatchOrder> campaignOf(PlayerKind player) {
    std::vector<MatchOrder> missions = playableMissions();
    std::erase_if(missions, [](const MatchOrder& mission) { return mission.isEndless; });
    for (MatchOrder& mission : missions) mission.player = player;
    return missions;
}

TEST(Campaign, IsWonByCare) {
    const std::vector<MatchOrder> missions = campaignOf(PlayerKind::Careful);
    int perfect = 0;
    playAll(missions, [&](const MatchOrder& mission, const MatchResult& result) {
        EXPECT_EQ(result.errors, "") << mission.map;
        EXPECT_TRUE(result.won) << mission.map;
        perfect += result.stars == 3;
    });
    EXPECT_GT(perfect, std::ssize(missions) / 2);
}

TEST(Campaign, ForgivesBeginnersAtFirst) {
    std::vector<MatchOrder> missions = campaignOf(PlayerKind::Beginner);
    missions.resize(4);
    playAll(missions, [](const MatchOrder& mission, const MatchResult& result) {
        EXPECT_EQ(result.errors, "") << mission.map;
        EXPECT_TRUE(result.won) << mission.map;
    });
}

TEST(Campaign, IsLostByDoingNothingOnceTheTutorialIsOver) {
    std::vector<MatchOrder> missions = campaignOf(PlayerKind::Idle);
    missions.erase(missions.begin());
    playAll(missions, [](const MatchOrder& mission, const MatchResult& result) {
        EXPECT_EQ(result.errors, "") << mission.map;
        EXPECT_FALSE(result.won) << mission.map;
    });
}

}  // namespace
