// Whom a hero attacks, and what clones and villains decide by themselves.
#include <algorithm>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/math/Random.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"

namespace {

constexpr float decisionInterval = 1.25f;  // seconds
constexpr float success = 0.75f;           // share of a way that counts as walked

BattleUnits& units() { return *BattleUnits::instance(); }

Vec3 turned(Vec3 direction, float radians) {
    return MathLib::radiansToXZVector3(MathLib::getXZVec3DiffRadians({}, direction) + radians, glm::length(direction));
}

}  // namespace

// targets

void GE_BaseHero::updateTotalTargets() {
    // A villain hunts heroes and towers, anybody else enemies and villains. The first list is
    // copied into the hero's own array, so appending the second leaves the lists of BattleUnits as
    // they are.
    const UnitList& first = isVillain ? units().getHeroes() : units().getEnemies();
    const UnitList& second = isVillain ? units().getTowers() : units().getVillains();
    _totalTargetUnitsArray = first;
    _totalTargetUnitsArray.insert(_totalTargetUnitsArray.end(), second.begin(), second.end());
}

// Whoever hurt him last comes first.
void GE_BaseHero::sortNearbyTargetsList() {
    // The base class sorts first; then the attacker alone moves to the front and the others keep
    // their order: with C as attacker, A B C D becomes C A B D. An attacker who isn't in the list
    // changes nothing.
    GE_BaseUnit::sortNearbyTargetsList();
    const auto attacker = std::ranges::find(_nearbyTargetUnitsArray, lastAttacker);
    if (lastAttacker && attacker != _nearbyTargetUnitsArray.end())
        std::rotate(_nearbyTargetUnitsArray.begin(), attacker, attacker + 1);
}

void GE_BaseHero::lookForBetterTarget() {
    if (!_aggressionTarget || !_wpn || _wpn->isInFiringSequence) return;
    sinceTargetCheck += RVTime::deltaTime;
    if (sinceTargetCheck <= targetCheckInterval) return;
    sinceTargetCheck = 0.0f;
    findAggressionTarget();
}

void GE_BaseHero::forgetOldThreats() {
    if (lastAttacker) {
        sinceAttacked += RVTime::deltaTime;
        if (sinceAttacked > 10.0f) lastAttacker = nullptr;
    }
    // One threat goes at a time, from the front of the list, each after more than 3 seconds, so
    // three of them are forgotten in about 9 if none is added.
    if (recentThreats.empty()) return;
    sinceThreatForgotten += RVTime::deltaTime;
    if (sinceThreatForgotten <= 3.0f) return;
    sinceThreatForgotten = 0.0f;
    recentThreats.erase(recentThreats.begin());
}

// decisions of clones and villains

void GE_BaseHero::runAIDecisionsNextFrame() {
    // The tests ask for more than the interval, so the counters are put right at the edge and the
    // next step's deltaTime takes them over it.
    sinceDecision = decisionInterval;
    sinceIdlePath = idlePathInterval;
}

void GE_BaseHero::stepDecisions() {
    if (!doHeroAI && !doVillainAI) return;
    sinceDecision += RVTime::deltaTime;
    sinceIdlePath += RVTime::deltaTime;
    // The counter isn't reset while he is charging, so a decision that fell due during a charge
    // comes in the first step after it.
    if (sinceDecision <= decisionInterval || isDying() || isCharging()) return;
    sinceDecision = 0.0f;
    if (doVillainAI) runVillainAI();
    if (doHeroAI) runHeroAI();
}

// Below half of his health he flees. Where he can't, he fights the nearest threat.
bool GE_BaseHero::runAICircitA() {
    // True means that the flight took up this decision: the callers then skip everything else,
    // even when there was nobody to flee from.
    if (getHealthP() >= 0.5f) return false;
    if (runAILogic_retreat() < success) {
        // An order to his own place replaces the route he was on. nearestThreat is fresh here,
        // since the retreat returns less than success only after looking through the threats.
        setTargetPosition(object().position());
        if (nearestThreat) _aggressionTarget = nearestThreat;
    }
    return true;
}

float GE_BaseHero::runAILogic_retreat() {
    std::erase_if(recentThreats, [](const Ref<GE_BaseUnit>& threat) { return !threat || !threat->hasWeapon(); });
    if (recentThreats.empty()) return 1.0f;
    nearestThreat = nullptr;
    float nearestSquared = 1e30f;
    Vec3 flight;
    for (const Ref<GE_BaseUnit>& threat : recentThreats) {
        const Vec3 away = object().position() - threat->object().position();
        const float distanceSquared = glm::dot(away, away);
        if (distanceSquared < nearestSquared) {
            nearestThreat = threat;
            nearestSquared = distanceSquared;
        }
        // The squares put the limit at about 1.12 times the weapon's range: with range 100, 12500
        // against 10000, or 112 units. Threats further off don't push him, but can still become
        // nearestThreat.
        if (distanceSquared < threat->weapon()->sqrRange * 1.25f) flight += normalizedOrZero(away);
    }
    flight = normalizedOrZero(flight);
    // Straight away for 200 units first, then 45 degrees to one side and the other for 100. The
    // first way that is open enough has already been ordered when its result comes back, so the
    // search ends there.
    for (const float aside : {0.0f, MathLib::R45, -MathLib::R45}) {
        const float result = runAILogic_moveByDirection(turned(flight, aside), aside == 0.0f ? 200.0f : 100.0f);
        if (result >= success) return result;
    }
    return 0.0f;
}

// He goes only where he gets far enough: each order costs a search for a path.
float GE_BaseHero::runAILogic_moveByDirection(Vec3 direction, float distance) {
    const Vec3 place = object().position(), goal = place + direction * distance;
    const auto blocker = rayCastAgainstMovementBlocksFromPointToPoint(place, goal);
    // Both lengths are squared. Of 200 units, a blocker at 180 gives 32400 / 40000 = 0.81 and he
    // walks 162 units, a tenth short of it; one at 160 gives 0.64 and no order.
    const float share = blocker ? blocker->distance * blocker->distance / (distance * distance) : 1.0f;
    if (share >= success) setTargetPosition(blocker ? place + direction * (blocker->distance * 0.9f) : goal);
    return share;
}

void GE_BaseHero::runHeroAI() {
    if (runAICircitA()) return;
    defendHQ();
    if (sinceIdlePath <= idlePathInterval) return;
    sinceIdlePath = 0.0f;
    if (_aggressionTarget) return;
    const Vec3 goal = chooseIdlePlace();
    if (units().validateTargetMovePosition(goal, nullptr))
        setTargetPosition(goal);
    else
        sinceIdlePath = idlePathInterval - 0.1f;  // he thinks again at once
}

void GE_BaseHero::defendHQ() {
    const GE_BaseEnemy* current = _aggressionTarget ? _aggressionTarget->asEnemy() : nullptr;
    if (!current || current->isThreateningHQ() || !_wpn) return;
    for (const Ref<GE_BaseUnit>& unit : _nearbyTargetUnitsArray) {
        const GE_BaseEnemy* enemy = unit ? unit->asEnemy() : nullptr;
        if (!enemy || !enemy->isThreateningHQ()) continue;
        const Vec3 way = unit->groundPosition - groundPosition;
        if (glm::dot(way, way) < _wpn->sqrRange && validateAggressionTarget(*unit)) _aggressionTarget = unit;
    }
}

// Beside the way of the enemy that has come furthest; near the HQ when nobody is there.
Vec3 GE_BaseHero::chooseIdlePlace() {
    const GE_RevuRizaHQ* hq = units().getHQ();
    const Vec3 home = hq ? hq->object().position() : Vec3();
    const UnitSnapshot enemies(units().getEnemies());
    if (enemies.empty())
        return home + MathLib::radiansToXZVector3(MathLib::R360 * Random::uniform(), hq ? 200.0f : 0.0f);

    idlePathInterval = 2.5f;
    const Vec3 anybody =
        enemies[static_cast<size_t>(Random::below(static_cast<int>(enemies.size())))]->object().position();
    // Negative metrics count as 0 and the first of equals wins, so when none is positive the first
    // enemy in the list leads.
    const auto leader = std::ranges::max_element(
        enemies, {}, [](const Ref<GE_BaseUnit>& enemy) { return std::max(enemy->genericSortingMetric, 0.0f); });
    const GE_BaseEnemy* lead = (*leader)->asEnemy();
    const GE_PathWayPoint* after = lead ? lead->getFutureWaypoint(1) : nullptr;
    if (!after) return anybody;
    const float heading = MathLib::getXZVec3DiffRadians(lead->getFutureWaypoint(0)->nodePosition, after->nodePosition);
    const float flank = heading + (MathLib::maybe() ? MathLib::R90 : -MathLib::R90);
    const Vec3 place = lead->object().position();
    // 50 units towards the HQ and 0.6 of his radius to the side: with a radius of 200 that is 120,
    // so he stands at most 170 units from the enemy and has it in reach.
    return place + normalizedOrZero(home - place) * 50.0f + MathLib::radiansToXZVector3(flank, attackRadius() * 0.6f);
}

void GE_BaseHero::runVillainAI() {
    if (runAICircitA() || sinceIdlePath <= idlePathInterval) return;
    sinceIdlePath = 0.0f;
    if (_aggressionTarget) return;
    const UnitSnapshot victims(units().getHeroes(), units().getTowers());
    if (victims.empty()) return;
    // Three quarters of his radius away in a random direction, so the victim is in reach on
    // arrival. If the place isn't valid he waits a full interval, unlike in runHeroAI().
    const Vec3 goal = victims[0]->object().position() +
                      MathLib::radiansToXZVector3(MathLib::R360 * Random::uniform(), attackRadius() * 0.75f);
    if (units().validateTargetMovePosition(goal, nullptr)) setTargetPosition(goal);
}
