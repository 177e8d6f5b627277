// Decides whether an advert or a post may be shown: by how long ago the last one was, by what the player has done, and
// by the games that he has.
#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "service/messaging/InboxRecords.h"
#include "service/messaging/PostBlocks.h"

// What they ask of the player and his device.
struct PlayerAnswers {
    CustomValues GetCustomValue = [](const std::string&) { return ""; };
    std::function<int()> GetPlayedDay = [] { return 0; };
    std::function<int()> GetPlayedGames = [] { return 0; };
    std::function<std::string()> GetVendorId = [] { return ""; };
    std::function<std::set<std::string>()> GetInstalledGames = [] { return std::set<std::string>(); };  // by id
};

class Conditions {
public:
    explicit Conditions(PlayerAnswers player) : player(std::move(player)) {}

    // How things stand for all placements together; of the one that asks, its record tells.
    struct Moment {
        int currentTime = 0, timeStampLastShown = 0;  // seconds since 1970
        int realtimeSinceStartup = 0;                 // in seconds
        int timesTriggered = 0;                       // since one was shown
        int timesTriggeredBoot = 0;                   // since the last daily reset
    };
    bool CheckConditions(const std::vector<Condition>& conditions, const PlacementInstance* instance,
                         const Moment& moment);

    // The company's games on this device, by id. Looked up once.
    const std::set<std::string>& GetGames();

private:
    bool holds(const Condition& condition, const PlacementInstance* instance, const Moment& moment);
    int numberOf(const Condition& condition);
    int percentile();
    bool hasAny(const Condition& condition);

    PlayerAnswers player;
    std::optional<int> knownPercentile;
    std::optional<std::set<std::string>> games;
};
