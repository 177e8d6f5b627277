#include "platform/TRV_ScoresAndAchievements.h"

#include "engine/log/Log.h"

void TRV_ScoresAndAchievements::ScoreSubmit(int score, std::string_view leaderboardID) {
    if (!isAuthenticated()) return;
    service->reportScore(score, leaderboardID, [](bool isAccepted) {
        if (isAccepted)
            logInfo("Score submitted successfully.");
        else
            logWarning("Failed to submit score.");
    });
}

void TRV_ScoresAndAchievements::AchievementUnlock(std::string_view achievementID) {
    if (isAuthenticated()) service->reportProgress(achievementID, 100.0f);
}

void TRV_ScoresAndAchievements::AchievementsShowAll() {
    if (isAuthenticated()) service->showAchievements();
}
