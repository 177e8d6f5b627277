/*
 * Alters the player's team for testing: it fills gaps, replaces everything or hands out
 * experience. The lists in memory are changed through GE_GameData first and stored afterwards.
 * Both ways of hiring end in saveTeam(), which stores gear along with heroes.
 */
#include "frontend/console/Cheats.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/kinds/GearLists.h"

namespace {

// The team screen is opened again only if it is the current one, so that it shows the new heroes
// and no other screen is left for it.
void saveTeam() {
    GE_GameData::dataSave_wpnInventory();
    GE_GameData::dataSave_armourInventory();
    GE_GameData::dataSave_heroTeam();
    const RVUIScreenBase* screen = UI_MenuSystem::instance()->getCurrentScreen();
    if (screen && screen->screenKey == "manageTeam") UI_MenuSystem::instance()->openUIScreen("manageTeam");
}

}  // namespace

void Cheats::completeTeam() {
    using enum ENUM_HeroClass;
    for (const ENUM_HeroClass heroClass : {engineer, rocketeer, assault, bombardier, recon, saboteur, scientist}) {
        // A class that has a hero is skipped, so he and his gear stay as they are.
        if (GE_GameData::getHerobyClass(heroClass)) continue;
        const HeroRecord hero = GE_GameData::createNewHero(heroClass);
        GE_GameData::createDefaultWeaponForHero(*hero);
        GE_GameData::createDefaultArmourForHero(*hero);
        GE_GameData::addHeroToTeam(hero);
    }
    saveTeam();
}

void Cheats::hireBestTeam() {
    constexpr int bestTier = 1000;  // or the last one there is
    constexpr int level = 40;
    // Both are emptied first, or the new heroes and gear would join the old.
    HeroTeam::forgetTeam();
    Armoury::forgetInventories();
    for (const HeroClass& kind : heroClasses()) {
        const HeroRecord hero = GE_GameData::createNewHero(kind.id);
        hero->xp = GE_HeroDataFile::getXpFromLevel(level) - 1;
        // If nothing could be made, the hero's equipped ID stays as createNewHero() left it.
        if (auto weapon = GE_GameData::createHeroWeapon(bestTier, kind.weapon)) {
            GE_GameData::addWeaponToInventory(*weapon);
            hero->equippedWpnID = weapon->uniqueID;
        }
        if (auto armour = GE_GameData::createHeroArmour(bestTier, kind.armour)) {
            GE_GameData::addArmourToInventory(*armour);
            hero->equippedArmourID = armour->uniqueID;
        }
        GE_GameData::addHeroToTeam(hero);
    }
    saveTeam();
}

void Cheats::giveEverybodyXP(int xp) {
    for (const auto& [number, hero] : GE_GameData::getHeroTeam()) hero->giveXP(xp);
    GE_GameData::dataSave_heroTeam();
}
