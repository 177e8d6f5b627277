/*
 * Derives a skill's title and icon name from its key; an empty key yields the bare prefix
 * "gSkillIcon".
 */
#include "gamedata/kinds/GE_HeroSkill.h"

#include <cctype>

#include "framework/tools/RVTools.h"

std::string GE_HeroSkill::getDisplayName() const { return RVTools::ToUpperFromCamelCase(skillName); }

std::string GE_HeroSkill::getSkillIcon() const {
    std::string name = skillName;
    if (!name.empty()) name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    return "gSkillIcon" + name;
}
