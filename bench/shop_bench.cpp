// A hero's shop opens: the longest frame of it beside a usual one of the screen, for each class and each kind of gear.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <ctime>
#include <vector>

#include "engine/log/Log.h"
#include "engine/render/Renderer.h"
#include "frontend/PlayedGame.h"
#include "frontend/base/TeamErrand.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/kinds/EnumNames.h"

namespace {

// Measures how long the screen of a hero is held up when a list of gear opens. Each run starts a
// game for one class, goes from the main menu to the hero's page, and times sixty frames in which
// nothing is touched. Then it taps the button, closes the list and taps again, keeping the longest
// frame after each opening. So three counters stand side by side: a usual frame, the first opening
// and a repeated one.
constexpr int classes = static_cast<int>(ENUM_HeroClass::MAX);

struct Shopper : PlayedGame {
    explicit Shopper(ENUM_HeroClass heroClass) {
        waitFor("mainMenu");
        GE_GameData::chooseSlot(0);
        const HeroRecord hero = GE_GameData::createNewHero(heroClass, "Hank");
        GE_GameData::addHeroToTeam(hero);
        GE_GameData::createDefaultWeaponForHero(*hero);
        GE_GameData::createDefaultArmourForHero(*hero);
        TeamErrand::notificationClass = heroClass;
        // Comes last, when the hero is in the team and has a weapon and armour to show.
        UI_MenuSystem::instance()->openUIScreen("manageTeam", "heroView");
        waitFor("manageTeam");
    }

    std::vector<double> milliseconds(int frames) {  // of processor time, in order
        std::vector<double> times;
        for (int frame = 0; frame < frames; ++frame) {
            const std::clock_t before = std::clock();
            run(1);
            Renderer::drawFrame();
            times.push_back(1e3 * static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC);
        }
        // Sorted so that callers can pick by rank: of sixty frames, [30] is the middle one and
        // back() the longest.
        std::ranges::sort(times);
        return times;
    }
};

double longestFrameAfterTapping(Shopper& shopper, std::string_view what) {
    shopper.run(24);  // what is new can't be touched yet
    const SceneObject* target = shopper.find(what);
    // A negative time shows in the results that the button wasn't found.
    if (!target) return -1.0;
    const Vec2 place = PlayedGame::placeOf(*target);
    Input::reportTouch(0, place, TouchPhase::Began);
    // The finger stays down for a few frames before it lifts; they aren't timed.
    shopper.run(4);
    Input::reportTouch(0, place, TouchPhase::Ended);
    return shopper.milliseconds(60).back();
}

void open(benchmark::State& state, std::string_view button) {
    const LogCapture quiet;
    const auto heroClass = static_cast<ENUM_HeroClass>(state.range(0));
    state.SetLabel(std::string(nameOf(heroClass)));
    for (auto _ : state) {
        // A new game each time, or the list would have been opened before and "first" would mean
        // nothing.
        Shopper shopper(heroClass);
        state.counters["usual"] = shopper.milliseconds(60)[30];
        state.counters["first"] = longestFrameAfterTapping(shopper, button);
        // Only closes the list; its time isn't kept.
        longestFrameAfterTapping(shopper, "gameSprite_gBtnListClose");
        state.counters["again"] = longestFrameAfterTapping(shopper, button);
    }
}
// DenseRange includes both ends, hence classes - 1.
BENCHMARK_CAPTURE(open, weapons, "EQUIPPED WEAPON")
    ->DenseRange(0, classes - 1)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(open, armours, "EQUIPPED ARMOUR")
    ->DenseRange(0, classes - 1)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
