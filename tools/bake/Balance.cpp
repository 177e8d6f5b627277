/*
 * Turns the figures of the balance file into the curves by which the game gets harder.
 * readBalance() fills a Balance from the XML once, and the const methods then compute wave health,
 * money and damage from it without changing anything. Missions and waves count from 0, so the
 * first of each gets the plain starting figures. Wave health in endless mode builds on that of the
 * campaign, so a change to the campaign's figures moves both.
 */
#include "Balance.h"

#include <cmath>

#include "XmlSource.h"

namespace bake {
namespace {

// A factor of 1 at step 0 that then grows like a square, being the product of two straight lines.
// With growth 0.1 and acceleration 0.02, step 5 gives 1.5 * 1.1 = 1.65. Works for any section with
// these two fields.
double grown(int steps, const auto& by) { return (1 + by.growth * steps) * (1 + by.acceleration * steps); }

}  // namespace

// The mission sets the health of its first wave, and from there it rises in a straight line to
// `last` times as much in the final wave. With `last` = 3 and 5 waves, the factors are 1, 1.5, 2,
// 2.5 and 3. `last` itself is multiplied by 1 + lastWaveGrowth with each mission.
double Balance::waveHealth(int mission, int wave, int waveCount) const {
    // A lone wave counts as the first; the formula would divide by zero.
    const double progress = waveCount > 1 ? static_cast<double>(wave) / (waveCount - 1) : 0;
    const double last = campaign.lastWave * std::pow(1 + campaign.lastWaveGrowth, mission);
    return campaign.firstWave * grown(mission, campaign) * (1 + (last - 1) * progress);
}

double Balance::endlessWaveHealth(int likeMission, int wave) const {
    // Wave 0 of 1 asks for the health of the mission's first wave alone. endless.firstWave is
    // therefore a factor on it, not a health, and the growth has no final wave to stop at.
    return waveHealth(likeMission, 0, 1) * endless.firstWave * grown(wave, endless);
}

double Balance::startingMoney(int mission) const {
    return campaign.startingMoney + campaign.startingMoneyPerMission * mission;
}

// A power curve: toughness 1 earns exactly enemies.money, before rounding. With money 10 and
// moneyGrowth 0.5, toughness 4 earns 20, so an exponent below 1 makes tough enemies worth less for
// their toughness.
int Balance::killMoney(double toughness) const {
    return static_cast<int>(std::lround(enemies.money * std::pow(toughness, enemies.moneyGrowth)));
}

// The same curve as for money, with an exponent of its own. Small values can round to 0.
int Balance::enemyDamagePerSecond(double toughness) const {
    return static_cast<int>(std::lround(enemies.damagePerSecond * std::pow(toughness, enemies.damageGrowth)));
}

// Each figure is asked for by name and has no default here, so a new field in Balance needs its
// line below as well as its entry in the file.
Balance readBalance(const Path& file) {
    const XmlSource source(file, "balance");
    const auto section = [&](const char* name) {
        const std::vector<XmlElement> found = source.root().children(name);
        // Two sections of one name are refused as well as none. Taking the front of an empty list
        // would be undefined, so this relies on fail() not returning.
        if (found.size() != 1) source.root().fail(std::string("expected one element <") + name + ">");
        return found.front();
    };
    const XmlElement enemies = section("enemies"), towers = section("towers"), campaign = section("campaign"),
                     endless = section("endless");
    // Designated initializers must follow the order in which the fields are declared.
    Balance balance{.enemies = {.health = enemies.number("health"),
                                .money = enemies.number("money"),
                                .moneyGrowth = enemies.number("moneyGrowth"),
                                .damagePerSecond = enemies.number("damagePerSecond"),
                                .damageGrowth = enemies.number("damageGrowth")},
                    .towers = {.price = towers.number("price"),
                               .pricePerLevel = towers.number("pricePerLevel"),
                               .upgradeValue = towers.number("upgradeValue"),
                               .damagePerMoney = towers.number("damagePerMoney"),
                               .healthPerMoney = towers.number("healthPerMoney"),
                               .resistance = towers.number("resistance"),
                               .rangePerLevel = towers.number("rangePerLevel"),
                               .ratePerLevel = towers.number("ratePerLevel")},
                    .campaign = {.firstWave = campaign.number("firstWave"),
                                 .growth = campaign.number("growth"),
                                 .acceleration = campaign.number("acceleration"),
                                 .lastWave = campaign.number("lastWave"),
                                 .lastWaveGrowth = campaign.number("lastWaveGrowth"),
                                 .startingMoney = campaign.number("startingMoney"),
                                 .startingMoneyPerMission = campaign.number("startingMoneyPerMission"),
                                 .firstDelay = campaign.number("firstDelay"),
                                 .delay = campaign.number("delay"),
                                 .leadOut = campaign.number("leadOut")},
                    .endless = {.firstWave = endless.number("firstWave"),
                                .growth = endless.number("growth"),
                                .acceleration = endless.number("acceleration"),
                                .startingMoney = endless.number("startingMoney"),
                                .longestWave = endless.number("longestWave"),
                                .longestWaveGrowth = endless.number("longestWaveGrowth")},
                    .heroWeaponDamage = section("heroes").number("weaponDamage"),
                    .characters = {}};
    // Any number of characters will do, even none; they keep the order of the file.
    for (const XmlElement& row : source.root().children("character"))
        balance.characters.push_back({.name = row.text("name"),
                                      .strength = row.number("strength"),
                                      .seconds = row.number("seconds"),
                                      .bursts = row.whole("bursts"),
                                      .towerHalt = row.number("towerHalt"),
                                      .heroHalt = row.number("heroHalt"),
                                      .temper = row.number("temper")});
    // Has to stay behind all the reading above, since it is about what is left over.
    source.expectNothingElse();
    return balance;
}

// Rounds to a number of significant digits, at least 1: with 2 digits, 1234 becomes 1200 and
// 0.01234 becomes 0.012. The sign is kept.
double rounded(double value, int digits) {
    // Zero has no logarithm to take the step from.
    if (value == 0) return 0;
    // The value of the last digit kept: for 1234 and 2 digits, 10^(3 + 1 - 2) = 100.
    const double step = std::pow(10, std::floor(std::log10(std::abs(value))) + 1 - digits);
    // Steps below 1, such as 0.001, have no exact binary form. Dividing 12 by the whole number
    // 1000 gives the double closest to 0.012, where multiplying by the step could leave stray
    // digits at the end.
    return step >= 1 ? std::round(value / step) * step : std::round(value / step) / std::round(1 / step);
}

}  // namespace bake
