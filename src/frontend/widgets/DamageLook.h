// The icon and colour that stand for a weapon's damage, and its figure.
#pragma once

#include <string>
#include <string_view>

#include "engine/math/Math.h"
#include "framework/tools/Palette.h"

class GE_BaseWeapon;

struct DamageLook {
    std::string_view icon = "";  // none without damage
    Color color = Palette::white;
};

// Of several kinds of damage the rarest one shows.
DamageLook damageLookOf(float physical, float energy, float fire, bool heals = false);
DamageLook damageLookOf(const GE_BaseWeapon* weapon);
std::string damageText(float perSecond, bool heals);  // a healer's is a share of full health
