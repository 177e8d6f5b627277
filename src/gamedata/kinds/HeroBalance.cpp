/*
 * Reads the share of weapon damage that heroes deal and keeps it for later calls; it is 1 until
 * readHeroBalance succeeds.
 */
#include "gamedata/kinds/HeroBalance.h"

#include <stdexcept>

#include "engine/resources/Xml.h"

namespace {

float weaponDamage = 1.0f;

}  // namespace

void readHeroBalance(const XmlElement& file) {
    const std::vector<const XmlElement*> rows = file.all("heroes");
    // Exactly one row is accepted, as two could contradict each other.
    const auto damage = rows.size() == 1 ? parseFloat(rows.front()->attribute("weaponDamage", "")) : std::nullopt;
    if (!damage) throw std::runtime_error("data/gamedata: it doesn't say what heroes' weapons deal");
    weaponDamage = *damage;
}

float heroWeaponDamage() { return weaponDamage; }
