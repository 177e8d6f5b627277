// What a hero wears: it softens damage, adds health, and may give him up to three bonuses.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "framework/sprites/RVBaseObject.h"
#include "gamedata/kinds/HeroClasses.h"

class GE_BaseUnit;

enum class ENUM_armourBonusStat {
    none, moveSpeed, bonusXP, skillCooloff, skillDuration, repairRange, repairSpeed, healSpeed, damageBoost,
    attackRange, skillRadius, bonusCoins, bonusBuildMoney,
};
constexpr auto enumNames(ENUM_armourBonusStat) {
    return std::to_array<std::string_view>({"none", "moveSpeed", "bonusXP", "skillCooloff", "skillDuration",
                                            "repairRange", "repairSpeed", "healSpeed", "damageBoost", "attackRange",
                                            "skillRadius", "bonusCoins", "bonusBuildMoney"});
}

class GE_BaseArmour : public RVBaseObject {
public:
    struct Bonus {
        ENUM_armourBonusStat stat = ENUM_armourBonusStat::none;
        float value = 0.0f;
        std::string description;  // in place of the usual text
    };
    struct GrowingArmourStats {
        bool statsGrow = false;
        std::vector<Vec2> hpGrowthBonus;  // more health by the hero's level: (share of level 50, bonus), in order

        void fields(Fields& f);
    };

    // in the shop; 0 with a warning if nobody has set a price
    int calculateCoinCost() const;
    int calculateGemCost() const;

    float getHealthBonus() const;  // share of the wearer's health
    float getPhysicalMultiplier() const { return physicalMultiplier; }
    float getEnergyMultiplier() const { return energyMultiplier; }
    float getFireMultiplier() const { return fireMultiplier; }
    std::array<const Bonus*, 3> bonuses() const { return {&bonusStat1, &bonusStat2, &bonusStat3}; }

    void fields(Fields& f) override;

    Ref<GE_BaseUnit> armourOwner;
    std::string armourName = "unnamed_weapon", armourIconName, armourDescription = "it kills things.";
    ENUM_armourClass armourClass = ENUM_armourClass::assault;  // who can wear it
    float physicalMultiplier = 1.0f, energyMultiplier = 1.0f, fireMultiplier = 1.0f;  // share that gets through
    float healthBonus = 0.1f;
    bool exclusiveArmour = false;  // a present, never for sale
    GrowingArmourStats growingStats;
    Bonus bonusStat1, bonusStat2, bonusStat3;
    int coinCostOverride = -1, gemCostOverride = -1;  // -1: not set

private:
    int priceOr0(int price, std::string_view currency) const;
};
