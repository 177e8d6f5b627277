/*
 * Runs the head through hiding, partial and full, and back to hiding. Time moves it on in
 * stepState(), and damage can do so earlier in dealDamage(); both use the same clock and damage
 * count. The head and its tentacles share the list of pools, where isTaken keeps two of them from
 * coming up in one place. init() has to fill that list before the first frame, and onStep() then
 * moves the body, the states and the tentacles in turn.
 */
#include "battle/bosses/GE_KrakenHead.h"

#include <algorithm>
#include <cmath>

#include "battle/bosses/GE_KrakenTentacle.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleField.h"
#include "engine/log/Log.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr float secondsPerState = 20.0f;
// Heights of main relative to the object, whose own height is the water's. When it peeks, the
// crown is at -250 + 510 = 260, well above the water; at the start it is at -140, below it.
constexpr float startingHeight = -650.0f, hidingHeight = -900.0f, peekingHeight = -250.0f;
constexpr float bodyHeight = 510.0f;  // up to its crown

}  // namespace

void GE_KrakenHead::fields(Fields& f) {
    Menace::fields(f);
    f("main", main);
    f("gunBeltA", belts[0].ring);
    f("gunBeltB", belts[1].ring);
    f("gunBeltC", belts[2].ring);
    f("coreA", cores[0].engine);
    f("coreB", cores[1].engine);
    f("coreC", cores[2].engine);
    water.fields(f);
}

void GE_KrakenHead::init() {
    Menace::init();
    // These are names of map nodes, looked up when somebody surfaces there. Five are enough: three
    // tentacles at most, one for the head and one to spare.
    for (const std::string_view name : {"k_A", "k_B", "k_C", "k_D", "k_E"}) pools.push_back({name});
    for (Belt& belt : belts)
        for (SwayWave* wave : {&belt.nod, &belt.tilt}) wave->start(0.025f, 0.125f);
    moveBodyTo(startingHeight, 1.0f);
    // Hiding counts time twice, so the missing second passes in half of one.
    secondsInState = secondsPerState - 1.0f;  // it comes up at once
}

void GE_KrakenHead::moveBodyTo(float height, float share) {
    if (!main) return;
    const float before = main->localPosition().y;
    // Goes a share of the way that is left. From -900 towards -250, a share of 0.05 moves it by
    // 32.5 to -867.5. The cap at 1 keeps a long frame from overshooting.
    main->setLocalPosition({0.0f, before + (height - before) * std::min(share, 1.0f), 0.0f});
}

// the frame

void GE_KrakenHead::onStep() {
    Menace::onStep();
    if (!isAlive()) return;
    // A dead head just burns: its states, its water and its tentacles are no longer stepped.
    if (isDead()) {
        throes.step(object().position() + Vec3(0.0f, 0.5f * bodyHeight, 0.0f), {300.0f, bodyHeight, 300.0f});
        return;
    }
    if (_shadow) _shadow->setActive(false);
    swayBelts();
    turnCores();
    if (isInUI) {
        moveBodyTo(0.0f, 1.0f);
        return;
    }
    growAngrier();
    stepState();
    growTentacles();
    dropHiddenTentacles();
}

void GE_KrakenHead::swayBelts() {
    const float vigour = state == State::partial ? 0.66f : 1.66f;
    for (size_t index = 0; index < belts.size(); ++index) {
        Belt& belt = belts[index];
        // The sway grows with the index. In full the factors are 0, 1.245 and 2.49, so the first
        // belt keeps level; when it peeks they are 0, 0.495 and 0.99.
        const float degrees = vigour * 0.75f * static_cast<float>(index);
        const float nod = belt.nod.step(RVTime::deltaP) * degrees, tilt = belt.tilt.step(RVTime::deltaP) * degrees;
        if (belt.ring) belt.ring->setLocalEuler({nod, 0.0f, tilt});
    }
}

void GE_KrakenHead::turnCores() {
    constexpr std::array speeds = {0.5f, -0.75f, 1.0f};  // radians a second
    for (size_t index = 0; index < cores.size(); ++index) {
        Core& core = cores[index];
        core.degrees = std::fmod(core.degrees + speeds[index] * degreesPerRadian * RVTime::deltaTime, 360.0f);
        if (core.engine) core.engine->setLocalEuler({0.0f, core.degrees, 0.0f});
    }
}

void GE_KrakenHead::growAngrier() {
    constexpr float patience = 240.0f;        // seconds
    constexpr float secondsPerShell = 80.0f;  // in its magazine
    secondsOfFight += RVTime::deltaTime;
    // The flag lets the two extra pools in once. They are appended, so the indices held by ownPool
    // and the arms stay right.
    if (!isInFinalForm && secondsOfFight > patience) {
        isInFinalForm = true;
        for (const std::string_view name : {"k_F", "k_G"}) pools.push_back({name});
    }
    // The magazine holds 3 until 280 seconds have passed, then 4, and reaches its limit of 10 at
    // 760. Time spent hiding counts too.
    if (_wpn) _wpn->magSize = std::clamp(std::nearbyint(secondsOfFight / secondsPerShell), 3.0f, 10.0f);
}

void GE_KrakenHead::stepState() {
    constexpr float easing = 0.05f;  // a frame
    const float height = state == State::hiding ? hidingHeight : state == State::partial ? peekingHeight : 0.0f;
    moveBodyTo(height, easing * RVTime::deltaP);
    if (_healthBar) _healthBar->object().setActive(state != State::hiding);
    if (main) {
        water.step(main->localPosition().y > -bodyHeight);
        // Easing comes ever nearer to hidingHeight without quite arriving, hence the margin of 50.
        // surfaceElsewhere() makes the body visible again.
        if (state == State::hiding && main->localPosition().y < hidingHeight + 50.0f) main->setActive(false);
    }

    // With a target the clock stands still, and just dealDamage() can send it down. Without one it
    // dives after 20 seconds.
    if (state == State::full && _aggressionTarget) secondsInState = 0.0f;  // it stays until somebody hurts it
    // It hides for 10 seconds and peeks for up to 20.
    secondsInState += RVTime::deltaTime * (state == State::hiding ? 2.0f : 1.0f);
    if (secondsInState <= secondsPerState) return;
    switchState(state == State::hiding ? State::partial : state == State::partial ? State::full : State::hiding);
    secondsInState = 0.0f;
}

void GE_KrakenHead::switchState(State newState) {
    if (state == newState) return;
    damageInState = 0.0f;
    // Has to be asked before enter() overwrites the state. The pool is chosen on the way up, so
    // the head keeps its old one while it hides.
    if (state == State::hiding) surfaceElsewhere();
    enter(newState);
}

// Changes the state alone. The clock and the damage count run on, which dealDamage() relies on.
void GE_KrakenHead::enter(State newState) {
    state = newState;
    if (state == State::full) RVSoundManager::instance()->playSoundByName("krakenRoar", true, 0.7f);
}

// pools

std::vector<size_t> GE_KrakenHead::freePools() const {
    std::vector<size_t> found;
    for (size_t index = 0; index < pools.size(); ++index)
        if (!pools[index].isTaken) found.push_back(index);
    return found;
}

void GE_KrakenHead::surfaceElsewhere() {
    // Given back before the choice, so the old pool is among those that can be drawn.
    if (ownPool) pools[*ownPool].isTaken = false;
    ownPool.reset();
    if (main) main->setActive(true);
    const std::vector<size_t> choice = freePools();
    // At most three of the five pools belong to tentacles, so two should be free here: one for the
    // head, and one left for a tentacle. Otherwise the head stays where it was, without a pool.
    if (choice.size() < 2) {
        logError("spawn slots were not correctly freed");
        return;
    }
    ownPool = RVTools::getRandomElementFromList(choice);
    Pool& pool = pools[*ownPool];
    pool.isTaken = true;
    setPosition(BattleField::instance()->getPositionOfNamedNode(pool.name));
}

void GE_KrakenHead::growTentacles() {
    constexpr size_t mostTentacles = 3;
    constexpr float interval = 8.0f;  // seconds
    // The clock rests while three are out, so a lost tentacle isn't replaced at once.
    if (arms.size() >= mostTentacles) return;
    secondsToTentacle += RVTime::deltaTime;
    if (secondsToTentacle <= interval) return;
    // Reset before the checks: an attempt that fails is repeated after another interval, not in
    // the next frame.
    secondsToTentacle = 0.0f;
    const std::vector<size_t> choice = freePools();
    const Template* kind = BruntkeepAssets::instance()->getEnemyTransformByLookup("krakenTentacleTesla");
    if (choice.empty() || !kind) return;
    auto* tentacle =
        dynamic_cast<GE_KrakenTentacle*>(GE_SubSys_UnitManager::instance()->spawnEnemyFromPrefab(*kind, 0));
    if (!tentacle) return;
    const size_t pool = RVTools::getRandomElementFromList(choice);
    // Taken once the tentacle exists, so that a failed spawn doesn't block a pool.
    pools[pool].isTaken = true;
    tentacle->setPosition(BattleField::instance()->getPositionOfNamedNode(pools[pool].name));
    arms.push_back({tentacle, pool});
}

void GE_KrakenHead::dropHiddenTentacles() {
    std::erase_if(arms, [this](const Arm& arm) {
        // An arm goes when its tentacle has hidden or no longer exists; either way its pool
        // becomes free.
        if (arm.tentacle && !arm.tentacle->isHidden()) return false;
        if (arm.tentacle) arm.tentacle->destruct();
        pools[arm.pool].isTaken = false;
        return true;
    });
}

// battle

bool GE_KrakenHead::isValidAggressionTarget() const {
    return state != State::hiding && Menace::isValidAggressionTarget();
}

bool GE_KrakenHead::canAttack() { return state == State::full && Menace::canAttack(); }

// A shell for everybody.
void GE_KrakenHead::setAttackDisplay(bool rewind) {
    if (rewind) turnToNextTarget();
}

// Water keeps most of the damage off. Enough of it brings the head up in rage, and more of it down again; the weaker
// it is, the sooner.
void GE_KrakenHead::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    if (_health <= 0.0f) return;
    const float left = getHealthP();
    // Both limits look at earlier hits, as this one is added below. The count isn't reset between
    // them, so the second includes what was dealt while it peeked. With getHealthP() at 1 they are
    // 10000 and 50000; at 0.5 they are 5000, the least, and 25000.
    if (state == State::partial && damageInState > std::max(left * left * 10000.0f, 5000.0f)) enter(State::full);
    if (state == State::full && damageInState > std::max(left * 50000.0f, 20000.0f)) enter(State::hiding);
    // Counted in full, although the water lets just a tenth or half of it through to the health.
    damageInState += damage;
    const float share = state == State::hiding ? 0.1f : state == State::partial ? 0.5f : 1.0f;
    Menace::dealDamage(damage * share, type, source);
}

void GE_KrakenHead::killUnit(GE_BaseUnit* killer) {
    if (_isDead) return;
    // A further call while it is dying skips the announcement. The tentacles are told to die by
    // themselves, because a dead head no longer clears them away.
    if (!_isDying) {
        BattleField::instance()->handleEngineEvent("krakenDown", 0.0f);
        BattleField::instance()->targetCameraOnUnit(*this, 1.0f);
        for (const Arm& arm : arms)
            if (arm.tentacle) arm.tentacle->hideAndKill();
    }
    Menace::killUnit(killer);
}
