/*
 * Works as a small loop driven by step(), which drops the work when the hero has a target or is
 * dying, and otherwise looks for a damaged tower or hero and, failing that, for a mine. Finding
 * something doesn't start the beam: holdOut() sets beamIsOn, and the step() after it pours repair,
 * healing or charge into what was found. When both targets are empty, step() switches beam and
 * sound off and shrinks the gun away. init() has to come first, as it fetches the gun and the
 * sound; without a gun the pose methods do nothing.
 */
#include "battle/core/heroes/HeroRepair.h"

#include <algorithm>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/heroes/GE_RepairGun.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/BattleUnits.h"
#include "battle/core/weapons/GE_LandMine.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/GE_GameConst.h"

void GE_RepairGun::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("rayExit", rayExit);
}

void HeroRepair::init() {
    sound = RVSoundManager::instance()->getSoundObjByName("repair_gun");
    gun = hero.parentSystem()->createTypedObjectFromPrefab<GE_RepairGun>(
        BruntkeepAssets::instance()->offHandTool_repairGun);
    if (!gun || !hero.handL) return;
    // The parent comes first, as the local values below count from the hand. The gun starts hidden
    // at size zero, and holdOut() makes it grow.
    gun->object().setParent(hero.handL.get(), Reparent::KeepLocalPlace);
    gun->object().setLocalPosition({});
    gun->object().setLocalRotation({});
    gun->object().setLocalScale(0.0f);
    gun->object().setActive(false);
}

void HeroRepair::destruct() {
    // The attachment has to be taken out of the sound, or it would keep a reference to him.
    // soundIsOn is true only where a sound was found, hence no test for null.
    if (soundIsOn) std::erase(sound->loopAttachments, Ref<RVBaseObject>(hero));
    if (gun) gun->destruct();
    landMines.clear();
}

void HeroRepair::step() {
    if (hero.getAggressionTarget() || hero.isDying()) {
        letGo();
    } else {
        if (repairTarget && !repairTarget->hasWeapon()) repairTarget = nullptr;  // a tower that was sold
        if (!repairTarget) seekTarget();
        if (!isRepairing() && repairGunBlackhatLevel > 0.0f) seekMine();
    }
    // pour() reads mineToCharge unchecked when there is no repairTarget, so it may run only while
    // isRepairing() holds.
    if (!isRepairing())
        beamIsOn = false;
    else if (beamIsOn)
        pour();
    playSound();
    shrinkGun();
}

void HeroRepair::letGo() {
    repairTarget = nullptr;
    mineToCharge = nullptr;
}

// whom he mends

void HeroRepair::seekTarget() {
    constexpr float interval = 1.0f;  // seconds
    sinceSearch += RVTime::deltaTime;
    if (sinceSearch <= interval) return;
    sinceSearch = 0.0f;
    // One limit serves both lists and shrinks with each find, so a hurt hero wins over a hurt
    // tower only when he is nearer.
    float nearestSquared = _repairRadius * _repairRadius;
    const auto consider = [&](const UnitList& list) {
        for (const Ref<GE_BaseUnit>& unit : list) {
            if (!unit || unit == &hero || !unit->hasLanded()) continue;
            if (unit->getHealthP() >= 1.0f || !unit->hasWeapon()) continue;
            const Vec3 way = unit->object().position() - hero.object().position();
            if (glm::dot(way, way) >= nearestSquared) continue;
            nearestSquared = glm::dot(way, way);
            repairTarget = unit;
        }
    };
    consider(BattleUnits::instance()->getTowers());
    if (repairGunMedicLevel > 0.0f) consider(BattleUnits::instance()->getHeroes());
}

void HeroRepair::addLandMineToList(GE_LandMine& mine) {
    std::erase_if(landMines, [](const Ref<GE_LandMine>& known) { return !known; });  // somebody has stepped on it
    landMines.push_back(mine);
}

void HeroRepair::seekMine() {
    float nearestSquared = _repairRadius * _repairRadius;
    for (const Ref<GE_LandMine>& mine : landMines) {
        if (!mine || mine->isFullyCharged()) continue;
        const Vec3 way = mine->object().position() - hero.object().position();
        if (glm::dot(way, way) >= nearestSquared) continue;
        nearestSquared = glm::dot(way, way);
        mineToCharge = mine;
    }
}

// the beam

void HeroRepair::pour() {
    Color color;
    Vec3 goal;
    if (repairTarget) {
        goal = repairTarget->hitPosition();
        if (GE_BaseTower* tower = repairTarget->asTower()) {
            // With 0.001 and 60 frames a second this comes to 6 percent of the tower's health per
            // second, about 17 seconds from nothing to full.
            const float share = repairSpeed * RVTime::deltaP;
            tower->repair(share, false);
            if (repairGunChainLevel > 0.0f) tower->chainRepair(repairGunChainLevel, share);
        } else if (repairTarget->asHero() && !repairTarget->isDead()) {
            repairTarget->heal(GE_GameConst::getAbilityVal_fieldMedicHealP(repairGunMedicLevel) * RVTime::deltaP);
            color = Palette::gcol_healthGreen;
        }
        // Tested after mending, so the target is dropped in the very step that fills it up; goal
        // was read before, and the beam is still drawn once more.
        if (repairTarget->getHealthP() >= 1.0f) repairTarget = nullptr;
    } else {
        goal = mineToCharge->object().position();
        color = {1.0f, 0.0f, 0.0f, 1.0f};
        if (mineToCharge->isFullyCharged())
            mineToCharge = nullptr;
        else
            mineToCharge->supercharge(repairGunBlackhatLevel);  // which counts the time itself
    }
    if (!hero.isClone) drawBeam(goal, color);
}

void HeroRepair::drawBeam(Vec3 goal, const Color& color) const {
    if (!gun || !gun->rayExit) return;
    const float width = 7.0f * Random::uniform(), start = Random::uniform(), end = Random::uniform();
    GE_SubSys_FXManager::instance()->addGradientGeometryLine(
        gun->rayExit->position(), goal, {.width = width, .to = color * start, .from = color * end, .fadeBy = 1.0f});
}

void HeroRepair::playSound() {
    // Acts only on a change; otherwise each step with the beam on would start the loop again.
    if (!sound || beamIsOn == soundIsOn) return;
    soundIsOn = beamIsOn;
    if (beamIsOn)
        RVSoundManager::instance()->startAttachedLoop(hero, *sound, 0.2f);
    else
        std::erase(sound->loopAttachments, Ref<RVBaseObject>(hero));
}

// the gun in his hand

void HeroRepair::shrinkGun() {
    if (isRepairing() || !gun || !gun->object().isActive()) return;
    // Shrinking by a twentieth never gets to zero, so below 0.1 the gun is switched off; from full
    // size that takes 45 steps.
    const Vec3 scale = gun->object().localScale() * 0.95f;
    gun->object().setLocalScale(scale);
    if (scale.x < 0.1f) gun->object().setActive(false);
}

std::optional<Vec3> HeroRepair::wayToAim() const {
    constexpr float near = 25.0f;
    if (!gun || !isRepairing()) return std::nullopt;
    const Vec3 goal = repairTarget ? repairTarget->hitPosition() : mineToCharge->object().position();
    const Vec3 hand = gun->object().position();
    // With the goal within 25 units of the hand, the way is taken from his own position instead,
    // and goal.y cancels out: for a hero at the origin and a goal at (10, 30, 0) it is (10, 0, 0),
    // which is level.
    const Vec3 way =
        goal - (glm::distance(goal, hand) > near ? hand : hero.object().position() + Vec3(0.0f, goal.y, 0.0f));
    if (glm::dot(way, way) <= 1e-10f) return std::nullopt;
    return way;
}

void HeroRepair::holdOut(bool isReady) {
    if (!gun) return;
    const RVBaseObject* target = repairTarget ? repairTarget.get() : static_cast<RVBaseObject*>(mineToCharge.get());
    if (target && glm::distance(target->object().position(), hero.object().position()) > _repairRadius) letGo();
    gun->object().setActive(true);
    const Vec3 scale = gun->object().localScale();
    // Each call closes a twentieth of the gap to full size: from zero 0.05, then 0.0975, and so
    // on.
    gun->object().setLocalScale(scale + (Vec3(1.0f) - scale) * 0.05f);
    beamIsOn = isReady;
}
