// A hero as menus show him: dressed, armed and trained as his record says, but taking part in nothing.
#pragma once

#include "battle/core/heroes/GE_BaseHero.h"
#include "engine/models/ShapeModel.h"

// He stands at his parent's place, as large as in a battle. None, with a message, for a record without a class.
// Who is no member of the team has no gear yet. A weapon that is named takes the place of his own.
GE_BaseHero* createHeroModel(RVBaseObject& parent, const HeroRecord& record, std::string_view weapon = {});

// A weapon in the hands of somebody who doesn't have it yet, with all that his skills and his suit make of it. Nobody
// sees him.
class WeaponTrial {
public:
    WeaponTrial(RVBaseObject& parent, const HeroRecord& record, std::string_view weapon) {
        const UnseenModels unseen;
        hero = createHeroModel(parent, record, weapon);
    }
    ~WeaponTrial() {
        if (hero) hero->destruct();
    }
    WeaponTrial(const WeaponTrial&) = delete;
    WeaponTrial& operator=(const WeaponTrial&) = delete;

    const GE_BaseWeapon* weapon() const { return hero ? hero->weapon() : nullptr; }

private:
    Ref<GE_BaseHero> hero;
};

// Stands him there, half turned to the player, and so large with all that he has on his head. The place is within his
// parent.
void poseHeroModel(GE_BaseHero& hero, Vec3 feet, float height);
