// All active abilities of the seven hero classes, by id.
#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "combat/skills/ActiveAbility.h"

std::span<const AbilityKind> abilityKinds();
std::unique_ptr<GE_HeroSkill> makeActiveAbility(std::string_view id);  // none if there is no such
