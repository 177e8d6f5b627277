// Which skills the heroes of a class can learn, and in which order.
#pragma once

#include <array>
#include <string_view>

#include "gamedata/kinds/HeroClasses.h"

struct SkillTree {
    using Column = std::array<std::string_view, 4>;  // from the bottom up: each opens once the one below it is trained

    ENUM_HeroClass heroClass;
    std::array<Column, 4> columns;
};

const SkillTree* skillTreeOf(ENUM_HeroClass heroClass);  // none for what is no class
