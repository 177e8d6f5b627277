/*
 * Checks how the service starts: which days it counts, which of two instances stays, and what
 * becomes of events sent before it is ready. The day count runs over several engines that share
 * one data folder, while the other tests work on a ServiceStage. The version check is tested here
 * too, because it needs the stage's own version to compare with.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "service/ServiceStage.h"

namespace {

// The month stays 0, so the day counts on from the first of January and mktime carries it into the
// right month: day 300 of 2025 becomes 27 October. Noon keeps an hour of summer time from moving
// the date.
std::time_t dayOfTheYear(int year, int day) {
    std::tm date{.tm_hour = 12, .tm_mday = day, .tm_year = year - 1900};
    return std::mktime(&date);
}

TEST(ServiceStart, CountsTheDaysWithAStart) {
    struct Case {
        int year, day, expected;
    };
    // A second start on day 10 adds nothing, day 12 adds one although day 11 was missed, and the
    // new year goes on from 3 to 4 instead of beginning again. Going back to day 300 leaves the 4
    // as it is.
    const std::vector<Case> starts = {{2025, 10, 1},  {2025, 10, 1}, {2025, 12, 2},
                                      {2025, 365, 3}, {2026, 1, 4},  {2025, 300, 4}};  // the last clock was turned back
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "service_days";
    // A folder left by an earlier run would let the count begin above 1.
    std::filesystem::remove_all(folder);
    for (const auto& [year, day, expected] : starts) {
        // A new engine for each start, over the same folder: the count can get from one to the
        // next only through what was stored.
        Engine engine({.contentFolder = CONTENT_DIR, .dataFolder = folder, .fixedStep = true});
        Time::setCalendar([=] { return dayOfTheYear(year, day); });
        SceneObject::create("service").add<corvellPlusSystem>();
        for (int frame = 0; frame < 10; ++frame) engine.runFrame();
        EXPECT_EQ(corvellPlusSystem::GetRollingPlayedDay(), expected) << year << ", day " << day;
    }
}

TEST(ServiceStart, TheFirstOfTwoStays) {
    ServiceStage stage;
    SceneObject& second = SceneObject::create("second");
    second.add<corvellPlusSystem>();
    EXPECT_FALSE(second.isAlive());
    EXPECT_EQ(corvellPlusSystem::Instance(), &stage.service);
}

TEST(ServiceStart, EventsThatCameTooEarlyAreSentFirst) {
    ServiceStage stage;
    EmitEvent(ServiceEvents::faq_popup{.src = "early"});
    stage.start();
    EmitEvent(ServiceEvents::faq_popup{.src = "late"});
    const std::vector<Json> sent = stage.events().named("faq_popup");
    // Two, so the early event was neither lost nor sent twice. The ASSERT also guards the indexing
    // below.
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_EQ(sent[0]["src"].text(), "early");
}

TEST(Version, ComparesNumberByNumber) {
    struct Case {
        std::string_view required;
        bool isTooOld;
    };
    ServiceStage stage;  // whose version is 1.9.5
    // 1.10 is newer than 1.9.5 because 10 is more than 9, which comparing them as text would get
    // wrong. An ending such as "-beta" doesn't hide the 6 before it. An empty requirement, "1.x"
    // and a number too big for 32 bits lock nobody out.
    for (const auto& [required, isTooOld] : std::vector<Case>{{"", false},
                                                              {"1.9.5", false},
                                                              {"1.10", true},
                                                              {"1.9.6-beta", true},
                                                              {"1.9", false},
                                                              {"1.x", false},
                                                              {"2", true},
                                                              {"0.99.99", false},
                                                              {"99999999999", false}}) {
        LogCapture log;
        EXPECT_EQ(RemoteConfiguration::DoVersionCheck(required), isTooOld) << required;
    }
}

}  // namespace
