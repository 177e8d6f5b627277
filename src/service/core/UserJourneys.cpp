/*
 * Picks the journeys that may be shown at a placement. The path goes from matching to isFor, which
 * tests the placement, then through hold, which joins the verdicts that CheckRule gives on single
 * rules. The result points into userJourneys, so it is valid only until that vector is changed or
 * destroyed.
 */
#include "service/core/UserJourneys.h"

#include <algorithm>

#include "engine/resources/Xml.h"

namespace {

template <class Number>
bool compare(Number known, std::string_view comparison, Number wanted) {
    return (comparison == "equal_to" && known == wanted) || (comparison == "greater_than" && known > wanted) ||
           (comparison == "less_than" && known < wanted);
}

bool hold(const UserJourney_Conditions& conditions, const JourneyFacts& facts) {
    const auto holds = [&](const UserJourney_Rule& rule) { return CheckRule(rule, facts); };
    if (conditions.logic == "AND") return std::ranges::all_of(conditions.rules, holds);
    if (conditions.logic == "OR") return std::ranges::any_of(conditions.rules, holds);
    // Takes the last rule, so the list must not be empty: matching turns back at a journey without
    // rules before it gets here.
    return holds(conditions.rules.back());
}

}  // namespace

bool CheckRule(const UserJourney_Rule& rule, const JourneyFacts& facts) {
    if (rule.type == "string") return rule.comparison == "equal_to" && facts.customValue(rule.key) == rule.value;
    const std::optional<int> wanted = parseInt(rule.value);
    if (!wanted) return false;
    // A custom value that can't be read as a number counts as 0, so "less_than" 5 holds for it.
    if (rule.type == "int") return compare(parseInt(facts.customValue(rule.key)).value_or(0), rule.comparison, *wanted);
    return rule.type == "time" && compare(facts.playedSeconds, rule.comparison, static_cast<float>(*wanted));
}

bool UserJourney::isFor(std::string_view placementId) const {
    if (placement == "*") return true;
    // The bars at both ends keep parts of ids from matching: in "shop|end" the id "end" is found
    // as "|end|", but "en" is not.
    const std::string known = "|" + placement + "|", wanted = "|" + std::string(placementId) + "|";
    return known.find(wanted) != known.npos;
}

std::vector<const UserJourney*> UserJourneys::matching(std::string_view placement, const JourneyFacts& facts) const {
    std::vector<const UserJourney*> found;
    for (const UserJourney& journey : userJourneys) {
        if (!journey.isFor(placement)) continue;
        if (journey.conditions.rules.empty()) return {};
        if (hold(journey.conditions, facts)) found.push_back(&journey);
    }
    return found;
}
