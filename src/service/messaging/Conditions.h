// Decides whether an advert or a post may be shown: by how long ago the last one was, by what the player has done, and
// by the games that he has.
#pragma once

#include <ctime>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "service/messaging/InboxRecords.h"
#include "service/messaging/RichInboxFetchOptions.h"

class Conditions {
public:
    // What is asked by the player's answers, which change from one fetch to the next.
    RichInboxFetchOptions m_options;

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
    std::string customValue(const std::string& key) const;

    std::optional<int> knownPercentile;
    std::optional<std::set<std::string>> games;
};
