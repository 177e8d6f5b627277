// A status effect: it rides on one unit for a while and changes what the unit does or suffers.
//
// Each kind names itself when it is added; a unit carries one of a name, and a new one takes the old one's place.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "battle/core/units/GE_BaseUnit.h"
#include "framework/sprites/RVBaseObject.h"
#include "gamedata/kinds/GE_GameConst.h"

class Template;

class GE_BaseUnitAffector {
public:
    enum class ENUM_AffectorEventType { death, updateTotalTargets, findAbnormalAggressionTarget };
    using dmgType = GE_GameConst::dmgType;

    virtual ~GE_BaseUnitAffector() = default;

    std::string affectorName = "unnamed_affector";
    int effectRank = 1;
    float effectLifespan = 0.0f;  // seconds left; below 0 the unit takes it off
    bool autoExpire = false;      // its time runs by itself

    virtual void onAffectorAdded(GE_BaseUnit& unit);
    virtual void updateAffector();  // each frame
    virtual void removeAffector();
    virtual float interceptDMG(float damage, dmgType, GE_BaseUnit* /*source*/) { return damage; }  // what gets through
    virtual void interceptEvent(ENUM_AffectorEventType) {}

    GE_BaseUnit* affectedUnit() const { return unit.get(); }

protected:
    // Floats over the unit, within the battle or on the screen over it.
    void setAffectorIcon(std::string_view sprite, bool onHud, bool isBad);
    void setAffectorIcon(const Template& icon, bool onHud);
    void scaleIcon(float scale);

    Ref<GE_BaseUnit> unit;
    Ref<RVBaseObject> visualEffect;  // goes with it

private:
    void placeIcon();

    Ref<RVBaseObject> spriteIcon, spriteBack;
    float circleRotation = 0.0f;  // degrees
    bool iconIsOnHud = false;
};

// Puts a new one on the unit; what else it is to know may be written right after.
template <class Effect>
Effect& giveEffect(GE_BaseUnit& unit, float seconds, int rank = 1) {
    auto effect = std::make_shared<Effect>();
    effect->effectLifespan = seconds;
    effect->effectRank = rank;
    unit.addAffector(effect);
    return *effect;
}
