// One skill of one hero: its name, its rank, and what the skill screens say about it.
//
// The hero's record owns its skills for as long as he is employed, and lends them to him for a battle. What a skill
// does there is up to the two kinds of it, active abilities and passive skills.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Ref.h"

class GE_BaseActiveAbility;

class GE_HeroSkill : public Referable {
public:
    GE_HeroSkill() = default;
    virtual ~GE_HeroSkill() = default;

    std::string skillName;  // its key, such as "shockWave"
    int skillRank = 0;      // 0: untrained

    virtual GE_BaseActiveAbility* asActiveAbility() { return nullptr; }  // none for a passive skill
    bool getIsActive() { return asActiveAbility() != nullptr; }

    virtual int getMaxRank() const { return 5; }
    virtual int getSkillCost() const { return 1; }  // skill points for a rank

    virtual std::string getDisplayName() const;  // "SHOCK WAVE"
    std::string getSkillIcon() const;            // "gSkillIconShockWave"
    virtual std::string getSkillDescription() const { return "### description missing"; }
    std::vector<std::string> getStatsListCurrent() const { return statsAt(skillRank); }
    std::vector<std::string> getStatsListNext() const { return statsAt(skillRank + 1); }

protected:
    virtual std::vector<std::string> statsAt(int /*rank*/) const { return {"", ""}; }
};
