// measure: the damage of all towers and heroes' weapons in a real battle, beside what the balance and the shop say.
#include <fmt/format.h>

#include "bake/Towers.h"
#include "combat/ShootingRange.h"
#include "gamedata/kinds/GearLists.h"

namespace {

// Builds each tower that is no support at each of its levels and lets it fight. In the table,
// "wanted" is worked out from the balance, "shown" is what the built gun says of itself, and the
// columns for one and six enemies are measured.
void measureTowers(ShootingRange& range) {
    const std::filesystem::path sources = SOURCE_DIR "/content";
    const bake::Balance balance = bake::readBalance(sources / "balance.xml");
    fmt::print("{:<16} {:>5} {:>6} {:>7} {:>7} {:>9} {:>10} {:>9}\n", "tower", "level", "money", "wanted", "shown",
               "one enemy", "six of them", "per coin");
    for (const bake::Tower& kind : bake::readTowers(sources / "towers.xml")) {
        if (kind.isSupport) continue;
        for (int level = 1; level <= bake::highestTowerLevel; ++level) {
            const GE_BaseWeapon& gun = *range.build(kind.type, level).weapon();
            // The enemies stand at 60 percent of the range: a gun that reaches 500 meets them at
            // 300.
            const float shown = gun.dps(), distance = gun.range * 0.6f;
            // This one kind is measured against enemies in the air, the others against enemies on
            // the ground.
            const bool inTheAir = kind.type == "AABattery";
            const float one = range.damageToCrowd(distance, 1, inTheAir),
                        six = range.damageToCrowd(distance, 6, inTheAir);
            const double money = kind.worth(level, balance);
            fmt::print("{:<16} {:>5} {:>6.0f} {:>7.0f} {:>7.0f} {:>9.0f} {:>11.0f} {:>9.2f}\n", kind.type, level, money,
                       kind.damagePerSecond(level, balance), shown, one, six, six / money);
            // The gun belongs to the tower on the site, so all that is read from it has to be read
            // before the sale.
            range.site->sell();
        }
    }
}

// Does the same for each weapon on the list of each hero class, with a new hero for every weapon.
void measureWeapons(ShootingRange& range) {
    fmt::print("\n{:<30} {:>6} {:>6} {:>7} {:>9} {:>11}\n", "hero's weapon", "coins", "gems", "in shop", "one enemy",
               "six of them");
    for (const HeroClass& kind : heroClasses())
        for (const std::string& name : GearLists::GetWeaponList(kind.id)) {
            GE_BaseHero& hero = range.hero(kind.id, {.weapon = name});
            const GE_BaseWeapon& weapon = *hero.weapon();
            const float promised = weapon.dps(), distance = weapon.range * 0.6f;
            const float one = range.damageToCrowd(distance, 1), six = range.damageToCrowd(distance, 6);
            fmt::print("{:<30} {:>6} {:>6} {:>7.0f} {:>9.0f} {:>11.0f}\n", name, weapon.calculateCoinCost(),
                       weapon.calculateGemCost(), promised, one, six);
            // The weapon is the hero's, so the row with its prices is printed first.
            hero.destruct();
        }
}

}  // namespace

int main() {
    ShootingRange range;
    measureTowers(range);
    measureWeapons(range);
}
