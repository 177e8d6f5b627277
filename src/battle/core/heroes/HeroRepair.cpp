// The repair gun: with nobody to shoot at, a hero mends what stands near him.
#include <algorithm>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/heroes/GE_RepairGun.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/BattleUnits.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/core/weapons/GE_LandMine.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "battle/effects/MapMarkers.h"
#include "engine/math/Random.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"
#include "gamedata/kinds/GE_GameConst.h"

void GE_BaseHero::stepRepair() {
    if (_aggressionTarget || isDying()) {
        isRepairing = beamIsOn = false;
        repairTarget = nullptr;
    } else {
        if (repairTarget && !repairTarget->hasWeapon()) repairTarget = nullptr;  // a tower that was sold
        if (!repairTarget) seekRepairTarget();
        if (!repairTarget && !mineToCharge && repairGunBlackhatLevel > 0.0f) seekMineToCharge();
        isRepairing = repairTarget || mineToCharge;
        if (!isRepairing)
            beamIsOn = false;
        else if (beamIsOn)
            pourRepair();
    }
    playRepairSound();
    shrinkRepairGun();
}

void GE_BaseHero::seekRepairTarget() {
    constexpr float interval = 1.0f;  // seconds
    sinceRepairSearch += RVTime::deltaTime;
    if (sinceRepairSearch <= interval) return;
    sinceRepairSearch = 0.0f;
    float nearestSquared = _repairRadius * _repairRadius;
    const auto consider = [&](const UnitList& list) {
        for (const Ref<GE_BaseUnit>& unit : list) {
            if (!unit || unit == this || !unit->hasLanded()) continue;
            if (unit->getHealthP() >= 1.0f || !unit->hasWeapon()) continue;
            const Vec3 way = unit->object().position() - object().position();
            if (glm::dot(way, way) >= nearestSquared) continue;
            nearestSquared = glm::dot(way, way);
            repairTarget = unit;
        }
    };
    consider(BattleUnits::instance()->getTowers());
    if (repairGunMedicLevel > 0.0f) consider(BattleUnits::instance()->getHeroes());
}

void GE_BaseHero::seekMineToCharge() {
    float nearestSquared = _repairRadius * _repairRadius;
    for (const Ref<RVBaseObject>& known : landMines) {
        auto* mine = dynamic_cast<GE_LandMine*>(known.get());
        if (!mine || mine->isFullyCharged()) continue;
        const Vec3 way = mine->object().position() - object().position();
        if (glm::dot(way, way) >= nearestSquared) continue;
        nearestSquared = glm::dot(way, way);
        mineToCharge = mine;
    }
}

void GE_BaseHero::pourRepair() {
    Color color;
    Vec3 goal;
    if (repairTarget) {
        goal = repairTarget->hitPosition();
        if (GE_BaseTower* tower = repairTarget->asTower()) {
            const float share = repairSpeed * RVTime::deltaP;
            tower->repair(share, false);
            if (repairGunChainLevel > 0.0f) tower->chainRepair(repairGunChainLevel, share);
        } else if (repairTarget->asHero() && !repairTarget->isDead()) {
            repairTarget->heal(GE_GameConst::getAbilityVal_fieldMedicHealP(repairGunMedicLevel) * RVTime::deltaP);
            color = Palette::gcol_healthGreen;
        }
        if (repairTarget->getHealthP() >= 1.0f) repairTarget = nullptr;
    } else if (mineToCharge) {
        goal = mineToCharge->object().position();
        color = {1.0f, 0.0f, 0.0f, 1.0f};
        if (mineToCharge->isFullyCharged())
            mineToCharge = nullptr;
        else
            mineToCharge->supercharge(repairGunBlackhatLevel);  // which counts the time itself
    }
    if (!isClone) drawRepairBeam(goal, color);
}

void GE_BaseHero::drawRepairBeam(Vec3 goal, const Color& color) {
    if (!repairGun || !repairGun->rayExit) return;
    const float width = 7.0f * Random::uniform(), start = Random::uniform(), end = Random::uniform();
    GE_SubSys_FXManager::instance()->addGradientGeometryLine(
        repairGun->rayExit->position(), goal,
        {.width = width, .to = color * start, .from = color * end, .fadeBy = 1.0f});
}

void GE_BaseHero::playRepairSound() {
    if (!repairSound || beamIsOn == repairSoundIsOn) return;
    repairSoundIsOn = beamIsOn;
    if (beamIsOn)
        RVSoundManager::instance()->startAttachedLoop(*this, *repairSound, 0.2f);
    else
        std::erase(repairSound->loopAttachments, Ref<RVBaseObject>(this));
}

void GE_BaseHero::shrinkRepairGun() {
    if (isRepairing || !repairGun || !repairGun->object().isActive()) return;
    const Vec3 scale = repairGun->object().localScale() * 0.95f;
    repairGun->object().setLocalScale(scale);
    if (scale.x < 0.1f) repairGun->object().setActive(false);
}

// His pose while he repairs.
void GE_BaseHero::aimRepairGun() {
    if (!repairGun) return;
    const RVBaseObject* target = repairTarget ? repairTarget.get() : static_cast<RVBaseObject*>(mineToCharge.get());
    if (target) {
        const Vec3 goal = repairTarget ? repairTarget->hitPosition() : target->object().position();
        const Vec3 gun = repairGun->object().position();
        const Vec3 origin = glm::distance(goal, gun) > 25.0f ? gun : object().position() + Vec3(0.0f, goal.y, 0.0f);
        const Vec3 way = goal - origin;
        if (glm::dot(way, way) > 1e-10f) {
            const Quat wanted = lookRotation(way);
            _currentWeaponRotation = slerp(_currentWeaponRotation, wanted, aimSpeed * RVTime::deltaP);
            _aimDiffAngle = angleBetween(wanted, _currentWeaponRotation);
        }
        if (glm::distance(target->object().position(), object().position()) > _repairRadius) {
            repairTarget = nullptr;
            mineToCharge = nullptr;
        }
    }
    repairGun->object().setActive(true);
    const Vec3 scale = repairGun->object().localScale();
    repairGun->object().setLocalScale(scale + (Vec3(1.0f) - scale) * 0.05f);
    beamIsOn = topAnim && topAnim->isIn(repairHash) && _isAtTargetPosition;
}
