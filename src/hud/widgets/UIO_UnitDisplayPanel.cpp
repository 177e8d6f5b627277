#include "hud/widgets/UIO_UnitDisplayPanel.h"

#include <algorithm>
#include <fmt/format.h>
#include <limits>

#include "battle/core/units/GE_BaseUnit.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/time/Time.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTools.h"
#include "frontend/widgets/DamageLook.h"
#include "gamedata/kinds/Resistance.h"

namespace {

constexpr float edge = 12.0f, gap = 12.0f;

int shownHealth(float health) { return static_cast<int>(std::clamp(health, 0.0f, 999999.0f)); }

void show(const Ref<RVSpriteString>& text, std::string_view value) {
    text->setString(value, Palette::font_subHeading, Palette::white);
}

}  // namespace

RVBaseObject* UIO_UnitDisplayPanel::addIcon(std::string_view sprite) {
    RVBaseObject* icon = uiScreen()->createSpriteNamed(sprite);
    icon->object().setParent(&object());
    icon->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    return icon;
}

RVSpriteString* UIO_UnitDisplayPanel::addText(std::string_view name, stringAlignment alignment) {
    auto* text = uiScreen()->createCustomObject<RVSpriteString>(name);
    text->alignment = alignment;
    text->object().setParent(&object());
    text->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    return text;
}

void UIO_UnitDisplayPanel::createSubObjects() {
    if (panelBG) return;
    panelBG = addIcon("gUnitDisplayBG");
    panelBG->setLz(1.0f);
    unitName = addText("unit name", stringAlignment::left);
    unitName->vertAlignment = stringVerticalAlignment::center;
    unitName->setLx(edge - panelBG->w2());
    healthIcon = addIcon("gHealthIcon");
    unitHealth = addText("healthBase", stringAlignment::left);

    addResistance(fire, "gIconFireResist", panelBG->w2() - edge);
    addResistance(energy, "gIconEnergyResist", fire.icon->lBorderLeft() - gap);
    addResistance(impact, "gIconImpactResist", energy.icon->lBorderLeft() - gap);

    damagePerSecond = addText("DPS display", stringAlignment::left);
    damagePerSecond->setString("9999", Palette::font_heading, Palette::white);  // more is drawn smaller
    damagePerSecond->setLx(impact.icon->lBorderLeft() - gap - damagePerSecond->w());
    weaponIcon = addIcon("gIconImpact");
    weaponIcon->setLx(damagePerSecond->lx() - 5.0f - weaponIcon->w2());
}

void UIO_UnitDisplayPanel::addResistance(Resistance& resistance, std::string_view icon, float right) {
    resistance.amount = addText("resistance", stringAlignment::left);  // beside its own icon, however short it is
    show(resistance.amount, "-99");                                    // the widest, which keeps its room
    resistance.amount->setLx(right - resistance.amount->w());
    resistance.icon = addIcon(icon);
    resistance.icon->setLx(resistance.amount->lx() - resistance.icon->w2() - 5.0f);
}

void UIO_UnitDisplayPanel::setUnit(GE_BaseUnit& unit) {
    constexpr float interval = 0.1f;  // seconds: figures that change faster can't be read
    secondsUntilRefresh -= Time::unscaledDelta();
    if (shown == &unit && secondsUntilRefresh > 0.0f) return;
    secondsUntilRefresh = interval;
    shown = unit;
    showName(unit);

    show(unitHealth, fmt::format("{}/{}", shownHealth(unit.getHealth()), shownHealth(unit.healthBase)));
    show(impact.amount, std::to_string(resistancePercent(unit.phys_dmg_multiplyer)));
    show(energy.amount, std::to_string(resistancePercent(unit.energy_dmg_multiplyer)));
    show(fire.amount, std::to_string(resistancePercent(unit.fire_dmg_multiplyer)));
    if (unit.hasWeapon()) showWeapon(unit);
}

// Both change as a tower becomes another one.
void UIO_UnitDisplayPanel::showName(const GE_BaseUnit& unit) {
    const std::string name = RVTools::ToUpper(unit.UnitName());
    if (name == shownName && unit.healthBase == shownHealthBase) return;
    shownName = name;
    shownHealthBase = unit.healthBase;
    constexpr float beforeIcon = 10.0f, behindIcon = 8.0f;
    // Up to the health and the weapon there is room for a short name, or for a long one in two lines.
    show(unitHealth, fmt::format("{0}/{0}", shownHealth(unit.healthBase)));  // at its widest
    const float health = beforeIcon + healthIcon->w() + behindIcon + unitHealth->w() + gap;
    const float room = weaponIcon->lBorderLeft() - health - unitName->lx();
    constexpr float size = 0.65f, sizeInTwoLines = 0.6f;
    const auto write = [&](float scale, float lineWidth) {
        unitName->clearString();
        unitName->lineWidth = lineWidth;
        unitName->setString(name, Palette::font_heading, Palette::white);
        unitName->object().setLocalScale(scale);
    };
    write(size, std::numeric_limits<float>::max());
    if (unitName->w() > room) write(sizeInTwoLines, room / sizeInTwoLines);
    healthIcon->setLx(unitName->lx() + unitName->w() + beforeIcon + healthIcon->w2());
    unitHealth->setLx(healthIcon->lBorderRight() + behindIcon);
}

void UIO_UnitDisplayPanel::showWeapon(GE_BaseUnit& unit) {
    GE_BaseWeapon& weapon = *unit.weapon();
    const DamageLook look = damageLookOf(&weapon);
    const bool hurtsOrHeals = !look.icon.empty();  // what emits shields does neither
    weaponIcon->object().setActive(hurtsOrHeals);
    damagePerSecond->object().setActive(hurtsOrHeals);
    if (!hurtsOrHeals) return;
    weaponIcon->swapSpriteDataByName(look.icon);
    damagePerSecond->setString(damageText(unit.unitDPS(), weapon.healsInsteadOfDamaging), Palette::font_heading,
                               Palette::white);
    damagePerSecond->fitInto(impact.icon->lBorderLeft() - gap - damagePerSecond->lx());
    weapon.resetLastBoostedTimePForDPSCalc();
}
