/*
 * Answers whether a list of conditions holds; an empty list does. For each condition, holds goes
 * by the type: cooldowns set the times and counts of Moment, or of the placement's own record,
 * against a constant, while comparisons get a number from numberOf or search names through hasAny.
 * What is known of the player and the device comes from the PlayerAnswers callbacks. The
 * percentile and the set of games are kept once they are found.
 */
#include "service/messaging/Conditions.h"

#include <algorithm>

#include "engine/crypto/Crypto.h"
#include "engine/resources/Xml.h"

using Type = Condition::Type;
using Value = Condition::Value;

bool Conditions::CheckConditions(const std::vector<Condition>& conditions, const PlacementInstance* instance,
                                 const Moment& moment) {
    return std::ranges::all_of(conditions, [&](const Condition& one) { return holds(one, instance, moment); });
}

bool Conditions::holds(const Condition& condition, const PlacementInstance* instance, const Moment& moment) {
    // Strictly more: with a constant of 60, 60 seconds are too few and 61 are enough. Without a
    // constant nothing is long enough.
    const auto exceeds = [&](int64_t seconds) { return condition.constant_int && seconds > *condition.constant_int; };
    const bool isGlobal = condition.cooldown_type == Condition::CooldownType::global;
    // Every so many times; the first time, too.
    const auto isTurn = [&](int all, int PlacementInstance::*own) {
        if (!isGlobal && !instance) return true;
        const int count = isGlobal ? all : instance->*own;
        // With a constant of 3 this holds at 0, fails at 1 and 2, and holds again from 3 on.
        return count == 0 || (condition.constant_int && count >= *condition.constant_int);
    };

    switch (condition.type) {
        case Type::cooldown: {
            if (!isGlobal && !instance) return true;
            const int lastShown = isGlobal ? moment.timeStampLastShown : instance->timeStampLastShown;
            // A time of 0 means not shown yet. The subtraction is done in 64 bits so that it can't
            // overflow an int.
            return lastShown == 0 || exceeds(int64_t(moment.currentTime) - lastShown);
        }
        case Type::cooldown_times_triggered:
            return isTurn(moment.timesTriggered, &PlacementInstance::timesTriggeredCooldown);
        case Type::cooldown_times_triggered_boot:
            return isTurn(moment.timesTriggeredBoot, &PlacementInstance::timesTriggeredDaily);
        case Type::cooldown_boot: return exceeds(moment.realtimeSinceStartup);
        case Type::cooldown_first_trigger:
            return exceeds(int64_t(moment.currentTime) - (instance ? instance->timeStampFirstTriggered : 0));
        case Type::compare_greater_equal:
            return condition.constant_int && numberOf(condition) >= *condition.constant_int;
        case Type::compare_range: {
            if (!condition.constant_int || !condition.constant1_int) return false;
            const int number = numberOf(condition);
            // The upper bound is left out, so neighbouring ranges don't overlap: 0 to 50 and 50 to
            // 100 split the percentiles into halves.
            return *condition.constant_int <= number && number < *condition.constant1_int;
        }
        case Type::compare_any:
        case Type::compare_none: {
            // For other values neither type holds, so compare_none isn't simply the opposite of
            // compare_any.
            const bool isList = condition.value == Value::custom || condition.value == Value::game;
            return isList && hasAny(condition) == (condition.type == Type::compare_any);
        }
        case Type::none: break;
    }
    return false;  // also for those that only newer games know
}

int Conditions::numberOf(const Condition& condition) {
    switch (condition.value) {
        case Value::played_day: return player.GetPlayedDay();
        case Value::matches_played: return player.GetPlayedGames();
        case Value::random_percentile: return percentile();
        // A text that is no number counts as 0, and can so still pass a comparison with 0.
        case Value::custom: return parseInt(player.GetCustomValue(condition.custom_key)).value_or(0);
        case Value::none:
        case Value::game: break;
    }
    return 0;
}

// Always the same for a device, so that a share of all devices can be chosen.
int Conditions::percentile() {
    if (knownPercentile) return *knownPercentile;
    const std::string vendorId = player.GetVendorId();
    if (vendorId.empty()) return 0;  // it may be known later

    const std::string digest = Crypto::sha256(vendorId);
    uint32_t number = 0;
    // Reads the first four bytes, the lowest first: 1, 2, 0, 0 give 513, and so percentile 13. The
    // cast keeps bytes above 127 from turning negative. Another order would move devices to other
    // shares.
    for (const int index : {3, 2, 1, 0})
        number = number << 8 | static_cast<uint8_t>(digest[static_cast<size_t>(index)]);
    return knownPercentile.emplace(static_cast<int>(number % 100));
}

// Names stand between commas, and every character of them counts: an empty one is a part of any text.
bool Conditions::hasAny(const Condition& condition) {
    const std::string known = condition.value == Value::custom ? player.GetCustomValue(condition.custom_key) : "";
    std::string_view rest = condition.constant_string;
    while (true) {
        const size_t length = std::min(rest.find(','), rest.size());
        const std::string name(rest.substr(0, length));
        // A custom value matches by part, so "gold" is found in "goldfish"; a game must match by
        // its whole id.
        if (condition.value == Value::custom ? known.find(name) != known.npos : GetGames().contains(name)) return true;
        if (length == rest.size()) return false;
        rest.remove_prefix(length + 1);
    }
}

const std::set<std::string>& Conditions::GetGames() {
    // The optional tells "not looked up" from "no games", so an empty set isn't fetched again. A
    // game installed later isn't seen by this object.
    if (!games) games = player.GetInstalledGames();
    return *games;
}
