/*
 * Turns the towers of towers.xml into the rows of data/gamedata.xml. planTowers registers one
 * step, which reads the balance, lets readTowers check the towers, and has towerTable work out
 * their numbers and write them out. A tower's health and damage follow from the money in it: worth
 * leads to damagePerSecond, and sustainedRate spreads that damage over the shots. The checks in
 * readTowers must come first, because towerTable looks up damage kinds and fills the links without
 * checking again.
 */
#include "Towers.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <functional>

#include "XmlOutput.h"
#include "XmlSource.h"
#include "gamedata/kinds/GE_GameConst.h"

namespace bake {
namespace {

// The kinds that the game knows how to build.
std::vector<std::string> towerTypes() {
    // The range runs from "gatling" up to "rift", which itself is left out. It therefore depends
    // on the order of the names in the enum: a kind moved into this stretch becomes a tower that
    // towers.xml must have.
    constexpr auto names = enumNames(GE_GameConst::towerArchType{});
    return {std::ranges::find(names, "gatling"), std::ranges::find(names, "rift")};
}

struct DamageKind {
    char letter;  // by which the game knows it
    std::string_view name;
};
// Sources use the names, the game's table uses the letters. The order here is also the order of
// the resistance attributes in each row.
constexpr DamageKind damageKinds[] = {{'P', "physical"}, {'E', "energy"}, {'F', "fire"}};

// The straight line through the values of the first and the last level: value = start + perLevel × level.
struct Slope {
    // The value at level 0, which no tower has. With 100 at level 1 and 140 at level 3, perLevel
    // is 40 / 2 = 20 and start is 80.
    double start, perLevel;

    explicit Slope(const std::function<double(int)>& valueOfLevel) {
        const double first = valueOfLevel(1);
        // Only the two ends are looked at, so level 2 lies on the line whatever valueOfLevel would
        // give there.
        perLevel = rounded((valueOfLevel(highestTowerLevel) - first) / (highestTowerLevel - 1));
        // Derived from the step after its rounding, so that start + perLevel meets the first value
        // to within a hundredth. What rounding the step costs shows up at the higher levels.
        start = std::round((first - perLevel) * 100) / 100;
    }
};

// Used for the table as well as in sustainedRate, so that the damage of a shot is worked out with
// the same step that the row states.
double ratePerLevel(const Tower& tower, const Balance& balance) {
    return rounded(tower.rate * balance.towers.ratePerLevel);
}
double magazinePerLevel(const Tower& tower, const Balance& balance) {
    // A magazine grows by whole shots. At 0.1 per level, one of 30 gains 3, while one of 4 gains
    // nothing.
    return std::round(tower.magazine * balance.towers.ratePerLevel);
}

// Shots a second in the long run, reloading included.
double sustainedRate(const Tower& tower, int level, const Balance& balance) {
    const double rate = tower.rate + ratePerLevel(tower, balance) * (level - 1);
    const double magazine = tower.magazine + magazinePerLevel(tower, balance) * (level - 1);
    // A full cycle is emptying the magazine and reloading it. 30 shots at 10 a second with a
    // reload of 2 seconds make 30 / (3 + 2) = 6 shots a second, which the duty then scales.
    return magazine / (magazine / rate + tower.reload) * tower.dutyOf(level);
}

// Its button, and its turret at each level.
std::vector<std::string> neededFiles(const Tower& tower) {
    // Paths are relative to the directory of towers.xml, where readTowers looks for them.
    std::vector<std::string> files = {fmt::format("sprites/ui_inGame_A/{}.svg", tower.icon)};
    for (int level = 1; level <= highestTowerLevel; ++level)
        files.push_back(fmt::format("templates/weapons/towers/{}{}.xml", tower.type, level));
    return files;
}

}  // namespace

double Tower::priceOfLevel(int level, const Balance& balance) const {
    // Grows in a straight line from level 1. A price of 100 with a factor of 1 and pricePerLevel
    // 0.5 gives 100, 150 and 200. This is the price of one level alone, not the sum up to it.
    return balance.towers.price * price * (1 + balance.towers.pricePerLevel * (level - 1));
}

double Tower::worth(int level, const Balance& balance) const {
    // The base counts with its full price plus its upgrade to level 2 at upgradeValue. With factor
    // 1, and upgradeValue and pricePerLevel both 0.5, a base of 80 adds 80 × (1 + 0.5 × 1.5) =
    // 140.
    const Balance::Towers& rule = balance.towers;
    // Whoever upgrades the base first must not be worse off after turning it into something better.
    double money = rule.price * (price + basePrice * (1 + rule.upgradeValue * (1 + rule.pricePerLevel)));
    // Starts at 2 because level 1 is the purchase itself. With the same rule, a tower of 100
    // without a base is worth 100, then 175, then 275.
    for (int upgrade = 2; upgrade <= level; ++upgrade) money += priceOfLevel(upgrade, balance) * rule.upgradeValue;
    return money;
}

double Tower::damagePerSecond(int level, const Balance& balance) const {
    return isSupport ? 0 : worth(level, balance) * balance.towers.damagePerMoney * power;
}

// Throws at the first mistake. The order of the rows matters: a tower must stand below the one it
// is made from.
std::vector<Tower> readTowers(const Path& file) {
    const XmlSource source(file, "towers");
    const std::vector<std::string> known = towerTypes();
    std::vector<Tower> towers;
    for (const XmlElement& row : source.root().children("tower")) {
        // Asking for an attribute also marks it as used, so a new attribute must be read here or
        // expectNothingElse will reject it. basePrice stays 0 until the base is found below.
        Tower tower{.type = row.text("type"),
                    .from = row.text("from", ""),
                    .title = row.text("title"),
                    .icon = row.text("icon"),
                    .description = row.text("description"),
                    .damage = row.text("damage"),
                    .resists = row.text("resists"),
                    .techLevel = row.whole("techLevel"),
                    .price = row.number("price"),
                    .power = row.number("power", 1),
                    .targets = row.number("targets", 1),
                    .duty = row.number("duty", 1),
                    .dutyPerLevel = row.number("dutyPerLevel", 0),
                    .rate = row.number("rate"),
                    .magazine = row.number("magazine"),
                    .reload = row.number("reload"),
                    .range = row.number("range"),
                    .turning = row.number("turning"),
                    .isSupport = row.has("heals"),
                    .heals = row.number("heals", 0)};
        if (std::ranges::find(known, tower.type) == known.end())
            row.fail(fmt::format("there is no tower type \"{}\"; expected {}", tower.type, listed(known)));
        if (std::ranges::find(towers, tower.type, &Tower::type) != towers.end())
            row.fail(fmt::format("\"{}\" stands here a second time", tower.type));
        // Both must name a kind; a tower that resists nothing cannot be expressed.
        for (const std::string& kind : {tower.damage, tower.resists})
            if (std::ranges::find(damageKinds, kind, &DamageKind::name) == std::end(damageKinds))
                row.fail(fmt::format("expected \"physical\", \"energy\" or \"fire\", not \"{}\"", kind));
        if (!tower.from.empty()) {
            // Searching only the rows already read rules out circles, and a tower made from
            // itself, since the current one is not in the list yet.
            const auto base = std::ranges::find(towers, tower.from, &Tower::type);
            if (base == towers.end())
                row.fail(fmt::format("expected a tower from further up in from=\"{}\"", tower.from));
            // The table has just two links for what a tower turns into, so the third one is
            // refused.
            if (std::ranges::count(towers, tower.from, &Tower::from) == 2)
                row.fail(fmt::format("a {} already turns into two others", tower.from));
            tower.basePrice = base->price;
        }
        // No two towers may share a techLevel.
        const auto rival = std::ranges::find(towers, tower.techLevel, &Tower::techLevel);
        if (rival != towers.end())
            row.fail(fmt::format("mission {} brings the {} already, and shows only one", tower.techLevel, rival->type));
        for (const std::string& needed : neededFiles(tower))
            if (!std::filesystem::exists(file.parent_path() / needed)) row.fail("there is no " + needed);
        towers.push_back(std::move(tower));
    }
    // The types are known and distinct by now, so the right number means that none is missing.
    if (towers.size() != known.size()) source.root().fail(fmt::format("expected {} towers", known.size()));
    // Has to wait until all rows are read; before that, attributes still to come would count as
    // mistakes.
    source.expectNothingElse();
    return towers;
}

std::string towerTable(const std::vector<Tower>& towers, const Balance& balance) {
    XmlOutput table("gamedata");
    table.root().add("heroes").set("weaponDamage", balance.heroWeaponDamage);
    for (const Tower& tower : towers) {
        const double firstPrice = tower.priceOfLevel(1, balance);
        // Prices already form a straight line, so no Slope is needed. A first price of 100 with a
        // step of 50 is written as cost 50 and costInc 50.
        const double pricePerLevel = firstPrice * balance.towers.pricePerLevel;
        const Slope health(
            [&](int level) { return rounded(tower.worth(level, balance) * balance.towers.healthPerMoney); });
        // Damage of one shot to one target: 60 a second over 2 targets and 6 shots a second is 5.
        // A support tower heals by 1, 1.5 and 2 times its value at levels 1 to 3 instead.
        const Slope damage([&](int level) {
            if (tower.isSupport) return tower.heals * (1 + 0.5 * (level - 1));
            return rounded(tower.damagePerSecond(level, balance) / tower.targets /
                           sustainedRate(tower, level, balance));
        });
        // A leads back to the tower it was made from, B and C are what the player can choose.
        std::vector<std::string> links = {tower.from};
        for (const Tower& other : towers)
            if (other.from == tower.type) links.push_back(other.type);
        // Fills up with empty links, as for a tower that turns into nothing. None is cut off,
        // since readTowers admits two at most.
        links.resize(3);

        XmlOutput::Row row = table.root().add("tower");
        row.set("type", tower.type)
            .set("icon", tower.icon)
            .set("techLevel", tower.techLevel)
            .set("conversionCost", tower.from.empty() ? 0.0 : firstPrice)
            .set("maxLevel", highestTowerLevel)
            .set("cost", firstPrice - pricePerLevel)
            .set("costInc", pricePerLevel)
            .set("buildName", tower.title)
            .set("description", tower.description)
            .set("health", health.start)
            .set("healthInc", health.perLevel)
            .set("aimSpeed", tower.turning)
            .set("aimSpeedInc", rounded(tower.turning * 0.1));
        // Each kind gets its attributes, with 0 where the tower doesn't resist it, so all rows
        // have the same shape.
        for (const auto& [letter, name] : damageKinds) {
            const double resistance = tower.resists == name ? balance.towers.resistance : 0.0;
            row.set(fmt::format("res{}", letter), resistance).set(fmt::format("res{}Inc", letter), resistance);
        }
        row.set("resC", 0)  // special damage, which no tower resists
            .set("resCInc", 0)
            .set("dmgType", std::ranges::find(damageKinds, tower.damage, &DamageKind::name)->letter)
            .set("dmg", damage.start)
            .set("dmgInc", damage.perLevel)
            .set("RPS", tower.rate)
            .set("RPSInc", ratePerLevel(tower, balance))
            .set("magSize", tower.magazine)
            .set("magSizeInc", magazinePerLevel(tower, balance))
            .set("reloadTime", tower.reload)
            .set("reloadTimeInc", 0)
            .set("range", tower.range)
            .set("rangeInc", std::round(tower.range * balance.towers.rangePerLevel))
            .set("transformLinkA", links[0])
            .set("transformLinkB", links[1])
            .set("transformLinkC", links[2]);
    }
    return table.text();
}

void planTowers(Plan& plan) {
    const Path source = plan.sourceDir / "towers.xml";
    // Sources without towers are fine: no step is added and no table is written.
    if (!std::filesystem::exists(source)) return;
    const Path balanceFile = plan.sourceDir / "balance.xml";
    const Path output = plan.outputDir / "data/gamedata.xml";
    // Captures copies of the paths, so the step doesn't depend on this function's variables.
    // Balance is an input too, because nearly every number in the table follows from it.
    plan.add({.name = "towers", .inputs = {source, balanceFile}, .outputs = {output}, .run = [=] {
                  const Balance balance = readBalance(balanceFile);
                  writeFile(output, towerTable(readTowers(source), balance));
              }});
}

}  // namespace bake
