// The status effects that skills, towers and forces give. Those by which units merely hinder each other stand in
// battle/core/status/ImpairingAffectors.h.
#pragma once

#include "battle/core/status/GE_BaseUnitAffector.h"

// helps its carrier

class GE_UnitAffector_DMGBoost : public GE_BaseUnitAffector {
public:
    float boostAmount = 0.0f;  // more damage, as a share

    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
};

// Fires and moves faster.
class GE_UnitAffector_Berserk : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
};

// Nothing gets through.
class GE_UnitAffector_BasicShield : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
    float interceptDMG(float damage, dmgType type, GE_BaseUnit* source) override;
};

// Half of it gets through, and more than that comes back.
class GE_UnitAffector_FluxReversalShield : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
    float interceptDMG(float damage, dmgType type, GE_BaseUnit* source) override;
};

// Whom he attacks can hurt him less.
class GE_UnitAffector_FrontLine : public GE_BaseUnitAffector {
public:
    float dmgReduction = 1.0f;  // share that is kept off

    void onAffectorAdded(GE_BaseUnit& carrier) override;
    float interceptDMG(float damage, dmgType type, GE_BaseUnit* source) override;
};

// Each hit makes his weapon a little stronger, for the rest of the battle.
class GE_UnitAffector_Ouroboros : public GE_BaseUnitAffector {
public:
    float dmgAbsorbP = 0.0f;

    void onAffectorAdded(GE_BaseUnit& carrier) override;
    float interceptDMG(float damage, dmgType type, GE_BaseUnit* source) override;

private:
    float absorbed = 0.0f;
};

// Marks whomever he attacks.
class GE_UnitAffector_AutoMark : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
};

// Goes out with a bang.
class GE_UnitAffector_Unstable : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void interceptEvent(ENUM_AffectorEventType event) override;
};

// harms it

// Seen by all, stealth or not, and homing weapons reach it from anywhere.
class GE_UnitAffector_Mark : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;

private:
    float iconScale = 0.01f;
};

class GE_UnitAffector_Sabotage : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
};
