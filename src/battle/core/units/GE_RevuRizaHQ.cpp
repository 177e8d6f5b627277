/*
 * Runs the headquarters from set-up to burning wreck. A hit passes through dealDamage(), which
 * credits the attacker and may soften the blow before the base class takes it. killUnit() either
 * heals the unit or makes a wreck of it: the pictures are hidden and the tower is destroyed, while
 * the object itself stays. From then on _isDead keeps further hits and kills out, and onStep()
 * feeds the fires.
 */
#include "battle/core/units/GE_RevuRizaHQ.h"

#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleHud.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

// The width scales the offset in x and z, while the height has its own fixed factor of 50, so a
// wider fire doesn't climb higher.
void burn(Vec3 place, float width, float scale) {
    const Vec3 aside(MathLib::rsplit() * width, MathLib::rsplit() * 50.0f, MathLib::rsplit() * width);
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(place + aside, scale, assets.mat_fire,
                                                               assets.fx_particleExplosionFire);
}

// Takes an empty reference or a part without a renderer, and then does nothing.
void hide(const Ref<SceneObject>& part) {
    if (MeshRenderer* picture = part ? part->get<MeshRenderer>() : nullptr) picture->setEnabled(false);
}

}  // namespace

void GE_RevuRizaHQ::fields(Fields& f) {
    GE_BaseUnit::fields(f);
    f("baseObj", baseObj);
    f("topObj", topObj);
    f("towerLoc", towerLoc);
}

void GE_RevuRizaHQ::init() {
    GE_BaseUnit::init();
    _healthBarOffset = {0.0f, 1.0f, -110.0f};
    // Laid at once, because updateHealthBar() uses the bar without checking for it.
    createHealthBar();
    unitName = "Revuriza HQ";
    canMove = true;
    _destructOnDeath = false;  // the wreck stays
    if (GE_Main::SupportsLights)
        if (SceneObject* flatShadow = object().find("hqShadow")) hide(flatShadow);
}

// The guard keeps a second call from setting parent and scale again.
void GE_RevuRizaHQ::createHealthBar() {
    if (_healthBar) return;
    layHealthBar("gRadialProgressQuarter", "gRadialProgressQuarterEmpty");
    _healthBar->object().setParent(&object());
    _healthBar->object().setLocalScale(1.2f);
}

// Unlike the base version, this one doesn't grow the bar with the zoom: the scale from
// createHealthBar() stays.
void GE_RevuRizaHQ::updateHealthBar() {
    showHealth();
    _healthBar->object().setPosition(object().position() + _healthBarOffset);
}

// The attacker is credited with the full damage, even on a wreck. Softening looks at the health
// before this hit: with dmgDampen 0.5 and 70% health, 40 becomes 20, but the hit that first
// crosses 80% counts in full.
void GE_RevuRizaHQ::dealDamage(float damage, dmgType type, GE_BaseUnit* source) {
    if (source) source->genericSortingMetric += damage;
    if (_isDead) return;
    BattleHud::instance().flashHQDamage();
    if (dmgDampen < 1.0f && getHealthP() < 0.8f) damage *= dmgDampen;
    GE_BaseUnit::dealDamage(damage, type, source);
}

void GE_RevuRizaHQ::killUnit(GE_BaseUnit*) {
    if (_isDead) return;
    // While it can't die, a deadly blow heals it by healSpeed instead.
    if (!canDie) {
        heal(healSpeed);
        return;
    }
    logInfo(" >>> HQ died");
    _isDead = true;
    _health = 0.0f;  // whoever ends an endless battle gives up a healthy one
    const Vec3 place = object().position();
    GE_SubSys_FXManager::instance()->createShrapExplosionAt(
        place + Vec3(0.0f, 11.0f, 0.0f),
        {.count = 33, .force = 3.0f, .kind = ENUM_gibType::pinata, .smokeTrail = true});
    burn(place, 100.0f, 2.0f);
    RVSoundManager::instance()->playSoundByName("hqdeath", true, 0.75f);
    hide(baseObj);
    hide(topObj);
    // The tower is a unit of its own, so hiding the base doesn't remove it.
    if (hqTower) hqTower->destruct();
}

void GE_RevuRizaHQ::onStep() {
    GE_BaseUnit::onStep();
    if (!isOnScreen) {
        BattleHud::instance().activateHQHealthBar();
        isOnScreen = true;
    }
    if (!_isDead) return;
    // Counts in sixtieths of a second and only once dead, so the first fire comes about half a
    // second after death. Steps of 0.2 s give 12, 24, 36: the third one burns, and the surplus is
    // dropped.
    wreckFrames += RVTime::deltaTime * 60.0f;
    if (wreckFrames <= 30.0f) return;
    wreckFrames = 0.0f;
    burn(object().position(), 250.0f, 1.0f);
}
