// forecast SOURCES [MISSION SKILL]: how missions should go, by the balance model. See docs/balance.md.
#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>
#include <iostream>

#include "bake/Forecast.h"

namespace {

// One row for each mission. Missions and their names are matched by index, so both lists must have
// the same order.
void showCampaign(const bake::Forecaster& forecaster) {
    std::cout << fmt::format("   {:<20} {:>5} {:>7} {:>8} {:>6} {:>6}  skill for 3 stars\n", "mission", "waves",
                             "enemies", "health", "start", "income");
    for (int index = 0; index < std::ssize(forecaster.missions); ++index) {
        const bake::Mission& mission = forecaster.missions[static_cast<size_t>(index)];
        // The totals are those of a player with skill 1, whereas the last column searches for the
        // skill that three stars take.
        const bake::WaveForecast total = forecaster.campaign(index, 1).total();
        const double skill = forecaster.skillForThreeStars(index);
        // The bar has 40 signs for a skill of 1, cut to whole signs: 0.5 draws 20.
        std::cout << fmt::format("{:>2} {:<20} {:>5} {:>7} {:>8.0f} {:>6} {:>6}  {:.2f} {}\n", index,
                                 forecaster.tables.campaign[static_cast<size_t>(index)], mission.waves.size(),
                                 total.enemyCount, total.enemyHealth, mission.startingCash, total.income, skill,
                                 std::string(static_cast<size_t>(skill * 40), '#'));
    }
}

void showEndless(const bake::Forecaster& forecaster) {
    constexpr int mostWaves = 40;
    std::cout << fmt::format("\n   {:<20} waves with skill 0.4, 0.5, 0.6 and 0.7\n", "endless mission");
    for (int index = 0; index < std::ssize(forecaster.endlessMissions); ++index) {
        std::cout << fmt::format("{:>2} {:<20}", index, forecaster.tables.endless[static_cast<size_t>(index)]);
        // The same four values, in the same order, as in the heading above.
        for (const double skill : {0.4, 0.5, 0.6, 0.7})
            std::cout << fmt::format(" {:>5}", forecaster.endless(index, skill, mostWaves).waves.size());
        std::cout << '\n';
    }
}

void showMission(const bake::Forecaster& forecaster, const std::string& name, double skill) {
    const auto& campaign = forecaster.tables.campaign;
    const auto found = std::ranges::find(campaign, name);
    // Ends up in main, which prints it and returns 1.
    if (found == campaign.end()) throw std::runtime_error("there is no campaign mission \"" + name + "\"");
    std::cout << fmt::format("{:>4} {:>7} {:>8} {:>6} {:>17} {:>6}\n", "wave", "enemies", "health", "income",
                             "towers' damage/s", "HQ");
    int number = 0;
    // The loop keeps the forecast alive because it refers directly to a member of it. Waves are
    // numbered from 1, and the headquarters' value is a fraction shown as a percentage, so 0.75
    // reads 75%.
    for (const bake::WaveForecast& wave : forecaster.campaign(static_cast<int>(found - campaign.begin()), skill).waves)
        std::cout << fmt::format("{:>4} {:>7} {:>8.0f} {:>6} {:>17.0f} {:>5.0f}%\n", ++number, wave.enemyCount,
                                 wave.enemyHealth, wave.income, wave.damagePerSecond, wave.headquarters * 100);
}

}  // namespace

int main(int argumentCount, char** arguments) {
    // atof gives 0 for text that isn't a number, so a mistyped skill leads to the usage message
    // below.
    const double skill = argumentCount == 4 ? std::atof(arguments[3]) : 1;
    // The count includes the program's own name: 2 means sources alone, 4 adds mission and skill.
    // A mission without a skill is refused.
    if ((argumentCount != 2 && argumentCount != 4) || skill <= 0) {
        std::cerr << "usage: forecast SOURCES [MISSION SKILL], such as forecast content rockpool 0.4\n";
        return 2;
    }
    try {
        // Built inside the try block, so errors in the sources are also printed and end with 1; 2
        // is kept for wrong usage.
        const bake::Forecaster forecaster(arguments[1]);
        if (argumentCount == 4) {
            showMission(forecaster, arguments[2], skill);
        } else {
            showCampaign(forecaster);
            showEndless(forecaster);
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
