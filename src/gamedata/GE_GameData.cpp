/*
 * Loads the game's tables at start-up and answers a few questions about input mode and planets.
 * init is a routine that reads one table or a few between yields, each yield carrying the progress
 * so far. A table that cannot be found ends it with an exception, whereas a wrong name among the
 * gear is only logged.
 */
#include "gamedata/GE_GameData.h"

#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/routines/Routine.h"
#include "framework/storage/GE_Settings.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/HeroBalance.h"

namespace {

XmlElement table(std::string_view path) {
    auto file = Resources::xml(path);
    if (!file) throw std::runtime_error(fmt::format("failed to find asset: {}", path));
    return std::move(*file);
}

// A misspelt piece would leave a gap in the shop.
void reportMissingGear() {
    const BruntkeepAssets* assets = BruntkeepAssets::instance();
    // Without the assets there is nothing to compare the names with, so the check is left out.
    if (!assets) return;
    for (const HeroClass& own : heroClasses()) {
        for (const std::string& name : GearLists::GetWeaponList(own.id))
            if (!assets->checkWeaponExists(name)) logError("data/gear: there is no weapon '{}'", name);
        for (const std::string& name : GearLists::GetArmourList(own.id))
            if (!assets->checkArmourExists(name)) logError("data/gear: there is no armour '{}'", name);
    }
}

}  // namespace

Routine GE_GameData::init() {
    readTrademark();
    readOldEnemyMarks();
    clearListsAndDictionaries();
    co_yield 5;
    readHeroNames(table("data/heroNames"));
    co_yield 15;
    const XmlElement numbers = table("data/gamedata");
    readTowers(numbers);
    readHeroBalance(numbers);
    co_yield 30;
    readHeroClassTexts(table("data/heroClasses"));
    co_yield 50;
    readGear(table("data/gear"));
    // Must follow readGear, which fills the lists that are checked here.
    reportMissingGear();
    co_yield 70;
    readLevels(table("data/levels"));
    co_yield 90;
    GenerateNewBulletinSeeds();
    readBulletins(table("data/bulletins"));
    co_yield 100;
}

ENUM_INPUTMODE GE_GameData::getInputMode() {
    return GE_Settings::RightClick ? ENUM_INPUTMODE::RTS : ENUM_INPUTMODE::leftClick;
}
// Changes the setting only; storing it is left to the caller.
void GE_GameData::setInputMode(ENUM_INPUTMODE mode) { GE_Settings::RightClick = mode == ENUM_INPUTMODE::RTS; }

const Template* GE_GameData::GetPlanetPrefab(GROUND_TEXTURE world) {
    const BruntkeepAssets* assets = BruntkeepAssets::instance();
    if (!assets || world == GROUND_TEXTURE::robo) return nullptr;
    const Template& planet =
        world == GROUND_TEXTURE::horror ? assets->planetPrefabHorror : assets->planetPrefabSteamcrust;
    return &planet;
}
