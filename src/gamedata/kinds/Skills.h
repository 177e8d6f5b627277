// Which skills there are, by id, and who can learn them. What they do is the combat code's, which hands in a maker.
#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "gamedata/kinds/GE_HeroSkill.h"
#include "gamedata/kinds/HeroClasses.h"

// Makes a skill by its id, or none if it knows no such; each hero who learns it gets one of his own.
using SkillMaker = std::unique_ptr<GE_HeroSkill> (*)(std::string_view id);

struct TreeSkill {
    constexpr TreeSkill(const char* id, int placeAmongAbilities = 0)
        : id(id), placeAmongAbilities(placeAmongAbilities) {}
    constexpr operator std::string_view() const { return id; }

    std::string_view id;
    int placeAmongAbilities;  // in the class's list of them, from 1 on; 0: a passive skill
};

// Four columns, each from the bottom up: a skill opens once the one below it is trained.
using SkillTree = std::array<std::array<TreeSkill, 4>, 4>;

class Skills {
public:
    static void setSkillMaker(SkillMaker maker);
    static std::unique_ptr<GE_HeroSkill> getPassiveSkillByName(std::string_view id, bool reportUnknown);
    static std::unique_ptr<GE_HeroSkill> getActiveAbilityByName(std::string_view id, bool reportUnknown);
    static bool isActiveAbility(std::string_view id);
    static std::vector<std::string_view> getAbilitiesListByClass(ENUM_HeroClass heroClass);  // as shown
    static const SkillTree* getSkillTree(ENUM_HeroClass heroClass);  // none for what is no class
};
