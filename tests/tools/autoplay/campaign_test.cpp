// What the campaign asks of its players, found out by playing it.
#include <gtest/gtest.h>
#include <ranges>
#include <vector>

#include "autoplay/Match.h"
#include "framework/ResetFramework.h"

namespace {

std::vector<MatchOrder> campaign() {
    std::vector<MatchOrder> missions = playableMissions();
    std::erase_if(missions, [](const MatchOrder& mission) { return mission.isEndless; });
    return missions;
}

MatchResult playAs(PlayerKind player, MatchOrder order) {
    resetFramework();
    order.player = player;
    const MatchResult result = play(order);
    EXPECT_EQ(result.errors, "");
    return result;
}

TEST(Campaign, IsWonByCare) {
    const std::vector<MatchOrder> missions = campaign();
    int perfect = 0;
    for (const MatchOrder& mission : missions) {
        const MatchResult result = playAs(PlayerKind::Careful, mission);
        EXPECT_TRUE(result.won) << mission.map;
        perfect += result.stars == 3;
    }
    EXPECT_GT(perfect, std::ssize(missions) / 2);
}

TEST(Campaign, ForgivesBeginnersAtFirst) {
    for (const MatchOrder& mission : campaign() | std::views::take(4))
        EXPECT_TRUE(playAs(PlayerKind::Beginner, mission).won) << mission.map;
}

TEST(Campaign, IsLostByDoingNothingOnceTheTutorialIsOver) {
    for (const MatchOrder& mission : campaign() | std::views::drop(1))
        EXPECT_FALSE(playAs(PlayerKind::Idle, mission).won) << mission.map;
}

}  // namespace
