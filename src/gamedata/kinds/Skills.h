// Which skills there are, by id. What they do is the combat code's, which hands in a maker for each.
#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "gamedata/kinds/GE_HeroSkill.h"
#include "gamedata/kinds/HeroClasses.h"

// How to make a skill; each hero who learns it gets one of his own.
struct SkillKind {
    std::string_view id;
    std::unique_ptr<GE_HeroSkill> (*make)();
};

class Skills {
public:
    static void setSkillKinds(std::span<const SkillKind> kinds);  // the combat code's list, which must last
    static std::unique_ptr<GE_HeroSkill> getPassiveSkillByName(std::string_view id, bool reportUnknown);
    static std::unique_ptr<GE_HeroSkill> getActiveAbilityByName(std::string_view id, bool reportUnknown);
    static bool isActiveAbility(std::string_view id);
    static const std::vector<std::string_view>& getAbilitiesListByClass(ENUM_HeroClass heroClass);  // as shown
};
