#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "platform/TRV_ScoresAndAchievements.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct FakeService : ScoresService {
    bool isSignedIn() const override { return signedIn; }
    void reportScore(int score, std::string_view leaderboard, std::function<void(bool)> onAnswer) override {
        told.push_back(std::string(leaderboard) + " " + std::to_string(score));
        onAnswer(score > 0);
    }
    void reportProgress(std::string_view achievement, float percent) override {
        told.push_back(std::string(achievement) + " " + std::to_string(static_cast<int>(percent)));
    }
    void showAchievements() override { told.push_back("show"); }

    bool signedIn = false;
    std::vector<std::string> told;
};

TEST(Scores, AreSentOnceThePlayerHasSignedIn) {
    using Scores = TRV_ScoresAndAchievements;
    const auto tellAll = [] {
        Scores::ScoreSubmit(500, "hijack");
        Scores::ScoreSubmit(0, "hijack");
        Scores::AchievementUnlock("beatGame");
        Scores::AchievementsShowAll();
    };
    tellAll();  // without a service nothing happens

    Scores::service = std::make_unique<FakeService>();
    auto& service = static_cast<FakeService&>(*Scores::service);
    const LogCapture log;
    tellAll();
    EXPECT_THAT(service.told, IsEmpty());
    EXPECT_THAT(log.messages(), IsEmpty());

    service.signedIn = true;
    tellAll();
    EXPECT_THAT(service.told, ElementsAre("hijack 500", "hijack 0", "beatGame 100", "show"));
    EXPECT_THAT(log.texts(LogLevel::Warning), ElementsAre("Failed to submit score."));
    Scores::service = nullptr;
}

}  // namespace
