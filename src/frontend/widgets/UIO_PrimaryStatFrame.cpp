/*
 * Draws a unit's main figures on a bar of two pieces: damage or healing on the left one, three
 * resistances on the right one. The first InitFrame only copies the values out of a live unit, or
 * passes on none if it is undiscovered; the second does all the building, so it also serves
 * callers that have plain numbers and no unit. An absent Unit travels down to the texts, where it
 * turns into question marks.
 */
#include "frontend/widgets/UIO_PrimaryStatFrame.h"

#include <fmt/format.h>

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/widgets/DamageLook.h"
#include "gamedata/kinds/Resistance.h"

namespace {

constexpr float inFront = -5.0f;  // of the two pieces
constexpr std::string_view unknown = "???";

}  // namespace

void UIO_PrimaryStatFrame::InitFrame(const RVBaseObject& parentFrame, const GE_BaseUnit& unit, bool unitDiscovered) {
    if (!unitDiscovered) return InitFrame(parentFrame, std::nullopt);
    Unit shown{.phys_dmg_multiplyer = unit.phys_dmg_multiplyer,
               .energy_dmg_multiplyer = unit.energy_dmg_multiplyer,
               .fire_dmg_multiplyer = unit.fire_dmg_multiplyer};
    // Without a weapon the defaults stay, so the unit shows a damage of 0 and not question marks,
    // which are kept for the undiscovered.
    if (const GE_BaseWeapon* weapon = unit.weapon()) {
        shown.dps = weapon->dps();
        shown.physicalDamage = weapon->physicalDamage;
        shown.energyDamage = weapon->energyDamage;
        shown.fireDamage = weapon->fireDamage;
        shown.healsInsteadOfDamaging = weapon->healsInsteadOfDamaging;
    }
    InitFrame(parentFrame, shown);
}

void UIO_PrimaryStatFrame::InitFrame(const RVBaseObject& parentFrame, const std::optional<Unit>& unit) {
    RVBaseObject& left = *uiScreen()->createSpriteNamed("gPrimaryStatFrameLeft");
    auto& right = *uiScreen()->createCustomObject<UIO_StretchedPanel>("primaryStatsRight");
    constexpr float overlap = 1.0f;
    right.initObject("gPrimaryStatFrameRight", "",
                     parentFrame.w() - left.w() - 2.0f * uiScreen()->innerPaddingSide() + overlap, Palette::white);
    left.object().setParent(&object());
    right.object().setParent(&object());
    // Each piece is moved aside by half of the other's width, which keeps the pair centred on this
    // object to within half a unit.
    left.object().setLocalPosition({-right.w2(), 0.0f, 0.0f});
    right.object().setLocalPosition({left.lBorderRight() + right.w2() - overlap, 0.0f, 0.0f});
    setW(left.w() + right.w());
    setH(left.h());

    createDamage(left, unit);
    const auto resistance = [&](float Unit::*multiplyer) {
        return unit ? fmt::format("{}%", resistancePercent((*unit).*multiplyer)) : fmt::format("{}%", unknown);
    };
    createResistance(right, 30.0f, "gIconImpactResist", "RESIST IMPACT", resistance(&Unit::phys_dmg_multiplyer),
                     Palette::gcol_dmgImpact);
    createResistance(right, 0.0f, "gIconEnergyResist", "RESIST ENERGY", resistance(&Unit::energy_dmg_multiplyer),
                     Palette::gcol_dmgEnergy);
    createResistance(right, -30.0f, "gIconFireResist", "RESIST FIRE", resistance(&Unit::fire_dmg_multiplyer),
                     Palette::gcol_dmgFire);
}

void UIO_PrimaryStatFrame::createDamage(RVBaseObject& piece, const std::optional<Unit>& unit) {
    const auto [iconName, color] =
        unit ? damageLookOf(unit->physicalDamage, unit->energyDamage, unit->fireDamage, unit->healsInsteadOfDamaging)
             : DamageLook();
    TextLook look{.color = color, .alignment = stringAlignment::center};
    addText(piece, unit && unit->healsInsteadOfDamaging ? "HEALING" : "DAMAGE", {0.0f, piece.h2() - 22.0f}, look);
    look.font = Palette::font_heading;
    const std::string figure = unit ? damageText(unit->dps, unit->healsInsteadOfDamaging) : std::string(unknown);
    RVSpriteString& value = addText(piece, figure, {0.0f, -17.0f}, look);
    // Without an icon the value stays centred on the piece.
    if (iconName.empty()) return;

    // Icon and value are centred together.
    RVBaseObject& icon = *uiScreen()->createSpriteNamed(iconName);
    icon.object().setParent(&piece.object());
    icon.object().setLocalScale(1.33f);
    // The value moves right to make room for the icon. Its text is centred, so half its width back
    // from there is its left end, and the icon ends 2 units before that. The icon is scaled first
    // because its half width enters both positions.
    value.setLx((icon.w2() + 5.0f) * 0.5f + 2.0f);
    icon.object().setLocalPosition({value.lx() - value.stringWidth() * 0.5f - 2.0f - icon.w2(), value.ly(), inFront});
}

void UIO_PrimaryStatFrame::createResistance(RVBaseObject& piece, float y, std::string_view iconName,
                                            std::string_view label, const std::string& value, const Color& color) {
    RVBaseObject& icon = *uiScreen()->createSpriteNamed(iconName);
    icon.object().setParent(&piece.object());
    icon.object().setLocalPosition({15.0f + icon.w2() - piece.w2(), y, inFront});
    constexpr float margin = 10.0f;
    const float left = icon.lBorderRight() + margin, right = piece.w2() - margin;
    TextLook look{.font = Palette::font_body, .color = color};
    RVSpriteString& name = addText(piece, label, {left, y}, look);
    look.alignment = stringAlignment::right;
    // The value is added first, at the right margin, and the label shrinks into what it leaves. On
    // a piece 261 wide with an icon of 30 the label begins at -75.5; a value 40 wide that ends at
    // 120.5 leaves it 120.5 - 40 - 10 + 75.5 = 146.
    name.fitInto(right - addText(piece, value, {right, y}, look).w() - margin - left);
}
