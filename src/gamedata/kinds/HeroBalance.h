// What heroes make of their weapons, as content/balance.xml has it.
#pragma once

struct XmlElement;

void readHeroBalance(const XmlElement& file);  // data/gamedata; at start-up
float heroWeaponDamage();                      // a share of what the weapon's template says
