// All passive skills that heroes can learn, by id.
#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "combat/skills/PassiveSkill.h"

std::span<const PassiveKind> passiveKinds();
std::unique_ptr<GE_HeroSkill> makePassiveSkill(std::string_view id);  // none if there is no such
