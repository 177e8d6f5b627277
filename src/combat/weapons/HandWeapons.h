// Weapons of heroes and enemies whose shots do something that no template can say.
#pragma once

#include <vector>

#include "battle/core/units/UnitList.h"
#include "battle/core/weapons/GE_BaseWeapon.h"

// Lightning that jumps on from its target, up to five times. Its last victim is struck first, and hardest.
class GE_Weapon_Hottenschitzer : public GE_BaseWeapon {
public:
    void dischargeRound(GE_BaseUnit* target) override;
    bool takesDamageBonus() const override { return false; }
    float criticalChance() const override { return 0.0f; }

protected:
    void doWeaponFX(GE_BaseUnit* target) override;

private:
    void arcToAdditionalEnemy(int jumps, const Ref<GE_BaseUnit>& from);
    GE_BaseUnit* jumpFrom(const GE_BaseUnit& from) const;
    void drawBolt(Vec3 from, Vec3 to, float angle) const;

    float damageOfNextJump = 0.0f;
    UnitList struck;
};

// Whom it kills, takes others along.
class GE_Weapon_Eraser : public GE_BaseWeapon {
public:
    void dischargeRound(GE_BaseUnit* target) override;

private:
    void eraseAround(Vec3 place, bool inTheAir);
};

// Now and then its target slows down, or suffers more from each hit.
class GE_Weapon_Flux : public GE_BaseWeapon {
public:
    void dischargeRound(GE_BaseUnit* target) override;
    bool takesDamageBonus() const override { return false; }
    float criticalChance() const override { return 0.0f; }
};

// Throws straight ahead, with a little lift, whatever comes first out of its list.
class GE_DirectForceGrenadeLauncher : public GE_BaseWeapon {
public:
    void fields(Fields& f) override;
    void dischargeRound(GE_BaseUnit* target) override;

    float projectileVel = 15.0f, projectileVelRand = 15.0f;  // pushes of 20 units a second each
    float yVel = 0.0f, yVelRand = 5.0f;
    std::vector<const Template*> projectileList;

protected:
    const Template* usualProjectile() const override;
};

class GE_WeaponGeneric_ElectroRay : public GE_BaseWeapon {
protected:
    void doWeaponFX(GE_BaseUnit* target) override;
};
