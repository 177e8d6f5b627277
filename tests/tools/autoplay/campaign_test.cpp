// What the campaign asks of its players, found out by playing it.
#include <gtest/gtest.h>
#include <iterator>
#include <vector>

#include "autoplay/Tournament.h"

namespace {

constexpr int firstHalf = 13;                    // missions
constexpr float longestMission = 17.0f * 60.0f;  // seconds

std::vector<MatchOrder> missionsFor(PlayerKind player, bool endless) {
    std::vector<MatchOrder> missions = playableMissions();
    std::erase_if(missions, [&](const MatchOrder& mission) { return mission.isEndless != endless; });
    for (MatchOrder& mission : missions) mission.player = player;
    return missions;
}
std::vector<MatchOrder> campaignOf(PlayerKind player) { return missionsFor(player, false); }

// Careful players win everything, at first without a scratch; at the end the HQ smokes.
TEST(Campaign, IsWonByCare) {
    const std::vector<MatchOrder> missions = campaignOf(PlayerKind::Careful);
    int perfect = 0, scratched = 0;
    playAll(missions, [&](const MatchOrder& mission, const MatchResult& result) {
        EXPECT_EQ(result.errors, "") << mission.map;
        EXPECT_TRUE(result.won) << mission.map;
        EXPECT_LE(result.gameSeconds, longestMission) << mission.map;
        if (mission.levelNumber < firstHalf)
            perfect += result.stars == 3;
        else
            scratched += result.hqHealth < 1.0f;
    });
    EXPECT_GE(perfect, firstHalf - 1);
    EXPECT_GE(scratched, 4);
}

std::vector<MatchOrder> finalesOf(PlayerKind player) {
    std::vector<MatchOrder> finales(8, campaignOf(player).back());
    for (size_t index = 0; index < finales.size(); ++index) finales[index].seed = index + 1;
    return finales;
}

TEST(Campaign, EndsWithAFinaleThatIsNoWalk) {
    const std::vector<MatchOrder> finales = finalesOf(PlayerKind::Careful);
    int won = 0, scratched = 0;
    playAll(finales, [&](const MatchOrder&, const MatchResult& result) {
        won += result.won;
        scratched += result.hqHealth < 0.95f;
    });
    EXPECT_GE(won, std::ssize(finales) - 1);
    EXPECT_GE(scratched, 2);
}

TEST(Campaign, EndsWithAFinaleThatCanBeLearned) {
    const std::vector<MatchOrder> finales = finalesOf(PlayerKind::Learner);
    int won = 0;
    playAll(finales, [&](const MatchOrder&, const MatchResult& result) { won += result.won; });
    EXPECT_GE(won, 2);
    EXPECT_LT(won, std::ssize(finales));
}

TEST(Campaign, LetsLosersTryAgain) {
    MatchOrder mission = campaignOf(PlayerKind::Idle)[2];
    mission.mostTries = 2;
    playAll({mission}, [](const MatchOrder&, const MatchResult& result) {
        EXPECT_EQ(result.errors, "");
        EXPECT_EQ(result.tries, 2);
    });
}

// Beginners win the first six missions, most of the next seven, and fewer and fewer of the rest.
TEST(Campaign, RisesForBeginners) {
    const std::vector<MatchOrder> missions = campaignOf(PlayerKind::Beginner);
    int wonSoon = 0, wonLate = 0;
    playAll(missions, [&](const MatchOrder& mission, const MatchResult& result) {
        EXPECT_EQ(result.errors, "") << mission.map;
        EXPECT_TRUE(result.won || mission.levelNumber >= 6) << mission.map;
        EXPECT_TRUE(result.hqHealth > 0.85f || mission.levelNumber >= 3) << mission.map;
        (mission.levelNumber < firstHalf ? wonSoon : wonLate) += result.won;
    });
    EXPECT_GE(wonSoon, 9);
    EXPECT_GE(wonLate, 2);
    EXPECT_LE(wonLate, 11);
}

// Heroes alone don't hold the late missions, however well armed they are. One of those has no towers for anybody.
TEST(Campaign, IsLostWithoutTowers) {
    std::vector<MatchOrder> missions = campaignOf(PlayerKind::Careful);
    std::erase_if(missions, [](const MatchOrder& mission) { return mission.levelNumber < firstHalf; });
    for (MatchOrder& mission : missions) mission.without.towers = true;
    int won = 0;
    playAll(missions, [&](const MatchOrder& mission, const MatchResult& result) {
        EXPECT_EQ(result.errors, "") << mission.map;
        won += result.won;
    });
    EXPECT_LE(won, 4);
}

// The tutorial can't be lost, and in the second mission two towers come to the rescue.
TEST(Campaign, IsLostByDoingNothingFromTheThirdMissionOn) {
    std::vector<MatchOrder> missions = campaignOf(PlayerKind::Idle);
    missions.erase(missions.begin(), missions.begin() + 2);
    playAll(missions, [](const MatchOrder& mission, const MatchResult& result) {
        EXPECT_EQ(result.errors, "") << mission.map;
        EXPECT_FALSE(result.won) << mission.map;
    });
}

// The most careful player is overrun in one sitting, and whoever does nothing at once.
TEST(EndlessMissions, End) {
    struct {
        PlayerKind player;
        float fromMinutes, toMinutes;
    } const sittings[] = {{PlayerKind::Careful, 10.0f, 27.0f}, {PlayerKind::Idle, 0.0f, 6.0f}};
    for (const auto& sitting : sittings) {
        playAll(missionsFor(sitting.player, true), [&](const MatchOrder& mission, const MatchResult& result) {
            EXPECT_EQ(result.errors, "") << mission.map;
            EXPECT_GE(result.gameSeconds, sitting.fromMinutes * 60.0f) << mission.map;
            EXPECT_LE(result.gameSeconds, sitting.toMinutes * 60.0f) << mission.map;
        });
    }
}

}  // namespace
