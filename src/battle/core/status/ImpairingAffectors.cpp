#include "battle/core/status/ImpairingAffectors.h"

void GE_UnitAffector_Slow::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "slow";
    autoExpire = true;
}

void GE_UnitAffector_Slow::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    if (unit->moveSpeedMultiplyer() > slowAmount) unit->setMoveSpeedMultiplyer(slowAmount);
}

void GE_UnitAffector_Cripple::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "cripple";
    autoExpire = true;
    setAffectorIcon("gSkillIconCripplingBlast", false, true);
}

void GE_UnitAffector_Cripple::updateAffector() {
    GE_BaseUnitAffector::updateAffector();
    unit->applySlow(0.001f, 0.5f);
    unit->disrupt();
}

float GE_UnitAffector_Cripple::interceptDMG(float damage, dmgType, GE_BaseUnit*) {
    return damage * (1.0f + crippleAmount);
}

void GE_UnitAffector_Ruin::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "ruin";
    autoExpire = true;
    setAffectorIcon("gSkillIconRuin", false, true);
}

void GE_UnitAffector_Hacked::onAffectorAdded(GE_BaseUnit& carrier) {
    GE_BaseUnitAffector::onAffectorAdded(carrier);
    affectorName = "hacked";
    autoExpire = true;
    carrier.forceNearTargetsRefresh();
    setAffectorIcon("gSkillIconHackWave", false, false);
}
