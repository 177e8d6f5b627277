/*
 * Moves one arm through hiding, full and attack, and round again. stepState() eases its height,
 * straightness and strike towards what the state asks for, and onStep() poses the arm from them.
 * Damage adds up within a state and can send it into hiding early. From there it comes back by
 * itself, unless the head removes it or hideAndKill() has condemned it.
 */
#include "battle/bosses/GE_KrakenTentacle.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/RVTime.h"

namespace {

// Heights of the arm's root. It starts below its hiding place and rises from there, since its
// first state is full.
constexpr float startingHeight = -1700.0f, hidingHeight = -1600.0f;
constexpr float length = 540.0f;  // from its root to its tip

// Moves evenly and stops at the goal, unlike moveTo(), which slows down as it gets near.
void approach(float& value, float goal, float speed) {  // a second
    const float most = speed * RVTime::deltaTime;
    value += std::clamp(goal - value, -most, most);
}

}  // namespace

void GE_KrakenTentacle::fields(Fields& f) {
    Menace::fields(f);
    arm.fields(f);
    water.fields(f);
}

void GE_KrakenTentacle::init() {
    Menace::init();
    // Stays so until hideAndKill() allows it to die.
    canDie = false;
    arm.start();
    if (arm.root()) arm.root()->setLocalPosition({0.0f, startingHeight, 0.0f});
    _currentTurnRotation = fromEuler({0.0f, Random::between(0.0f, 360.0f), 0.0f});
    _currentWeaponRotation = fromEuler({0.0f, Random::between(0.0f, 360.0f), 0.0f});
}

float GE_KrakenTentacle::depth() const { return arm.root() ? arm.root()->localPosition().y : 0.0f; }

// The state matters as much as the depth: a new tentacle is at -1700 but already in full, and the
// head would otherwise remove it at once. The margin is there because easing never quite reaches
// hidingHeight.
bool GE_KrakenTentacle::isHidden() const { return state == State::hiding && depth() < hidingHeight + 100.0f; }

void GE_KrakenTentacle::switchState(State newState) {
    if (state == newState) return;
    state = newState;
    // Each state starts with a fresh clock and damage count. Asking for the present state leaves
    // both alone.
    secondsInState = damageInState = 0.0f;
}

void GE_KrakenTentacle::hideAndKill() {
    // Set first, because an arm that is already hiding gets nothing from switchState().
    canDie = diesBelow = true;
    switchState(State::hiding);
}

// battle

bool GE_KrakenTentacle::isValidAggressionTarget() const {
    return state != State::hiding && Menace::isValidAggressionTarget();
}

bool GE_KrakenTentacle::canAttack() {
    constexpr float reach = 500.0f;  // from its tip
    if (state != State::attack || !_aggressionTarget || !weaponParent) return false;
    return glm::distance(_aggressionTarget->object().position(), weaponParent->position()) < reach &&
           Menace::canAttack();
}

// It feels each hit, but all that a hit can do is to drive it away.
void GE_KrakenTentacle::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    if (state == State::hiding) return;
    constexpr float endurance = 15000.0f;
    damageInState += damage;
    if (damageInState > endurance) switchState(State::hiding);
    // The base class gets to handle a hit, with a token damage of 1 that is healed at once.
    Menace::dealDamage(1.0f, type, source);
    heal(1.0f);
    if (_healthBar) _healthBar->object().setActive(false);
}

// the frame

void GE_KrakenTentacle::onStep() {
    Menace::onStep();
    if (!isAlive()) return;
    if (_shadow) _shadow->setActive(false);
    if (isDead()) return;
    // Allowed anew each frame; stepState() takes it back while the arm strikes.
    canFireAtAnyAngle = true;
    arm.pose(RVTime::deltaP, 1.0f - straightness, strike);
    if (isInUI) {
        moveTo(0.0f, 1.0f);
        approach(straightness, 0.0f, 1.0f);
        approach(strike, 0.0f, 1.0f);
        return;
    }
    stepState();
    // Asked again because stepState() may have killed it.
    if (isAlive()) water.step(depth() > -length);
}

void GE_KrakenTentacle::moveTo(float height, float share) {
    if (!arm.root()) return;
    const float before = depth();
    arm.root()->setLocalPosition({0.0f, before + (height - before) * std::min(share, 1.0f), 0.0f});
}

void GE_KrakenTentacle::stepState() {
    constexpr float easing = 0.05f;  // a frame
    constexpr float stateSeconds = 15.0f;
    const bool hasTarget = _aggressionTarget && state != State::hiding;
    const bool strikes = hasTarget && state == State::attack;
    approach(straightness, state == State::hiding ? 1.0f : 0.0f, 1.0f);
    // It curls down in two seconds and lets go in one.
    approach(strike, strikes ? 1.0f : 0.0f, strikes ? 0.5f : 1.0f);

    // What follows attack, which sets no next state of its own.
    State next = State::hiding;
    float haste = 1.0f;
    switch (state) {
        case State::hiding: {  // it sinks once it is straight
            // The fourth power holds it up until it is nearly straight: at half straightness it
            // sinks at a sixteenth of the speed.
            const float readiness = straightness * straightness * straightness * straightness;
            moveTo(hidingHeight, readiness * easing * RVTime::deltaP);
            if (diesBelow && depth() < hidingHeight + 50.0f) {
                killUnit(nullptr);
                return;
            }
            haste = 2.0f;
            next = diesBelow ? State::hiding : State::full;
            break;
        }
        case State::full:
            moveTo(0.0f, easing * RVTime::deltaP);
            if (hasTarget) haste = 3.5f;
            next = State::attack;
            break;
        case State::attack:
            moveTo(0.0f, easing * RVTime::deltaP);
            canFireAtAnyAngle = !strikes;
            break;
    }
    // With 15 seconds to fill, hiding lasts 7.5, and full about 4.3 with a target or 15 without.
    // An attack takes all 15.
    secondsInState += RVTime::deltaTime * haste;
    if (secondsInState <= stateSeconds) return;
    // Needed for a condemned arm: its next state is the present one, so switchState() wouldn't
    // reset the clock.
    secondsInState = 0.0f;
    switchState(next);
}
