// The status effects by which units hinder each other. All others stand in combat/status.
#pragma once

#include "battle/core/status/GE_BaseUnitAffector.h"

class GE_UnitAffector_Slow : public GE_BaseUnitAffector {
public:
    float slowAmount = 1.0f;  // share of its speed that is left

    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
};

// It can hardly move, forgets whom it was after, and suffers more from each hit.
class GE_UnitAffector_Cripple : public GE_BaseUnitAffector {
public:
    float crippleAmount = 0.1f;  // more damage, as a share

    void onAffectorAdded(GE_BaseUnit& carrier) override;
    void updateAffector() override;
    float interceptDMG(float damage, dmgType type, GE_BaseUnit* source) override;
};

// The same under another name, so that a unit can suffer both.
class GE_UnitAffector_Ruin : public GE_UnitAffector_Cripple {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
};

class GE_UnitAffector_Hacked : public GE_BaseUnitAffector {
public:
    void onAffectorAdded(GE_BaseUnit& carrier) override;
};
