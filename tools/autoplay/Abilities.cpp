/*
 * Chooses the moment and the spot for each ready ability of a hero. useAbilities finds the
 * ability's name in the habits table, and the row's function answers with a place or with none; a
 * place goes on to useAbility, which carries it out at once. The dead and the cloaked count for
 * nothing in these choices.
 */
#include "Abilities.h"

#include <algorithm>
#include <optional>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/map/GE_GameMap.h"

namespace {

using Place = std::optional<Vec3>;  // none: he keeps it for later

GE_SubSys_UnitManager& units() { return *GE_SubSys_UnitManager::instance(); }
Vec3 placeOf(const GE_BaseUnit& unit) { return unit.object().position(); }

constexpr float crowdRadius = 250.0f;
constexpr float worthIt = 8000.0f;  // health of four death cods

float enemyHealthAround(Vec3 place, float radius) {
    float health = 0.0f;
    for (const Ref<GE_BaseUnit>& enemy : units().getEnemies())
        if (enemy && !enemy->isDead() && !enemy->isCloaked() && glm::distance(enemy->groundPosition, place) < radius)
            health += enemy->getHealth();
    return health;
}

// The unit of which most is to be had.
template <class Value>
const GE_BaseUnit* best(const UnitList& all, float least, const Value& valueOf) {
    // The threshold rises to each new best value, so one pass both filters and finds the maximum.
    // A value equal to it passes: of two equals the later wins, and null means that nobody reached
    // the threshold.
    const GE_BaseUnit* found = nullptr;
    for (const Ref<GE_BaseUnit>& unit : all) {
        if (!unit || unit->isDead() || unit->isCloaked()) continue;
        const float value = valueOf(*unit);
        if (value < least) continue;
        found = unit.get();
        least = value;
    }
    return found;
}
Place placeOfAny(const GE_BaseUnit* unit) { return unit ? Place(placeOf(*unit)) : std::nullopt; }

// whom it harms

Place crowdAroundHim(const GE_BaseHero& hero) {
    return enemyHealthAround(placeOf(hero), 350.0f) > worthIt ? Place(placeOf(hero)) : std::nullopt;
}
Place thickestCrowd(const GE_BaseHero&) {
    // Each enemy is tried as the middle, and his own health counts. A lone enemy with 8000 is
    // therefore crowd enough.
    const GE_BaseUnit* middle = best(units().getEnemies(), worthIt, [](const GE_BaseUnit& enemy) {
        return enemyHealthAround(enemy.groundPosition, crowdRadius);
    });
    return middle ? Place(middle->groundPosition) : std::nullopt;
}
Place strongestEnemy(const GE_BaseHero&) {
    return placeOfAny(best(units().getEnemies(), worthIt, [](const GE_BaseUnit& enemy) { return enemy.getHealth(); }));
}

// whom it helps

Place himselfInAFight(const GE_BaseHero& hero) {
    const bool isFight = hero.getAggressionTarget() && enemyHealthAround(placeOf(hero), 700.0f) > worthIt;
    return isFight ? Place(placeOf(hero)) : std::nullopt;
}

Place hurtFriendNear(const GE_BaseHero& hero) {
    const auto damage = [&](const GE_BaseUnit& unit) {
        // Whoever is too far away gets 0 and can't reach the 0.35 asked for below. Here best only
        // answers yes or no; the place is the hero's own.
        return glm::distance(placeOf(unit), placeOf(hero)) < 400.0f ? unit.getDamageP() : 0.0f;
    };
    const bool isNeeded = best(units().getHeroes(), 0.35f, damage) || best(units().getTowers(), 0.35f, damage);
    return isNeeded ? Place(placeOf(hero)) : std::nullopt;
}

Place strongestTowerAtWork(const GE_BaseHero&) {
    return placeOfAny(best(units().getTowers(), 1.0f, [](const GE_BaseUnit& tower) {
        // An idle tower scores 0, below the 1.0 asked for, and its weapon isn't looked at.
        return tower.getAggressionTarget() && tower.weapon()->takesDamageBonus() ? tower.unitDPS() : 0.0f;
    }));
}

struct Habit {
    std::string_view ability;
    Place (*target)(const GE_BaseHero&);
};
// The names must equal skillName exactly. An ability without a row is never used by useAbilities.
constexpr auto habits = std::to_array<Habit>({{"ultratower", strongestTowerAtWork},
                                              {"shieldWave", hurtFriendNear},
                                              {"shockWave", crowdAroundHim},
                                              {"berserk", himselfInAFight},
                                              {"markEnemy", strongestEnemy},
                                              {"satCannon", thickestCrowd}});

}  // namespace

void useAbility(GE_BaseActiveAbility& ability, Vec3 location) {
    // Preparing comes before the effect and clearing after it, so that no ability stays prepared
    // for the next caller.
    if (ability.requiresTarget) units().prepAbility(ability, false);
    ability.executeActiveEffect(location, GE_GameMap::instance()->mapCamera().toScreen(location));
    units().clearPreppedAbility();
}

void useAbilities(const GE_BaseHero& hero) {
    for (const Ref<GE_BaseActiveAbility>& ability : hero.getActiveAbilities()) {
        if (!ability || !ability->isReady()) continue;
        const auto habit = std::ranges::find(habits, ability->skillName, &Habit::ability);
        // Judged just before use, so a later ability already sees what an earlier one has done.
        const Place target = habit == habits.end() ? std::nullopt : habit->target(hero);
        if (target) useAbility(*ability, *target);
    }
}
