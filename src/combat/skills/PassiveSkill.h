// What all passive skills have in common. A row of PassiveSkills.cpp makes each of them what it is.
#pragma once

#include <limits>
#include <string_view>
#include <vector>

#include "battle/core/heroes/GE_BasePassiveSkill.h"

// A bonus at work: the amount is the one that the skill screens show.
struct PassiveUse {
    GE_BaseHero& hero;
    int rank;
    float amount;
    float& secondsSinceUse;  // for what needs a rest: it counts by itself, the bonus sets it to 0
};

struct PassiveBonus {
    enum class When { once, eachFrame };  // when he has his gear, or always before he attacks

    std::string_view text;  // with {} for the amount; empty: not shown
    float (*amountAt)(float rank);
    void (*give)(const PassiveUse& use) = nullptr;  // none: others ask the hero's record for the skill
    float (*shown)(float amount) = inPercent;
    When when = When::once;

    static float inPercent(float share) { return share * 100.0f; }
};

struct PassiveKind {
    std::string_view id;
    std::string_view description;
    int maxRank = 5, cost = 1;  // skill points a rank
    std::vector<PassiveBonus> bonuses;
    std::string_view displayName;  // empty: as its id says
};

class PassiveSkill : public GE_BasePassiveSkill {
public:
    explicit PassiveSkill(const PassiveKind& kind) : kind(kind) {}

    int getMaxRank() const override { return kind.maxRank; }
    int getSkillCost() const override { return kind.cost; }
    std::string getDisplayName() const override;
    std::string getSkillDescription() const override;

    void applyInitialEffect(GE_BaseHero& hero) override;
    void applyOngoingEffect(GE_BaseHero& hero) override;

protected:
    std::vector<std::string> statsAt(int rank) const override;

private:
    void give(GE_BaseHero& hero, PassiveBonus::When when);

    const PassiveKind& kind;
    float secondsSinceUse = std::numeric_limits<float>::max();
};
