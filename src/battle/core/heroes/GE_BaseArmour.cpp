/*
 * Works out an armour's price and its health bonus, and ties its values to their field names.
 * Prices come straight from the overrides. The health bonus is a fixed share, to which a growing
 * armour adds a value read from a curve by its owner's level.
 */
#include "battle/core/heroes/GE_BaseArmour.h"

#include "battle/core/heroes/GE_BaseHero.h"
#include "engine/log/Log.h"
#include "engine/scene/Fields.h"
#include "gamedata/player/GE_HeroDataFile.h"

namespace {

// Straight between the points, level outside them.
float valueAt(const std::vector<Vec2>& curve, float place) {
    if (curve.empty()) return 0.0f;
    if (place <= curve.front().x) return curve.front().y;
    for (size_t index = 1; index < curve.size(); ++index) {
        const Vec2 from = curve[index - 1], to = curve[index];
        // The points must be in order. Place is then at least from.x and below to.x, so the
        // divisor is above zero even if two points share a place. Between (0.2, 0.1) and (0.6,
        // 0.3), place 0.4 gives 0.1 + 0.2 * 0.2 / 0.4 = 0.2.
        if (place < to.x) return from.y + (to.y - from.y) * (place - from.x) / (to.x - from.x);
    }
    return curve.back().y;
}

}  // namespace

int GE_BaseArmour::priceOr0(int price, std::string_view currency) const {
    // Zero is a price like any other; only a negative one counts as not set.
    if (price >= 0) return price;
    logWarning("no {} cost set for armour: {}", currency, armourName);
    return 0;
}

int GE_BaseArmour::calculateCoinCost() const { return priceOr0(coinCostOverride, "coin"); }
int GE_BaseArmour::calculateGemCost() const { return priceOr0(gemCostOverride, "gem"); }

float GE_BaseArmour::getHealthBonus() const {
    const auto* hero = dynamic_cast<const GE_BaseHero*>(armourOwner.get());
    // An armour without an owner, or whose owner is no hero or has no record, falls back to the
    // fixed share.
    if (!growingStats.statsGrow || !hero || !hero->datafile) return healthBonus;
    const float level = static_cast<float>(hero->datafile->getHeroLevel());
    // Level 24 reads the curve at 25 * 0.02 = 0.5, level 49 at its end, 1.0.
    return healthBonus + valueAt(growingStats.hpGrowthBonus, (level + 1.0f) * 0.02f);
}

void GE_BaseArmour::GrowingArmourStats::fields(Fields& f) {
    f("statsGrow", statsGrow);
    f("hpGrowthBonus", hpGrowthBonus);
}

void GE_BaseArmour::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("armourName", armourName);
    f("armourIconName", armourIconName);
    f("armourDescription", armourDescription);
    f("armourClass", armourClass);
    f("physicalMultiplier", physicalMultiplier);
    f("energyMultiplier", energyMultiplier);
    f("fireMultiplier", fireMultiplier);
    f("exclusiveArmour", exclusiveArmour);
    f("healthBonus", healthBonus);
    f("growingStats", growingStats);
    f("bonusStat1", bonusStat1.stat);
    f("bonusStat1_val", bonusStat1.value);
    f("bonusStat1_descriptionOverride", bonusStat1.description);
    f("bonusStat2", bonusStat2.stat);
    f("bonusStat2_val", bonusStat2.value);
    f("bonusStat2_descriptionOverride", bonusStat2.description);
    f("bonusStat3", bonusStat3.stat);
    f("bonusStat3_val", bonusStat3.value);
    f("bonusStat3_descriptionOverride", bonusStat3.description);
    f("coinCostOverride", coinCostOverride);
    f("gemCostOverride", gemCostOverride);
}
