/*
 * Follows weapons and armour from their creation by tier into the player's inventory, through
 * saving and loading, and out again when a template is gone. Heroes refer to their gear by its
 * number in the inventory, so the tests watch how numbers are given, kept and freed.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "gamedata/LoadedGame.h"

using testing::ElementsAre;
using testing::Key;

namespace {

// Throws where the tier or class gives no weapon, which fails the test.
GE_HeroWeapon pistol(int tier) { return GE_GameData::createHeroWeapon(tier, ENUM_weaponClass::pistol).value(); }

TEST(Gear, TiersStopAtTheEndsOfTheList) {
    const LoadedGame game;
    const LogCapture log;
    // Tiers count from 1. A tier of 0 is raised to the first weapon and 99 lowered to the last.
    EXPECT_EQ(pistol(0).prefabName, "wpn_pistol_magnum");
    EXPECT_EQ(pistol(1).prefabName, "wpn_pistol_magnum");
    EXPECT_EQ(pistol(99).prefabName, "wpn_pistol_flux");
    EXPECT_EQ(GE_GameData::createHeroArmour(99, ENUM_armourClass::recon)->prefabName, "reconArmour_cheese");
    EXPECT_TRUE(GE_GameData::createHeroWeapon(1, ENUM_weaponClass::random));
    // A class without weapons, like a hero class of MAX below, gives an empty result.
    EXPECT_FALSE(GE_GameData::createHeroWeapon(1, ENUM_weaponClass(6)));
    EXPECT_FALSE(GE_GameData::createDefaultArmourByClass(ENUM_HeroClass::MAX));
    EXPECT_EQ(GE_GameData::createEarlybirdArmourByClass(ENUM_HeroClass::recon)->prefabName, "reconArmour_default");
}

TEST(Gear, ThePlayerOwnsOneOfEachTemplate) {
    const LoadedGame game;
    GE_GameData::chooseSlot(0);
    // The first and the last share a template. Adding writes the number into the object passed in,
    // so again ends up with the number of first and the inventory holds two entries, 0 and 1.
    GE_HeroWeapon first = pistol(1), better = pistol(2), again = pistol(1);
    GE_GameData::addWeaponToInventory(first);
    GE_GameData::addWeaponToInventory(better);
    GE_GameData::addWeaponToInventory(again);
    EXPECT_EQ(again.uniqueID, first.uniqueID);
    EXPECT_THAT(GE_GameData::getWeaponInventory(), ElementsAre(Key(0), Key(1)));

    const HeroRecord hero = GE_GameData::createNewHero(ENUM_HeroClass::saboteur, "slick tanner");
    GE_GameData::createDefaultWeaponForHero(*hero);
    GE_GameData::createDefaultArmourForHero(*hero);
    EXPECT_EQ(hero->getWeaponPrefabName(), "wpn_pistol_magnum");
    EXPECT_EQ(hero->getArmourPrefabName(), "saboteurArmour_default");
    // The owner is the first word of the hero's name.
    EXPECT_EQ(GE_GameData::getArmourByID(hero->equippedArmourID)->owner, "slick");
}

TEST(Gear, AnInventoryLosesNothingThatCanBeRead) {
    const LoadedGame game;
    const LogCapture log;
    GE_GameData::chooseSlot(0);
    // Entries are parted by ^ and hold the template, number, class and owner. The class may be a
    // number or a name. The second and third both claim 4, the fourth has a number too large for
    // an int, and the fifth has only its template.
    RVLocalStorage::setString("wpnInventory",
                              "wpn_tube_styx,9,3,boomer^wpn_pistol_flux,4,pistol,^wpn_heavy_zappa,4,5,^"
                              "wpn_sniper_eraser,99999999999,2,^wpn_mgun_ak5000");
    GE_GameData::dataLoad_wpnInventory();
    // Entries without a usable number get one after the highest that was read, 9, so the eraser
    // becomes 10.
    EXPECT_THAT(GE_GameData::getWeaponInventory(), ElementsAre(Key(4), Key(9), Key(10), Key(11)));
    EXPECT_EQ(GE_GameData::getWeaponByID(4)->prefabName, "wpn_pistol_flux")
        << "of a number given twice, the first stays";
    EXPECT_EQ(GE_GameData::getWeaponByID(9)->owner, "boomer");
    EXPECT_EQ(GE_GameData::getWeaponByID(10)->weaponClass, ENUM_weaponClass::sniper);

    GE_HeroWeapon bought = pistol(1);
    GE_GameData::addWeaponToInventory(bought);
    // The next number follows the highest in use, 11, and not the count of four.
    EXPECT_EQ(bought.uniqueID, 12);
}

TEST(Gear, ThatIsLostIsMissedByNobody) {
    const LoadedGame game;
    const LogCapture log;
    GE_GameData::chooseSlot(0);
    GE_HeroWeapon lost = pistol(3);
    // Two heroes carry the same weapon, so the purge has to reach every one who holds it.
    for (const ENUM_HeroClass heroClass : {ENUM_HeroClass::saboteur, ENUM_HeroClass::scientist}) {
        const HeroRecord hero = GE_GameData::createNewHero(heroClass);
        GE_GameData::createDefaultWeaponForHero(*hero);
        GE_GameData::addHeroToTeam(hero);
        EXPECT_TRUE(GE_GameData::buy(*hero, lost, {}));
    }
    const int number = GE_GameData::getWeaponFromInventory(lost)->uniqueID;
    GE_GameData::purgeMissingWeapon(number);
    EXPECT_TRUE(GE_GameData::getWeaponByID(number)) << "nobody says that it is gone";

    // Now the template counts as gone, and the same call takes the weapon away.
    gameDataHooks().isGearLost = [&](std::string_view name) { return name == lost.prefabName; };
    GE_GameData::purgeMissingWeapon(number);
    GE_GameData::dataSave_heroTeam();

    // Choosing the slot again reads it from storage, so what follows tests the saved state.
    GE_GameData::chooseSlot(0);
    const HeroRecord recon = GE_GameData::createNewHero(ENUM_HeroClass::recon);
    GE_GameData::createDefaultWeaponForHero(*recon);
    // Had a saved hero kept the old number, he would now be holding the recon's weapon.
    EXPECT_EQ(recon->equippedWpnID, number) << "which is free again";
    for (const auto& [place, hero] : GE_GameData::getHeroTeam())
        EXPECT_EQ(hero->getWeaponPrefabName(), "wpn_pistol_magnum");
}

}  // namespace
