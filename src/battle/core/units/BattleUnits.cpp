/*
 * Finds the unit nearest to a point and shares out a blast's damage among the units around it,
 * reading lists that are filled elsewhere. Allies and enemies go through one search helper; towers
 * have their own search, because they are measured from a shifted point. Blasts walk a snapshot of
 * the lists and leave distance, falloff and the split into damage types to dealSplash, whose last
 * argument picks the falloff.
 */
#include "battle/core/units/BattleUnits.h"

#include "battle/core/units/GE_RevuRizaHQ.h"

namespace {

float squared(Vec3 way) { return glm::dot(way, way); }

// Of equally near ones the first.
GE_BaseUnit* nearestOf(std::initializer_list<const UnitList*> lists, Vec3 point, float radius,
                       const GE_BaseUnit* except) {
    GE_BaseUnit* nearest = nullptr;
    float nearestSquared = radius * radius;
    for (const UnitList* list : lists)
        for (const Ref<GE_BaseUnit>& unit : *list) {
            if (!unit || unit == except || !unit->hasLanded()) continue;
            const float distance = squared(unit->object().position() - point);
            // The squared radius is the first limit, so a unit exactly on the edge is refused.
            // Height counts here, as the whole position is compared.
            if (distance >= nearestSquared) continue;
            nearest = unit.get();
            nearestSquared = distance;
        }
    return nearest;
}

void dealSplash(GE_BaseUnit& unit, Vec3 point, const SplashDamage& damage, bool halfAtEdge) {
    using dmgType = GE_GameConst::dmgType;
    if (!unit.hasLanded() || !(unit.airBourne ? damage.affectAirUnits : damage.affectGroundUnits)) return;
    const Vec3 way(unit.x() - point.x, 0.0f, unit.z() - point.z);
    const float share = squared(way) / (damage.radius * damage.radius);
    // Written as a negation so that NaN leaves too: a zero radius with the unit right at the point
    // gives 0 / 0.
    if (!(share < 1.0f)) return;  // a blast without a radius has no share at all
    const float nearness = 1.0f - share;
    // At half the radius, share is 0.25: the first falloff gives 0.75 + 0.125 = 0.875, the second
    // 0.75 * 0.75 = 0.5625.
    const float factor = halfAtEdge ? nearness + share * 0.5f : nearness * nearness;
    const Ref<GE_BaseUnit> victim = unit;  // the first hit may be its last
    const auto hit = [&](float amount, dmgType type) {
        if (amount > 0.0f && victim) victim->dealDamage(amount * factor, type, damage.source);
    };
    hit(damage.physical, dmgType::physical);
    hit(damage.energy, dmgType::energy);
    hit(damage.fire, dmgType::fire);
}

}  // namespace

// nearest ones

GE_BaseTower* BattleUnits::getClosestTowerToLocationWithMaxRadius(Vec3 point, float radius,
                                                                  const GE_BaseUnit* except) const {
    GE_BaseTower* nearest = nullptr;
    float nearestSquared = radius * radius;
    for (const Ref<GE_BaseUnit>& unit : _towers) {
        if (!unit || unit == except || !unit->hasLanded()) continue;
        const Vec3 foot(unit->x(), 0.0f, unit->z() + 50.0f);  // fingers point at a tower's body, above its place
        // The foot lies at height zero, so any height in the point adds to the distance.
        if (squared(foot - point) >= nearestSquared) continue;
        nearest = unit->asTower();
        nearestSquared = squared(foot - point);
    }
    return nearest;
}

GE_BaseUnit* BattleUnits::getClosestAllyToLocationWithMaxRadius(Vec3 point, float radius,
                                                                const GE_BaseUnit* except) const {
    return nearestOf({&_heroes, &_towers, &_supportVehicles}, point, radius, except);
}

GE_BaseUnit* BattleUnits::getClosestEnemyToLocationWithMaxRadius(Vec3 point, float radius) const {
    return nearestOf({&_enemies, &_villains}, point, radius, nullptr);
}

// blasts

void BattleUnits::dealEnemySplashDamageAtLocation(Vec3 point, const SplashDamage& damage) {
    for (const Ref<GE_BaseUnit>& enemy : UnitSnapshot(_enemies))
        if (enemy) dealSplash(*enemy, point, damage, true);
}

void BattleUnits::dealRevuRizaSplashDamageAtLocation(Vec3 point, const SplashDamage& damage) {
    for (const Ref<GE_BaseUnit>& ally : UnitSnapshot(_heroes, _towers, _supportVehicles))
        if (ally) dealSplash(*ally, point, damage, false);
    // The HQ is held apart from the lists, so the snapshot doesn't bring it.
    if (_hq) dealSplash(*_hq, point, damage, false);
}
