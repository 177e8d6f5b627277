/*
 * Adds to the common hero what sets each class apart: its voice, its repair speed, its looks and
 * the sounds of its abilities. The bombardier, recon, rocketeer and scientist also carry state
 * from one step to the next, for leading a target, fading a laser, flying and changing shape. Much
 * of that state moves by a fixed amount per step and not by elapsed time, so the step rate affects
 * how fast it goes.
 */
#include "battle/heroes/HeroClassUnits.h"

#include <algorithm>
#include <fmt/format.h>
#include <initializer_list>
#include <string>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/heroes/GE_BasePassiveSkill.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/core/weapons/GE_LandMine.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleField.h"
#include "battle/heroes/GE_ScientistTentacle.h"
#include "combat/status/UnitAffectors.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

// Both views point into string literals at the calls below, which outlive them; a temporary string
// would not.
struct AbilitySound {
    std::string_view ability, sound;
};

// Each class has sounds for its own abilities; others are silent.
void playSoundOf(const GE_BaseActiveAbility& ability, std::initializer_list<AbilitySound> sounds) {
    for (const AbilitySound& known : sounds)
        if (known.ability == ability.skillName) RVSoundManager::instance()->playSoundByName(known.sound, true, 0.5f);
}

// An engineer boosts a hundred towers an hour.
std::string lineOverBoostedTower() {
    constexpr int lines = 4;
    const Random::ForLooks numbers;
    // The lines are numbered from 1, so the names run from engineer_attackBoosted1 to
    // engineer_attackBoosted4.
    return fmt::format("engineer_attackBoosted{}", Random::below(lines) + 1);
}

}  // namespace

// assault

void GE_Hero_Assault::init() {
    GE_BaseHero::init();
    voice.initVoiceArrays("assault");
    repairs.repairSpeed = 0.0015f;
}

void GE_Hero_Assault::createShadow() {
    GE_BaseHero::createShadow();
    if (_shadow) _shadow->setLocalScale(2.0f);
}

void GE_Hero_Assault::triggerUsePowerSound(const GE_BaseActiveAbility& ability) {
    playSoundOf(ability, {{"shockWave", "assault_shockwave"}});
}

// bombardier

void GE_Hero_Bombardier::init() {
    GE_BaseHero::init();
    voice.initVoiceArrays("bombardier");
    repairs.repairSpeed = 0.0013f;
    LOSRaySourceOffset = {0.0f, 150.0f, 0.0f};
}

void GE_Hero_Bombardier::createShadow() {
    GE_BaseHero::createShadow();
    if (_shadow) _shadow->setLocalScale(2.0f);
}

void GE_Hero_Bombardier::initEquipment() {
    GE_BaseHero::initEquipment();
    swapMaterialOnMeshPieceByName(BruntkeepAssets::instance()->mat_bombardierHead, "head");
}

void GE_Hero_Bombardier::triggerUsePowerSound(const GE_BaseActiveAbility& ability) {
    playSoundOf(
        ability,
        {{"firebomb", "firebombs_lockon"}, {"electrobomb", "firebombs_lockon"}, {"fragbomb", "firebombs_lockon"}});
}

// Aims ahead of a moving target by stretching its last movement over the time that a shot is in
// the air.
void GE_Hero_Bombardier::onStep() {
    GE_BaseHero::onStep();
    // A step without time would divide by zero below. Leaving here also keeps the last place for
    // the next real step.
    if (!_wpn || RVTime::deltaP <= 0.0f) return;
    const bool isNew = tracked != _aggressionTarget;
    tracked = _aggressionTarget;
    if (!tracked) {
        _wpn->weaponLead = {};
        return;
    }
    constexpr float framesInTheAir = 190.0f;
    const Vec3 place = tracked->object().position();
    // A new target has no earlier place yet. Starting from its own makes the first lead zero,
    // where the old target's place would give a huge one.
    if (isNew) lastTargetPlace = place;
    // A target that moved 2 units in a step with a deltaP of 1 is led by 380 units; had deltaP
    // been 2, by 190.
    const Vec3 lead = (place - lastTargetPlace) * (framesInTheAir / RVTime::deltaP);
    const Vec3 aim = _currentWeaponRotation * Vec3(0.0f, 0.0f, 1.0f);
    // A target crossing at a right angle gets the full lead, one at 60 degrees to the aim gets
    // half. The absolute value treats coming and going alike, and a target that stands still has a
    // zero direction, not an undefined one.
    _wpn->weaponLead = lead * (1.0f - std::abs(glm::dot(normalizedOrZero(lead), aim)));  // none along the line of fire
    lastTargetPlace = place;
}

// engineer

void GE_Hero_Engineer::init() {
    GE_BaseHero::init();
    repairs.repairSpeed = 0.006f;
    voice.initVoiceArrays("engineer");
}

void GE_Hero_Engineer::createShadow() {
    GE_BaseHero::createShadow();
    if (_shadow) _shadow->setLocalScale(1.5f);
}

void GE_Hero_Engineer::initEquipment() {
    GE_BaseHero::initEquipment();
    const AssetTemplate& backpack = BruntkeepAssets::instance()->TEMP_hero_engineerBackpack;
    SceneObject* torso = getGameObjectByName("m_suitMediumA_torso");
    // Either may be absent; then he goes without a backpack.
    if (!torso || !backpack) return;
    SceneObject& worn = backpack->copy(torso);
    worn.setLocalPosition({0.0f, 10.0f, -14.0f});
    worn.setLocalRotation({});
    worn.setLocalScale(1.82f);
}

void GE_Hero_Engineer::triggerUsePowerSound(const GE_BaseActiveAbility& ability) {
    if (ability.skillName == "ultratower") voice.triggerSpecialCaseChatter(lineOverBoostedTower());
    playSoundOf(ability, {{"ultratower", "ultratower"}, {"shieldDeploy", "shieldUp"}});
}

// recon

void GE_Hero_Recon::init() {
    GE_BaseHero::init();
    repairs.repairSpeed = 0.004f;
    voice.initVoiceArrays("recon");
}

void GE_Hero_Recon::triggerUsePowerSound(const GE_BaseActiveAbility& ability) {
    playSoundOf(ability, {{"cloak", "invisi_on"}, {"airSupport", "callDrone"}});
}

void GE_Hero_Recon::onStep() {
    GE_BaseHero::onStep();
    const bool aims = _aggressionTarget && _attackingTarget;
    // It takes 100 steps to reach full strength and as many to fade, so the beam lingers for a
    // while after he stops attacking.
    laserStrength = std::clamp(laserStrength + (aims ? 0.01f : -0.01f), 0.0f, 1.0f);
    if (laserStrength <= 0.0f || !_wpn || isInUI) return;
    const Vec3 muzzle = _wpn->barrelExitPosition();
    // The beam leaves along the weapon's negative up axis. Strength scales only the red: at 0.5
    // the two ends have 0.25 and 0.125.
    GE_SubSys_FXManager::instance()->addGradientGeometryLine(muzzle, muzzle - _wpn->object().up() * 1000.0f,
                                                             {.width = 2.0f,
                                                              .to = {0.25f * laserStrength, 0.0f, 0.0f, 1.0f},
                                                              .from = {0.5f * laserStrength, 0.0f, 0.0f, 1.0f},
                                                              .fadeBy = 1.0f});
}

// rocketeer

void GE_Hero_Rocketeer::fields(Fields& f) {
    GE_BaseHero::fields(f);
    f("particleContainer", particleContainer);
}

void GE_Hero_Rocketeer::init() {
    GE_BaseHero::init();
    repairs.repairSpeed = 0.0014f;
    voice.initVoiceArrays("rocketeer");
    idleHash = Animator::idOf("base.idle_tube");
    moveHash = Animator::idOf("base.run_tube");
    shootHash = Animator::idOf("base.shoot_tube");
    setFlagOnBoth("hasTubeWeapon", true);
    if (particleContainer) particleContainer->setActive(false);
}

void GE_Hero_Rocketeer::createShadow() {
    GE_BaseHero::createShadow();
    if (_shadow) _shadow->setLocalScale(1.5f);
}

void GE_Hero_Rocketeer::triggerUsePowerSound(const GE_BaseActiveAbility& ability) {
    playSoundOf(ability, {{"jetpack", "jetpack_start"}});
}

bool GE_Hero_Rocketeer::useJetpack(Vec3 location) {
    // A refused location changes nothing, so he carries on with what he was doing.
    if (!GE_SubSys_UnitManager::instance()->validateTargetMovePosition(location, nullptr)) return false;
    constexpr float leap = 1.2f;
    clearPath();
    // Set before the target position, so that a path resolved from then on goes straight and not
    // round obstacles.
    usesJetpack = true;
    climb = leap;  // or he would still be on his way up when others get there on foot
    setTargetPosition(location);
    const Vec3 way = location - object().position();
    // fly() divides by this. The minimum of 1 covers a leap to the spot where he already stands.
    wholeWaySquared = std::max(glm::dot(way, way), 1.0f);
    return true;
}

void GE_Hero_Rocketeer::resolvePathToLocation(Vec3 location) {
    if (!usesJetpack) {
        GE_BaseHero::resolvePathToLocation(location);
        return;
    }
    clearPath();
    appendGoal(location);  // over everything that stands there
}

void GE_Hero_Rocketeer::setMovementDisplay() {
    GE_BaseHero::setMovementDisplay();
    // This has to follow the base call, so that the speed set here is the one that remains.
    if (usesJetpack) moveSpeed = moveSpeedBase * _moveSpeedMultiplyer;  // his legs have no say in it
}

void GE_Hero_Rocketeer::onStep() {
    GE_BaseHero::onStep();
    // Part of fly() ignores the length of the step, so he would go on rising or falling in a
    // paused game.
    if (!isInUI && RVTime::deltaTime > 0.0f) fly();
}

// Moves him through one step of a flight, or of the fall after it. Height drives the speed
// forward, so he rises first, then travels, and brakes near the goal. Once he has arrived, the
// jetpack goes off and the other branch brings him down.
void GE_Hero_Rocketeer::fly() {
    if (particleContainer) particleContainer->setActive(usesJetpack);
    setFlagOnBoth("jetpacking", usesJetpack);
    if (usesJetpack) {
        const Vec3 way = targetPosition() - object().position();
        // This is a ratio of squares: braking starts at 0.05, when about 22 percent of the
        // distance is left.
        const float left = glm::dot(way, way) / wholeWaySquared;
        const float brake = left < 0.05f ? left / 0.05f : 1.0f;
        // Below 12.5 he doesn't move forward at all. Braking stops at 0.33, or he would creep
        // towards the goal: with a tenth of the way left, the brake alone would give 0.2.
        const float thrust = height < 12.5f ? 0.0f : std::max(brake, 0.33f);
        setMoveSpeedMultiplyer(height / 75.0f * 3.5f * thrust);
        height += RVTime::deltaP * climb;
        // Up to a height of 35 the climb gets faster, to 5 at most; above it, it slows down but
        // stays at 1 or more.
        climb = height > 35.0f ? std::max(climb - 0.06f * RVTime::deltaP, 1.0f)
                               : std::clamp(climb + 0.01f * RVTime::deltaP, 0.0f, 5.0f);
        height = std::min(height, 75.0f);
    } else {
        // The climb turns negative little by little, so he slows, then falls. On the ground it
        // goes on down to -5, while the clamp below holds the height at 0.
        climb = std::max(climb - 0.1f * RVTime::deltaP, -5.0f);
    }
    height = std::clamp(height + climb, 0.0f, 100.0f);
    // Only the two animated halves are lifted, not the object, so his height doesn't enter into
    // the distance to the goal.
    for (const Ref<Animator>& half : {topAnim, bottomAnim})
        if (half)
            half->object().setLocalPosition(
                {half->object().localPosition().x, height, half->object().localPosition().z});
    // Waiting for the last node as well keeps him in the air until the whole path is done.
    if (usesJetpack && _isAtTargetPosition && _movementNodes.empty()) usesJetpack = false;
}

// Each of the two conditions needs its own flag: one for enemies that threaten the HQ, one for
// those that threaten a hero. Units that aren't enemies never qualify.
bool GE_Hero_Rocketeer::isWorthARocket(GE_BaseUnit& target) const {
    const GE_BaseEnemy* enemy = target.asEnemy();
    return enemy && ((hasHQGuideAssist && enemy->isThreateningHQ()) || (hasGotBack && enemy->isThreateningHero()));
}

void GE_Hero_Rocketeer::findAggressionTarget() {
    GE_BaseHero::findAggressionTarget();
    if (_aggressionTarget) return;
    // Only a fallback when the usual search finds nobody. The loop doesn't stop at a match, so the
    // last one in the list is taken.
    for (const Ref<GE_BaseUnit>& enemy : GE_SubSys_UnitManager::instance()->getEnemies())
        if (enemy && isWorthARocket(*enemy)) _aggressionTarget = enemy;
}

bool GE_Hero_Rocketeer::doHomingWeaponSubCheck() const {
    return _aggressionTarget && (_aggressionTarget->isMarked() || isWorthARocket(*_aggressionTarget));
}

// saboteur

void GE_Hero_Saboteur::init() {
    GE_BaseHero::init();
    voice.initVoiceArrays("saboteur");
    repairs.repairSpeed = 0.001f;
    // The volume is static: it applies to all heroes' voices, not just to his.
    HeroVoice::_chatterVolume = 0.5f;  // nobody speaks up where he sneaks
}

void GE_Hero_Saboteur::initEquipment() {
    GE_BaseHero::initEquipment();
    swapMaterialOnMeshPieceByName(BruntkeepAssets::instance()->mat_saboteurBackpack, "backpack");
}

void GE_Hero_Saboteur::triggerUsePowerSound(const GE_BaseActiveAbility& ability) {
    playSoundOf(ability, {{"landmine", "mine"}, {"firemine", "mine"}});
}

void GE_Hero_Saboteur::setAttackDisplay(bool rewind) {
    // Only the start of an attack sabotages, not each refresh of the display, and rank 0 does
    // nothing.
    if (rewind && _aggressionTarget && sabotageRank > 0)
        giveEffect<GE_UnitAffector_Sabotage>(*_aggressionTarget, 5.0f, sabotageRank);
    GE_BaseHero::setAttackDisplay(rewind);
}

// scientist

void GE_Hero_Scientist::fields(Fields& f) {
    GE_BaseHero::fields(f);
    f("head", head);
}

void GE_Hero_Scientist::init() {
    GE_BaseHero::init();
    repairs.repairSpeed = 0.005f;
    voice.initVoiceArrays("scientist");
}

void GE_Hero_Scientist::triggerUsePowerSound(const GE_BaseActiveAbility& ability) {
    playSoundOf(ability, {{"clone", "clone_on"}});
}

void GE_Hero_Scientist::destruct() {
    // The tentacles are objects of their own, so they are removed while he still has the list.
    dropTentacles();
    GE_BaseHero::destruct();
}

void GE_Hero_Scientist::dropTentacles() {
    // The list is emptied before the first tentacle goes, so a repeated call finds nothing to
    // destroy twice.
    for (const Ref<RVBaseObject>& tentacle : std::exchange(tentacles, {}))
        if (tentacle) tentacle->destruct();
}

void GE_Hero_Scientist::badPotionTransform(float seconds) {
    constexpr int count = 3;
    secondsLeft = seconds;
    isTransformed = isTransforming = true;
    if (!head) return;
    // The arms hang two levels above the head, since they would shrink along with it as its
    // children. If there is no such parent, his own object carries them.
    SceneObject* shoulders = head->parent() ? head->parent()->parent() : nullptr;
    for (int index = 0; index < count; ++index) {
        auto* tentacle = BattleField::instance()->createTypedObjectFromPrefab<GE_ScientistTentacle>(
            BruntkeepAssets::instance()->misc_scientistTentacle);
        if (!tentacle) return;
        tentacle->object().setPosition(head->position());
        // They start flat, with no height; transform() sets their real scale from the next running
        // step on.
        tentacle->object().setLocalScale({1.0f, 0.0f, 1.0f});
        tentacle->object().setParent(shoulders ? shoulders : &object());
        tentacles.push_back(tentacle);
    }
}

void GE_Hero_Scientist::onStep() {
    if (isTransforming && RVTime::deltaTime > 0.0f) transform();
    GE_BaseHero::onStep();
}

// Runs in two phases. While isTransformed holds, the arms grow, stay until the time is up and
// withdraw, and the head shrinks. After that the head grows back, and isTransforming ends the
// whole.
void GE_Hero_Scientist::transform() {
    for (const Ref<RVBaseObject>& tentacle : tentacles)
        if (tentacle) tentacle->object().setLocalScale(Vec3(1.0f, growth, 1.0f) * GE_ScientistTentacle::fullScale);
    if (isTransformed) {
        secondsLeft -= RVTime::deltaTime;
        // Growing closes 5 percent of the gap per step: 0, 0.05, 0.0975. Withdrawing takes 5
        // percent off, so from full size it needs 90 steps to get below 0.01, and the arms outlast
        // the given seconds by that much.
        growth = secondsLeft >= 0.0f ? growth + (1.0f - growth) * 0.05f : growth * 0.95f;
        if (secondsLeft < 0.0f && growth < 0.01f) {
            dropTentacles();
            isTransformed = false;
        }
        if (head) head->setLocalScale(head->localScale() * 0.9f);
        return;
    }
    // Without a head there is nothing to grow back, and the flag would otherwise stay set for
    // good.
    if (!head) {
        isTransforming = false;
        return;
    }
    const Vec3 scale = head->localScale() + (Vec3(1.0f) - head->localScale()) * 0.1f;
    // Each step closes a tenth of the gap and so never reaches 1. From almost 0 it passes 0.995
    // after 51 steps, and then the scale snaps to exactly 1.
    isTransforming = scale.x < 0.995f;
    head->setLocalScale(isTransforming ? scale : Vec3(1.0f));
}
