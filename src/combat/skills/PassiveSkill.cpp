#include "combat/skills/PassiveSkill.h"

#include "combat/skills/StatLine.h"
#include "framework/tools/RVTime.h"
#include "gamedata/kinds/Product.h"

std::string PassiveSkill::getDisplayName() const {
    return kind.displayName.empty() ? GE_BasePassiveSkill::getDisplayName() : std::string(kind.displayName);
}

std::string PassiveSkill::getSkillDescription() const { return Product::withTrademark(std::string(kind.description)); }

std::vector<std::string> PassiveSkill::statsAt(int rank) const {
    std::vector<std::string> lines;
    for (const PassiveBonus& bonus : kind.bonuses) {
        if (bonus.text.empty()) continue;
        const auto shown = [&](int at) { return bonus.shown(bonus.amountAt(static_cast<float>(at))); };
        lines.push_back(StatLine{bonus.text, shown}.at(rank));
    }
    return lines;
}

void PassiveSkill::applyInitialEffect(GE_BaseHero& hero) {
    secondsSinceUse = std::numeric_limits<float>::max();  // since never
    for (const PassiveBonus& bonus : kind.bonuses) hasOnGoingEffect |= bonus.when == PassiveBonus::When::eachFrame;
    give(hero, PassiveBonus::When::once);
}

void PassiveSkill::applyOngoingEffect(GE_BaseHero& hero) {
    secondsSinceUse += RVTime::deltaTime;
    give(hero, PassiveBonus::When::eachFrame);
}

void PassiveSkill::give(GE_BaseHero& hero, PassiveBonus::When when) {
    for (const PassiveBonus& bonus : kind.bonuses)
        if (bonus.give && bonus.when == when)
            bonus.give({hero, skillRank, bonus.amountAt(static_cast<float>(skillRank)), secondsSinceUse});
}
