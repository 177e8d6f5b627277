// An enemy's way to the HQ, and what draws it aside.
#include "battle/core/units/GE_BaseEnemy.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/core/units/BattleUnits.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleHud.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnemyKinds.h"

namespace {

// May be none: enemies at the HQ then go feral, and their warnings are taken down.
GE_RevuRizaHQ* theHQ() { return BattleUnits::instance()->getHQ(); }

}  // namespace

void GE_BaseEnemy::fields(Fields& f) {
    GE_BaseUnit::fields(f);
    f("killMoney", killMoney);
    f("baseXPModifier", baseXPModifier);
    f("gibType", gibType);
    f("shrapNum", shrapNum);
    f("numLineEntrails", numLineEntrails);
    f("numSmokeEntrails", numSmokeEntrails);
    f("numSmokeyPuffEmitters", numSmokeyPuffEmitters);
    f("baseExplosiveMultiplier", baseExplosiveMultiplier);
    f("splatterScale", splatterScale);
    f("useDissolveEffectOnDeath", useDissolveEffectOnDeath);
    f("_dyingEffectSpeed", _dyingEffectSpeed);
    f("_maxHQCircleDist", _maxHQCircleDist);
}

void GE_BaseEnemy::init() {
    // Slow dissolves are for devices that can show them.
    using Setting = GE_Main::performanceSetting;
    const Setting setting = GE_Main::currentPerformanceSetting;
    if (setting == Setting::low && _dyingEffectSpeed > 1.0f) _playDyingEffect = false;
    if (setting == Setting::medium && _dyingEffectSpeed > 2.0f) _playDyingEffect = false;
    // This holds on every device, on top of the limits above: a speed of 1.2 can dissolve on
    // medium but not on low, and 1.6 on neither.
    if (_dyingEffectSpeed > 1.5f || !useDissolveEffectOnDeath) _playDyingEffect = false;
    splatterScale = std::max(splatterScale, 1.25f);
    const EnemyKind* kind = enemyKindNamed(object().name());
    // An enemy whose name has no kind keeps its template's strengths and its weapon's own damage.
    if (kind) takeStrengths(*kind);
    // A hit box that is already there is kept, and then girth isn't measured from the pictures
    // either.
    if (!hitBox) createTouchArea();
    GE_BaseUnit::init();
    if (kind && _wpn) balanceWeapon(kind->damagePerSecond);
}

void GE_BaseEnemy::takeStrengths(const EnemyKind& kind) {
    unitName = kind.title;
    healthBase = kind.health;
    killMoney = kind.killMoney;
    moveSpeedBase = kind.moveSpeed;
    phys_dmg_multiplyer = kind.physical;
    energy_dmg_multiplyer = kind.energy;
    fire_dmg_multiplyer = kind.fire;
    airBourne = kind.flies;
    // The same template is entered once per child, so a count of 3 makes split() spawn three of
    // them. A kind that brings nothing leaves the list as it was.
    if (!kind.brings.empty())
        transformationUnits.assign(static_cast<size_t>(kind.broughtCount),
                                   BruntkeepAssets::instance()->getEnemyTransformByLookup(kind.brings));
}

// The template says how it shoots and in which proportions; how much that hurts follows from the balance.
void GE_BaseEnemy::balanceWeapon(float damagePerSecond) {
    const float round = _wpn->physicalDamage + _wpn->energyDamage + _wpn->fireDamage;
    // A weapon that does no damage has no proportions to scale, and the division below would fail.
    if (round <= 0.0f) return;
    const auto secondsAMagazine = [&](float ofRound) { return _wpn->magSize * ofRound + _wpn->reloadTime; };
    const float seconds = secondsAMagazine(secondsARound());
    // Scales a whole magazine, reload included, to the wanted rate. With 10 rounds of 10 damage,
    // half a second a round and 5 seconds of reloading, a magazine takes 10 seconds; for 20 a
    // second the factor is 20 * 10 / 100 = 2.
    const float factor = damagePerSecond * seconds / (_wpn->magSize * round);
    for (float* damage : {&_wpn->physicalDamage, &_wpn->energyDamage, &_wpn->fireDamage}) *damage *= factor;
    // Screens tell what he does with it, not what it could do in quicker hands.
    _wpn->dpsDisplayCalculationAdjust = secondsAMagazine(GE_BaseEnemy::secondsARound()) / seconds;
}

// balanceWeapon() asks for this both by the plain name and by the class's own. An override changes
// only the first, and the ratio of the two becomes the display factor; without one it is 1.
float GE_BaseEnemy::secondsARound() const { return 1.0f / _wpn->roundsPerSec; }

// Around all that is seen of it, and never too small for a finger.
void GE_BaseEnemy::createTouchArea() {
    constexpr float fingertip = 90.0f;
    Bounds body;
    for (const MeshRenderer* picture : object().getAllBelow<MeshRenderer>())
        if (picture->mesh) body.add(picture->bounds());
    if (body.isEmpty()) return;
    // A quarter of width plus depth is the mean half-width: a body of 100 by 60 gets 40.
    // standApart() uses it as the radius on the ground.
    girth = (body.size().x + body.size().z) * 0.25f;
    SceneObject& area = SceneObject::create("hitBox", &object());
    area.setLayer(Layer("enemySelection"));
    area.setPosition(body.center());
    hitBox = area.add<BoxCollider>();
    // The area hangs below the object and is scaled with it, so the size is divided by that scale
    // first: at scale 2, a width of 90 is set as 45.
    hitBox->setSize(glm::max(body.size(), Vec3(fingertip)) / object().scale());
}

void GE_BaseEnemy::destruct() {
    // The screen made this sprite, so it has to be removed explicitly along with the enemy.
    if (hqWarning) hqWarning->destruct();
    GE_BaseUnit::destruct();
}

void GE_BaseEnemy::setWeapon(GE_BaseWeapon& weapon, SceneObject* mount) {
    GE_BaseUnit::setWeapon(weapon, mount);
    weapon.SetLightImportance(4);
}

void GE_BaseEnemy::setMood(const EnemyMood& mood) {
    // The two aggressions are used up on the way, so the untouched mood is kept for children and
    // for the temper.
    moodAtSpawn = mood;
    towerAggression = mood.towerAggression;
    heroAggression = mood.heroAggression;
}

// the frame

void GE_BaseEnemy::onStep() {
    // While it dissolves, nothing else of the frame runs: no walking, no targets, no timers.
    if (_isDying && _playDyingEffect && dissolved < 1.0f) {
        dissolve();
        return;
    }
    GE_BaseUnit::onStep();
    if (_isDead || isInUI || !isAlive()) return;

    // Counts in the enemy's own pace: slowed to half, it takes twice as long to walk on after an
    // interruption.
    _advancementInterupt -= RVTime::deltaTime * _moveSpeedMultiplyer;
    // The modes are asked one after the other, not as alternatives, so an enemy that reaches the
    // end of its path here already circles the HQ in the same frame.
    if (_objectiveMode == objectiveMode::runPath) runPath();
    if (_objectiveMode == objectiveMode::goFeral) doFeralBehaviour();
    if (hqWarning) pinWarning();
    if (_objectiveMode == objectiveMode::destroyHQ) circleHQ();
    if (_isAtTargetPosition && canMove && !isBoss()) standApart();
    _distractionTimer -= RVTime::deltaTime;
}

void GE_BaseEnemy::runPath() {
    if (!waypoints || waypoints->empty()) {
        goFeral();
        return;
    }
    // With 4 waypoints this runs from 0 to 0.75. It stays below 1, and so behind the 100 of those
    // at the HQ.
    _pathProgress = static_cast<float>(waypointIndex) / static_cast<float>(waypoints->size());
    genericSortingMetric = _pathProgress;
    // Has to come before the walking, which checks the interruption that this may set.
    stopForFights();
    walkToWaypoint();
}

void GE_BaseEnemy::stopForFights() {
    if (!_aggressionTarget) return;
    // The aggressions are budgets in seconds, one for heroes and one for towers. A towerAggression
    // of 4 allows about four seconds of stopping for towers in all; after that it walks on past
    // them, target or not.
    float* patience = _aggressionTarget->asHero()    ? &heroAggression
                      : _aggressionTarget->asTower() ? &towerAggression
                                                     : nullptr;
    if (!patience || *patience <= 0.0f) return;
    *patience -= RVTime::deltaTime;
    movementProgressionInterupt();
}

void GE_BaseEnemy::walkToWaypoint() {
    const Vec3 corner = (*waypoints)[waypointIndex].nodePosition + _wpOffset;
    // The random offset may put the corner inside a building, where a walker could never arrive,
    // so its goal is moved out to the edge. Fliers keep the corner.
    const Vec3 goal = walks() ? BattleUnits::instance()->buildings().beside(corner) : corner;
    // Arrival is checked even during an interruption; only the walking waits for the timer.
    if (std::abs(x() - goal.x) < _wpDistThresh && std::abs(z() - goal.z) < _wpDistThresh) {
        if (waypointIndex + 1 < waypoints->size()) {
            ++waypointIndex;
            drawNewOffset();
        } else {
            setHQMode();
        }
    } else if (_advancementInterupt < 0.0f) {
        // The target closes a share of the gap each frame instead of jumping, so the enemy swings
        // round corners.
        setTargetPosition(targetPosition() + (goal - targetPosition()) * RVTime::delta10);
    }
}

void GE_BaseEnemy::movementProgressionInterupt() {
    // Those that can shoot on the move, or aren't bound to move forwards, never halt for a fight.
    if (canMoveAndShoot || !canOnlyMoveForwards) return;
    _advancementInterupt = _interuptVal;
    // Its own place becomes the target, or it would go on to the old one during the interruption.
    setTargetPosition(object().position());
    _isAtTargetPosition = true;
}

void GE_BaseEnemy::doFeralBehaviour() {
    // Drawn anew each frame with a chance of 1 in 200, so how often it turns depends on the frame
    // rate.
    if (Random::uniform() > 0.995f) setTargetPosition({MathLib::rsplit() * 2000.0f, 0.0f, MathLib::rsplit() * 1500.0f});
}

// waypoints

void GE_BaseEnemy::followPath(int id, EnemyPath path) {
    // Kept for split(), which spawns the children on the same path.
    _pathID = id;
    waypoints = std::move(path);
    jumptoWP(0);
}

void GE_BaseEnemy::drawNewOffset() { _wpOffset = {MathLib::rsplit() * 90.0f, 0.0f, MathLib::rsplit() * 105.0f}; }

void GE_BaseEnemy::jumptoWP(size_t index) {
    if (!waypoints || index >= waypoints->size()) return;
    waypointIndex = index;
    drawNewOffset();
    const Vec3 corner = (*waypoints)[index].nodePosition;
    setPosition(corner + _wpOffset);
    setTargetPosition(corner);
    // Set at once, so whoever measures distances before the next step doesn't still see the old
    // place.
    groundPosition = {x(), 0.0f, z()};
}

void GE_BaseEnemy::joinOnItsWay(const GE_BaseEnemy& other, Vec3 place) {
    waypoints = other.waypoints;
    // The index is copied directly, as jumptoWP() would move the child to the corner instead of
    // the place given.
    waypointIndex = other.waypointIndex;
    setPosition(place);
    // The mood from the spawn, not what is left of it: a child starts with full patience.
    setMood(other.moodAtSpawn);
    // Comes after the position is set, because setHQMode() works out the angle around the HQ from
    // it.
    if (other.isThreateningHQ()) setHQMode();
}

const GE_PathWayPoint* GE_BaseEnemy::getFutureWaypoint(size_t ahead) const {
    // Zero ahead is the waypoint it is walking to now; past the last one there is none.
    if (!waypoints || waypointIndex + ahead >= waypoints->size()) return nullptr;
    return &(*waypoints)[waypointIndex + ahead];
}

// at the HQ

void GE_BaseEnemy::setHQMode() {
    _objectiveMode = objectiveMode::destroyHQ;
    // A warning that is there already is kept, so entering this mode again doesn't add a second
    // one.
    if (RVUIScreenBase* screen = BattleHud::instance().screen(); screen && !hqWarning) {
        hqWarning = screen->createSpriteNamed("gHQWarning");
        if (hqWarning) hqWarning->object().setLocalScale(0.33f);
    }
    if (GE_RevuRizaHQ* hq = theHQ()) {
        _aggressionTarget = hq;
        directionAroundHQ = MathLib::maybe() ? 1.0f : -1.0f;
        // A crowd that came by one road surrounds it: in a knot, nobody could be told from the others.
        const float aside = MathLib::R11 + Random::uniform() * 0.7f * MathLib::R90;
        // Starts from the direction in which it arrived and turns aside by R11 and up to 63
        // degrees more, 0.7 of R90.
        radiansAroundHQ =
            MathLib::getXZVec3DiffRadians(hq->object().position(), object().position()) + aside * directionAroundHQ;
    } else {
        goFeral();
    }
}

void GE_BaseEnemy::pinWarning() {
    if (!theHQ()) {
        hqWarning->destruct();
        return;
    }
    BattleHud::instance().updateHUDItemLocationOnMapItem(
        hitPosition(), *hqWarning, {.offset = {0.0f, 25.0f, 0.0f}, .keepInFrame = true, .hideInCenter = true});
}

void GE_BaseEnemy::circleHQ() {
    genericSortingMetric = 100.0f;  // ahead of everybody who still walks
    GE_RevuRizaHQ* hq = theHQ();
    const bool isDistracted = _distractionTimer >= 0.0f;
    // Once the distraction is over or its target is gone, the HQ is the target again.
    if (!_aggressionTarget || !isDistracted) {
        if (!hq) {
            goFeral();
            return;
        }
        _aggressionTarget = hq;
    }
    if (isDistracted) {
        // Distracted, it stands and fights. If the target is no longer valid, the timer goes to
        // zero, onStep() takes it below zero at the end of the frame, and the next frame returns
        // to the HQ.
        if (validateAggressionTarget(*_aggressionTarget))
            setTargetPosition(object().position());
        else
            _distractionTimer = 0.0f;
        return;
    }

    // Steps back widen the circle, but never beyond its reach: 200 plus 30 with a reach of 220
    // gives 220.
    const float radius = std::min(_maxHQCircleDist + stepsBackFromHQ, farthestFromHQ(*hq));
    const Vec3 goal = hq->object().position() + MathLib::radiansToXZVector3(radiansAroundHQ, radius);
    setTargetPosition(targetPosition() + (goal - targetPosition()) * RVTime::delta10);
    if (!_isAtTargetPosition) return;
    hqMoveTimer -= RVTime::deltaTime;
    if (hqMoveTimer >= 0.0f) return;
    // Three to six seconds at each place, counted only once it has arrived.
    hqMoveTimer = 3.0f + 3.0f * Random::uniform();
    const float next = radiansAroundHQ + Random::uniform() * MathLib::R11 * directionAroundHQ;
    const Vec3 nextPlace = hq->groundPosition + MathLib::radiansToXZVector3(next, radius);
    // If scenery is in the way it stays where it is and tries the other direction next time.
    if (isSceneryBefore(nextPlace))
        directionAroundHQ = -directionAroundHQ;
    else
        radiansAroundHQ = next;
}

// From where it still hurts it, wherever it comes to a halt.
float GE_BaseEnemy::farthestFromHQ(const GE_BaseUnit& hq) const {
    // The target's extension is added to the squared radius, not to the radius: 300 with an
    // extension of 70000 gives the root of 160000, so 400, less the margin of 25.
    return std::sqrt(attackRadius() * attackRadius() + hq.targettableSqrRangeExtendModifier) - 25.0f;
}

bool GE_BaseEnemy::isSceneryBefore(Vec3 place) const {
    return walks() && rayCastAgainstMovementBlocksFromPointToPoint(groundPosition, place);
}

// What it may do of a step: along the wall, and back from it if it shoots so far. The wall is theirs who bite.
Vec3 GE_BaseEnemy::stepAroundHQ(const GE_BaseUnit& hq, Vec3 step) {
    // Splits the push into a part along the wall and a part away from it. What is allowed is also
    // entered into stepsBackFromHQ and radiansAroundHQ, as circleHQ() would otherwise pull the
    // enemy back to its old place.
    const Vec3 out = groundPosition - hq.groundPosition;
    const float distance = glm::length(out);
    if (distance <= 0.0f) return {};
    const Vec3 back = out / distance, along(-back.z, 0.0f, back.x);
    // Zero for those whose reach ends at or before the usual circle, so they can only move along
    // the wall.
    const float mostBack = std::max(farthestFromHQ(hq) - _maxHQCircleDist, 0.0f);
    // With 10 steps back already, a push of 5 and a limit of 12, only 2 are granted. Pushes
    // towards the wall end at zero.
    const float stepsBack = std::clamp(stepsBackFromHQ + glm::dot(step, back), 0.0f, mostBack);
    const float aside = glm::dot(step, along);
    const Vec3 allowed = along * aside + back * (stepsBack - stepsBackFromHQ);
    // Looks one girth ahead and leaves before anything is stored, so a refused step changes
    // neither angle nor distance.
    if (isSceneryBefore(groundPosition + normalizedOrZero(allowed) * girth)) return {};
    stepsBackFromHQ = stepsBack;
    // Arc over radius is the angle: 5 aside at a distance of 250 turns it by 0.02 radians.
    radiansAroundHQ += aside / distance;
    return allowed;
}

// Whoever stands where another one stands, or a tower, slides aside: a crowd that attacks the same thing stands side by
// side.
void GE_BaseEnemy::standApart() {
    constexpr float interval = 0.1f, speed = 60.0f;  // seconds; units a second
    sinceElbowing += RVTime::deltaTime;
    if (sinceElbowing < interval) return;
    // The distance follows the time really passed: 0.1 seconds give 6 units, a slow frame of 0.25
    // gives 15.
    const float step = speed * std::exchange(sinceElbowing, 0.0f);
    const BattleUnits& units = *BattleUnits::instance();
    Vec3 push;
    if (walks()) push = normalizedOrZero(units.buildings().beside(groundPosition) - groundPosition);
    for (const Ref<GE_BaseUnit>& unit : units.getEnemies()) {
        const GE_BaseEnemy* other = unit && unit != this ? unit->asEnemy() : nullptr;
        // Fliers and walkers may be above one another, so only the same sort push each other.
        if (!other || other->airBourne != airBourne) continue;
        const Vec3 way = groundPosition - other->groundPosition;
        const float room = girth + other->girth, squaredDistance = glm::dot(way, way);
        // The deeper the overlap, the stronger the push: 60 apart with room for 80 gives 0.25. Two
        // on the very same spot have no direction between them and add nothing.
        if (squaredDistance < room * room) push += normalizedOrZero(way) * (1.0f - std::sqrt(squaredDistance) / room);
    }
    if (push == Vec3()) return;
    // Many neighbours together still push by one step at most, while a slight overlap moves it by
    // less.
    push = normalizedOrZero(push) * std::min(glm::length(push), 1.0f) * step;

    if (const GE_RevuRizaHQ* hq = isThreateningHQ() ? theHQ() : nullptr) push = stepAroundHQ(*hq, push);
    object().setPosition(object().position() + push);
    // The target moves along with it, or it would walk straight back into the crowd.
    setTargetPosition(targetPosition() + push);
}

// targets

bool GE_BaseEnemy::isValidAggressionTarget() const { return !_isDying && GE_BaseUnit::isValidAggressionTarget(); }

void GE_BaseEnemy::updateTotalTargets() {
    const BattleUnits& units = *BattleUnits::instance();
    _totalTargetUnitsArray = units.getHeroes();
    _totalTargetUnitsArray.insert(_totalTargetUnitsArray.end(), units.getTowers().begin(), units.getTowers().end());
}

void GE_BaseEnemy::updateNearTargets() {
    _aggressionTarget = nullptr;
    GE_BaseUnit::updateNearTargets();
}

void GE_BaseEnemy::findAggressionTarget() {
    // At the HQ, circleHQ() and dealDamage() choose the target. If updateNearTargets() has cleared
    // it, circleHQ() puts the HQ back.
    if (_objectiveMode != objectiveMode::destroyHQ) GE_BaseUnit::findAggressionTarget();
}

// A hero gets its attention once it has lost enough health by its own temper; a negative temper is always lost.
void GE_BaseEnemy::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    const Ref<GE_BaseUnit> attacker = source;
    // Set before the damage is dealt, because that may kill it, and payReward() then asks who hit
    // it last.
    lastSourceUnit = source;
    GE_BaseUnit::dealDamage(damage, type, source);
    if (isDead() || _objectiveMode != objectiveMode::destroyHQ || !attacker || !attacker->asHero()) return;
    const float percent = getHealthP() * 100.0f, temper = moodAtSpawn.temper;
    // A temper of 30 is lost below 70 percent health. At -40 the limit is 140 percent, which even
    // full health is under.
    const bool isProvoked = percent < 100.0f - temper || (temper < 0.0f && -temper >= percent);
    if (!isProvoked || !_wpn || canFireAtAnyAngle) return;
    const Vec3 way = attacker->groundPosition - groundPosition;
    // A hero out of reach is ignored: a distracted enemy stands still and couldn't get any closer.
    if (glm::dot(way, way) >= attackRadius() * attackRadius() || !validateAggressionTarget(*attacker)) return;
    _aggressionTarget = attacker;
    // Each further hit that passes these checks starts the five seconds again.
    _distractionTimer = 5.0f;
}
