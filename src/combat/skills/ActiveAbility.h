// What all active abilities have in common. A row of ActiveAbilities.cpp makes each of them what it is.
#pragma once

#include <string_view>
#include <vector>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "combat/skills/StatLine.h"

// One use of an ability: who, how well he knows it, and where.
struct AbilityUse {
    GE_BaseHero& hero;
    int rank;
    Vec3 location;  // on the ground under the player's finger, if the ability asks for a target
    Vec3 screen;    // under the finger
};

enum class AbilityResult {
    used,      // it cools off
    noTarget,  // the player is told, and it stays ready
    noUse,     // the same, but there is a tower
    ignored,   // it stays armed
};

struct AbilityKind {
    std::string_view id;
    std::string_view description;
    int maxRank = 5, cost = 1;                 // skill points a rank
    float cooloffSeconds = 0.0f;               // 0: the usual ones, which no armour shortens
    float (*cooloffAt)(float rank) = nullptr;  // if it depends on the rank
    std::string_view prompt;                   // asks for a target; empty: it acts at once
    std::string_view failure;                  // told when there is no target
    std::vector<StatLine> stats;
    AbilityResult (*use)(const AbilityUse& use);
};

class ActiveAbility : public GE_BaseActiveAbility {
public:
    explicit ActiveAbility(const AbilityKind& kind) : kind(kind) {}

    int getMaxRank() const override { return kind.maxRank; }
    int getSkillCost() const override { return kind.cost; }
    std::string getSkillDescription() const override;

    void init() override;
    void executeActiveEffect(Vec3 location, Vec3 screenPosition) override;

protected:
    std::vector<std::string> statsAt(int rank) const override { return linesAt(rank, kind.stats); }

private:
    const AbilityKind& kind;
};
