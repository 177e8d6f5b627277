/*
 * Checks when conditions from JSON hold for a player, a placement and a device. The JSON of one
 * condition goes through read into a list and through holds to CheckConditions, which sees the
 * fixture's callbacks, placement and moment. Played days, games and custom values are fixed, while
 * the tests change the placement, the moment and the vendor between two calls, so the order of
 * lines within a test matters.
 */
#include "service/messaging/Conditions.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/resources/JsonRecord.h"

namespace {

// Brackets turn the one condition into the list that the reader is asked for. value() throws if
// nothing could be read, so a mistyped condition ends the test instead of passing as an empty
// list, which would hold.
std::vector<Condition> read(const std::string& json) {
    return readRecord<std::vector<Condition>>("[" + json + "]", JsonKeys::AnyCase).value();
}

class ConditionsTest : public testing::Test {
protected:
    bool holds(const std::string& json) { return conditions.CheckConditions(read(json), &instance, moment); }

    // The vendor is read through this at the time of the call, so a test may name the device after
    // conditions was built. As vendor is declared further down, the callback must not run before
    // the fixture is complete.
    Conditions conditions{{.GetCustomValue =
                               [](const std::string& key) {
                                   // Other keys give an empty text. One value is a list and the
                                   // other a number, so that both text and number comparisons have
                                   // something to work on.
                                   return key == "gear" ? "sword,shield" : key == "gems" ? "30" : "";
                               },
                           .GetPlayedDay = [] { return 4; },
                           .GetPlayedGames = [] { return 12; },
                           .GetVendorId = [this] { return vendor; }}};
    PlacementInstance instance;
    Conditions::Moment moment{.currentTime = 10000};
    std::string vendor;
};

TEST_F(ConditionsTest, OfThePlayer) {
    // The upper end of a range is excluded: 12 lies in 12 to 13 but not in 2 to 12. A missing
    // constant, one beyond 32 bits, or a value that is no number makes a comparison fail. Lists
    // are compared piece by piece with their blanks, so " shield" doesn't match "shield".
    const std::pair<const char*, bool> cases[] = {
        {R"({"type": "compare_greater_equal", "value": "played_day", "constant_int": 4})", true},
        {R"({"type": "compare_greater_equal", "value": "played_day", "constant_int": 5})", false},
        {R"({"type": "compare_greater_equal", "value": "played_day"})", false},
        {R"({"type": "compare_greater_equal", "value": "played_day", "constant_int": 3000000000})", false},
        {R"({"type": "compare_range", "value": "matches_played", "constant_int": 12, "constant1_int": 13})", true},
        {R"({"type": "compare_range", "value": "matches_played", "constant_int": 2, "constant1_int": 12})", false},
        {R"({"type": "compare_greater_equal", "value": "custom", "custom_key": "gems", "constant_int": 30})", true},
        {R"({"type": "compare_greater_equal", "value": "custom", "custom_key": "gear", "constant_int": 1})", false},
        {R"({"type": "compare_any", "value": "custom", "custom_key": "gear", "constant_string": "axe,shield"})", true},
        {R"({"type": "compare_none", "value": "custom", "custom_key": "gear", "constant_string": "axe,shield"})",
         false},
        {R"({"type": "compare_any", "value": "custom", "custom_key": "gear", "constant_string": "axe, shield"})",
         false},
        {R"({"type": "compare_any", "value": "custom", "custom_key": "gear", "constant_string": ""})", true},
        {R"({"type": "compare_none", "value": "game", "constant_string": "some other game"})", true},
        {R"({"type": "compare_any", "value": "played_day", "constant_string": "4"})", false},
        {R"({"type": "Cooldown"})", false},
        {R"({})", false},
        // written for newer games: value2 takes the other's place; letters' case doesn't matter in names of fields
        {R"({"Type": 6, "value": "game", "value2": "custom", "custom_key": "gems", "CONSTANT_INT": 30})", true},
    };
    for (const auto& [condition, expected] : cases) EXPECT_EQ(holds(condition), expected) << condition;
    // No conditions means no objection, even without a placement.
    EXPECT_TRUE(conditions.CheckConditions({}, nullptr, {}));
    // A type of null fails while being read, whereas a missing type above is read and then doesn't
    // hold.
    EXPECT_THROW(read(R"({"type": null})"), std::exception);
}

TEST_F(ConditionsTest, CooldownsOfOnePlacementAndOfAll) {
    const std::string local = R"({"type": "cooldown", "constant_int": 3600})";
    const std::string global = R"({"type": "cooldown", "constant_int": 3600, "cooldown_type": "global"})";
    EXPECT_TRUE(holds(local));  // never shown
    // Exactly 3600 have passed, which isn't enough: more than the constant is needed, so adding 1
    // below lets the local one hold. The global one looks at the moment's own time stamp, which
    // isn't set yet.
    instance.timeStampLastShown = 10000 - 3600;
    EXPECT_FALSE(holds(local));
    EXPECT_TRUE(holds(global));
    moment.currentTime += 1;
    EXPECT_TRUE(holds(local));
    // Now 10001 - 9000 = 1001 have passed since anything was shown, less than 3600.
    moment.timeStampLastShown = 9000;
    EXPECT_FALSE(holds(global));

    const std::string everyThird = R"({"type": "cooldown_times_triggered", "constant_int": 3})";
    // The first question passes at the initial count and the next two don't. The last two show
    // that 3 is a threshold and not a divisor: a count beyond it still passes.
    for (const bool expected : {true, false, false, true, true}) {
        EXPECT_EQ(holds(everyThird), expected) << instance.timesTriggeredCooldown;
        ++instance.timesTriggeredCooldown;
    }
    moment.realtimeSinceStartup = 60;
    EXPECT_FALSE(holds(R"({"type": "cooldown_boot", "constant_int": 60})"));
    EXPECT_TRUE(holds(R"({"type": "cooldown_boot", "constant_int": 59})"));
}

TEST_F(ConditionsTest, ADeviceStaysInItsShareOfAllDevices) {
    // Raises the constant until the comparison fails, so the number returned is the percentile
    // itself, and 0 if not even 1 is reached. Doubled braces are what fmt needs to print single
    // ones.
    const auto percentile = [this] {
        int number = 0;
        while (holds(fmt::format(
            R"({{"type": "compare_greater_equal", "value": "random_percentile", "constant_int": {}}})", number + 1)))
            ++number;
        return number;
    };
    EXPECT_EQ(percentile(), 0);  // the device isn't known yet
    vendor = "abc";              // whose digest begins with ba 78 16 bf
    // The first four bytes are read with the lowest first: ba 78 16 bf becomes 0xbf1678ba, or
    // 3205920954, whose remainder is 54.
    EXPECT_EQ(percentile(), 0xbf1678baU % 100);
    vendor = "another";
    // The number found for the first known device is kept, so a later change of the vendor doesn't
    // move the player to another share. The 0 from before wasn't kept.
    EXPECT_EQ(percentile(), 0xbf1678baU % 100);
}

}  // namespace
