// A unit's damage on the left, and on the right what its armour keeps off.
#pragma once

#include <optional>

#include "framework/screens/RVSpriteString.h"

class GE_BaseUnit;

class UIO_PrimaryStatFrame : public RVBaseObject {
public:
    struct Unit {
        float dps = 0.0f;
        float physicalDamage = 0.0f, energyDamage = 0.0f, fireDamage = 0.0f;  // of one hit
        bool healsInsteadOfDamaging = false;
        // The share of such damage that hurts it.
        float phys_dmg_multiplyer = 1.0f, energy_dmg_multiplyer = 1.0f, fire_dmg_multiplyer = 1.0f;
    };
    // Builds it, once, to fit into the frame. Of a unit that nobody has met yet, all figures read "???".
    void InitFrame(const RVBaseObject& parentFrame, const GE_BaseUnit& unit, bool unitDiscovered);
    void InitFrame(const RVBaseObject& parentFrame, const std::optional<Unit>& unit);

private:
    void createDamage(RVBaseObject& piece, const std::optional<Unit>& unit);
    void createResistance(RVBaseObject& piece, float y, std::string_view icon, std::string_view label,
                          const std::string& value, const Color& color);
};
