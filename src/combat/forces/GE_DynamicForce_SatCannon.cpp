/*
 * Drops one shot after another on a given list of units until its life span is over or the list is
 * empty. A shot goes through three stages: a target is chosen, the strike object falls from the
 * sky, and the impact deals the damage. The _striking flag joins them: while it is set, the shot
 * timer rests and the cannon is not destroyed, so a shot under way is finished.
 */
#include "combat/forces/GE_DynamicForce_SatCannon.h"

#include <algorithm>
#include <cmath>

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/field/BattleField.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_DynamicForce_SatCannon::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("strikeObj", strikeObj);
    f("groundObj", groundObj);
    f("trailLine", trailLine);
}

void GE_DynamicForce_SatCannon::setTargetUnits(const UnitList& targets) {
    _targetUnits = targets;
    // Until the first target is chosen, the ground object is drawn to the cannon's own place.
    _strikeLocation = object().position();
    const MeshRenderer* beam = trailLine ? trailLine->get<MeshRenderer>() : nullptr;
    if (!beam || !beam->mesh) return;
    _trailColorsOriginal.assign(beam->mesh->colors().begin(), beam->mesh->colors().end());
    _trailColorsCurrent = _trailColorsOriginal;
}

void GE_DynamicForce_SatCannon::onStep() {
    RVBaseObject::onStep();
    if (_targetUnits.empty())
        lifeSpan = -1.0f;
    else if (!_striking && (shotTimer -= RVTime::deltaTime) < 0.0f)
        chooseTarget();
    showBeam();
    if (_striking) fallOn();
    lifeSpan -= RVTime::deltaTime;
    if (lifeSpan < 0.0f && !_striking) destruct();
}

void GE_DynamicForce_SatCannon::chooseTarget() {
    constexpr float skyHeight = 2000.0f;
    // Erasing may have left the index past the end. The list must not be empty here, which onStep
    // checks before calling.
    _targetIndex = std::min(_targetIndex, _targetUnits.size() - 1);
    _currentTarget = _targetUnits[_targetIndex];
    // The shot timer is still below zero at this point, so no new wait comes in between.
    if (!_currentTarget) {  // dead; the next frame tries another one
        _targetUnits.erase(_targetUnits.begin() + static_cast<std::ptrdiff_t>(_targetIndex));
        return;
    }
    const Vec3 ground = _currentTarget->groundPosition;
    // The place is fixed now: explosion and ground object stay there, though the damage goes to
    // the target even if it has moved on.
    _strikeLocation = ground + Vec3(0.0f, 10.0f, 0.0f);
    _striking = true;
    // Counts down only after the impact, so it is the pause between shots.
    shotTimer = Random::between(0.165f, 0.215f);
    _targetIndex = static_cast<size_t>(RVTools::randomIndex(_targetUnits.size()));
    if (!strikeObj) return;
    strikeObj->setPosition(ground + Vec3(0.0f, skyHeight, 0.0f));
    strikeObj->setActive(true);
}

void GE_DynamicForce_SatCannon::fallOn() {
    constexpr float speed = 250.0f, impactHeight = 100.0f;  // units a frame
    // Over ground at height 0 the fall from 2000 takes 8 frames at a deltaP of 1. Without a strike
    // object the impact comes in the frame of the choice.
    if (strikeObj) {
        strikeObj->setPosition(strikeObj->position() - Vec3(0.0f, speed * RVTime::deltaP, 0.0f));
        if (strikeObj->position().y >= impactHeight) return;
        strikeObj->setActive(false);
    }
    strike();
}

void GE_DynamicForce_SatCannon::strike() {
    using dmgType = GE_GameConst::dmgType;
    _striking = false;
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(_strikeLocation, 0.8f, assets.mat_electro,
                                                               assets.fx_particleExplosionElectro);
    RVSoundManager::instance()->playSoundByName("satcannon", true, 0.2f);
    BattleField::instance()->shakeCamera(Random::between(10.0f, 30.0f));
    const auto hit = [&](float damage, dmgType type) {
        // Tested again for each of the three hits, 7400 in all before any reduction, as an earlier
        // one may have ended the target.
        if (_currentTarget) _currentTarget->dealDamage(damage, type, nullptr);
    };
    hit(3100.0f, dmgType::physical);
    hit(2300.0f, dmgType::energy);
    hit(2000.0f, dmgType::fire);
}

void GE_DynamicForce_SatCannon::showBeam() {
    constexpr float slide = 0.15f, spin = 5.0f;  // a frame; degrees
    if (groundObj) {
        const Vec3 place = groundObj->position();
        groundObj->setPosition(place + (_strikeLocation - place) * std::min(slide * RVTime::deltaP, 1.0f));
        groundObj->setLocalRotation(groundObj->localRotation() * fromEuler({0.0f, spin * RVTime::deltaP, 0.0f}));
    }
    // Full while a shot falls, then 0.9 of it a frame. The power makes this independent of the
    // frame rate: a deltaP of 2 gives 0.81.
    _lineFade = _striking ? 1.0f : _lineFade * std::pow(0.9f, RVTime::deltaP);
    MeshRenderer* beam = trailLine ? trailLine->get<MeshRenderer>() : nullptr;
    if (!beam || !beam->mesh) return;
    if (strikeObj) trailLine->setPosition(strikeObj->position());
    // Worked out from the original colors, so the fade is not applied twice.
    for (size_t corner = 0; corner < _trailColorsOriginal.size(); ++corner)
        _trailColorsCurrent[corner] = _trailColorsOriginal[corner] * (_lineFade * 0.5f);
    RVMeshUtil::ownMesh(*beam).setColors(_trailColorsCurrent);
}
