// The strip at the lower edge of the battle's screen: the chosen unit's name and health, how hard it hits, and what it
// keeps off.
#pragma once

#include <string>

#include "framework/screens/RVSpriteString.h"

class GE_BaseUnit;

class UIO_UnitDisplayPanel : public RVBaseObject {
public:
    void createSubObjects();          // once; later calls do nothing
    void setUnit(GE_BaseUnit& unit);  // every frame while it is shown

    Ref<RVBaseObject> panelBG;

private:
    struct Resistance {
        Ref<RVBaseObject> icon;
        Ref<RVSpriteString> amount;
    };
    RVBaseObject* addIcon(std::string_view sprite);
    RVSpriteString* addText(std::string_view name, stringAlignment alignment);
    void addResistance(Resistance& resistance, std::string_view icon, float right);  // right: where the number ends
    void showName(const GE_BaseUnit& unit);
    void showWeapon(GE_BaseUnit& unit);

    Ref<RVSpriteString> unitName, unitHealth, damagePerSecond;
    Ref<RVBaseObject> healthIcon, weaponIcon;
    Resistance impact, energy, fire;

    Ref<GE_BaseUnit> shown;
    std::string shownName;
    float shownHealthBase = 0.0f;
    float secondsUntilRefresh = 0.0f;
};
