/*
 * Checks which user journeys fit a player at a placement, without an engine or a service. Single
 * rules are tried with CheckRule() against one fixed player. Whole journeys are written as JSON by
 * journey(), read back by matching(), and compared by the ids that remain, in their order.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/resources/JsonRecord.h"
#include "service/core/UserJourneys.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Rank is "7" and name is "Zoe"; other keys give an empty text, which stands for a value the
// player doesn't have.
const JourneyFacts player{
    .customValue = [](const std::string& key) { return key == "rank"   ? "7"
                                                       : key == "name" ? "Zoe"
                                                                       : ""; },
    .playedSeconds = 60.0f};

TEST(UserJourneys, RulesLookAtThePlayer) {
    struct Case {
        UserJourney_Rule rule;
        bool holds;
    };
    // A player's text that is no number counts as 0, so "Zoe" and a missing value both equal 0. A
    // time rule ignores its key and takes the played seconds. Unknown types and comparisons never
    // hold, and text can't be ordered: less_than is false although "Z" sorts before "a".
    const Case cases[] = {
        {{"int", "equal_to", "rank", "7"}, true},      {{"int", "greater_than", "rank", "7"}, false},
        {{"int", "less_than", "rank", "8"}, true},     {{"int", "equal_to", "unknown", "0"}, true},
        {{"int", "equal_to", "name", "0"}, true},      {{"int", "equal_to", "rank", "seven"}, false},
        {{"string", "equal_to", "name", "Zoe"}, true}, {{"string", "equal_to", "name", "zoe"}, false},
        {{"string", "equal_to", "unknown", ""}, true}, {{"string", "less_than", "name", "a"}, false},
        {{"time", "equal_to", "", "60"}, true},        {{"time", "greater_than", "", "59"}, true},
        {{"moon", "equal_to", "rank", "7"}, false},    {{"int", "like", "rank", "7"}, false},
    };
    for (const Case& one : cases)
        EXPECT_EQ(CheckRule(one.rule, player), one.holds)
            << one.rule.type << " " << one.rule.key << " " << one.rule.comparison << " " << one.rule.value;
}

// Wraps the journeys in a whole record, so they take the same way in as real JSON; value() expects
// it to be readable.
std::vector<std::string> matching(const std::string& journeys, std::string_view placement) {
    const auto all = readRecord<UserJourneys>(R"({"userJourneys": [)" + journeys + "]}").value();
    std::vector<std::string> ids;
    for (const UserJourney* journey : all.matching(placement, player)) ids.push_back(journey->id);
    return ids;
}

std::string journey(std::string_view id, std::string_view placement, std::string_view logic, std::string_view rules) {
    std::string list;  // one letter each: y holds, n doesn't
    // The player's rank is 7, so y asks for 7 and holds, while n asks for 8 and doesn't: "ny"
    // becomes two rules with the values 8 and 7.
    for (const char rule : rules)
        list += fmt::format(R"({}{{"type": "int", "comparison": "equal_to", "key": "rank", "value": "{}"}})",
                            list.empty() ? "" : ",", rule == 'y' ? 7 : 8);
    return fmt::format(R"({{"id": "{}", "placement": "{}", "conditions": {{"logic": "{}", "rules": [{}]}}}})", id,
                       placement, logic, list);
}

TEST(UserJourneys, MatchTheirPlacementAndTheirLogic) {
    // AND needs all rules and OR needs one. Without a logic the last rule decides, so "ny" matches
    // and "yn" doesn't. Placements are split at the | and compared exactly, so the space in "X|
    // LevelEnd" keeps that journey out.
    const std::string all = journey("both", "MainMenu|LevelEnd", "AND", "yy") + "," + journey("any", "*", "OR", "ny") +
                            "," + journey("not all", "*", "AND", "yny") + "," + journey("the last", "*", "", "ny") +
                            "," + journey("not the last", "*", "", "yn") + "," +
                            journey("spaced", "X| LevelEnd", "OR", "y");
    EXPECT_THAT(matching(all, "LevelEnd"), ElementsAre("both", "any", "the last"));
    EXPECT_THAT(matching(all, "levelend"), ElementsAre("any", "the last"));
    // A journey without rules that fits the placement empties the whole result, even of those that
    // matched above.
    EXPECT_THAT(matching(all + "," + journey("without rules", "LevelEnd", "AND", ""), "LevelEnd"), IsEmpty());
}

}  // namespace
