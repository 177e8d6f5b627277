// The platform's leaderboards and achievements. As long as the player has not signed in to them, nothing is sent.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

// What a platform has to offer. Ours have no such service yet.
class ScoresService {
public:
    virtual ~ScoresService() = default;
    virtual bool isSignedIn() const = 0;
    virtual void reportScore(int score, std::string_view leaderboardID,
                             std::function<void(bool isAccepted)> onAnswer) = 0;
    virtual void reportProgress(std::string_view achievementID, float percent) = 0;
    virtual void showAchievements() = 0;
};

class TRV_ScoresAndAchievements {
public:
    inline static std::unique_ptr<ScoresService> service;
    static bool isAuthenticated() { return service && service->isSignedIn(); }

    // Signing in is up to the platform, and none of ours shows leaderboards.
    static void Initialize() {}
    static void Login() {}
    static bool IsConnected() { return true; }
    static void ShowLeaderboards() {}
    static void ScoresShow(std::string_view /*leaderboardID*/) {}

    static void ScoreSubmit(int score, std::string_view leaderboardID);
    static void AchievementUnlock(std::string_view achievementID);
    static void AchievementsShowAll();
    static void ShowAchievements() { AchievementsShowAll(); }

    // Why signing in failed, for the player to read. Empty when there is nothing to tell, or it was told already.
    inline static std::string playServicesError;
    static std::string PollForLoginStatusError() { return std::exchange(playServicesError, {}); }
};
