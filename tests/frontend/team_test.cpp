/*
 * Plays the team screens of a running game by touch and checks what comes of it, both in the texts
 * on the screen and in the data behind GE_GameData. A test builds a TeamGame, sets coins, gems or
 * experience straight in the data, opens a page and then touches controls by their text or object
 * name. Much of the state is static (GE_GameData, TeamErrand, Window), so what a page needs is set
 * before it opens. Tests about saving keep the device folder longer than the game and start a
 * second game on it.
 */
#include <gmock/gmock.h>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/platform/Window.h"
#include "framework/Stage.h"
#include "framework/tools/Figures.h"
#include "frontend/PlayedGame.h"
#include "frontend/base/TeamErrand.h"
#include "frontend/widgets/UIO_HeroGridCell.h"
#include "gamedata/GE_GameData.h"

using testing::ElementsAre;

namespace {

// A player with an engineer and a recon, at the screen where he looks after them.
struct TeamGame : PlayedGame {
    explicit TeamGame(const std::filesystem::path& device = {}) : PlayedGame(device) {
        waitFor("mainMenu");
        GE_GameData::chooseSlot(0);
        // A device folder that already holds a team keeps it, so a second game on the same folder
        // sees what the first one left and hires nobody again.
        if (GE_GameData::getHeroTeam().empty()) {
            hire(ENUM_HeroClass::engineer, "Hank");
            hire(ENUM_HeroClass::recon, "Iris");
        }
        // Looked up after the hiring, so that it is the engineer of the team, whether he was
        // loaded or has just been created.
        engineer = GE_GameData::getHerobyClass(ENUM_HeroClass::engineer);
    }
    // The team is saved last, when the hero already has his weapon and armour. What a test changes
    // on the returned record, such as his xp, comes after this save.
    static HeroRecord hire(ENUM_HeroClass heroClass, std::string_view name) {
        const HeroRecord hero = GE_GameData::createNewHero(heroClass, name);
        GE_GameData::addHeroToTeam(hero);
        GE_GameData::createDefaultWeaponForHero(*hero);
        GE_GameData::createDefaultArmourForHero(*hero);
        GE_GameData::dataSave_heroTeam();
        return hero;
    }
    // The class travels through TeamErrand and not through the input, so it has to be set before
    // openUIScreen. Each call sets it, and without an argument it goes back to the engineer.
    void open(std::string_view input = "", ENUM_HeroClass heroClass = ENUM_HeroClass::engineer) {
        TeamErrand::notificationClass = heroClass;
        UI_MenuSystem::instance()->openUIScreen("manageTeam", input);
        waitFor("manageTeam");
    }
    void touch(std::string_view what) {  // and waits until whatever it opens is open
        // A control that is not found is reported by its text, but the test goes on to its own
        // checks.
        EXPECT_TRUE(tap(what)) << what;
        run(40);
    }

    HeroRecord engineer;
};

TEST(Team, WhatIsBoughtTrainedAndChosenOutlivesTheGame) {
    const TestContent device, killed;
    {
        TeamGame game(device.folder());
        GE_GameData::setHeroCoins(20000);
        GE_GameData::setGems(5);
        game.engineer->xp = GE_HeroDataFile::getXpFromLevel(3);
        game.open();
        game.touch("HANK");
        game.touch("EQUIPPED WEAPON");
        game.touch("MG MK2");
        game.touch("PURCHASE");
        // The row cost 4000, and the 16000 that are left must also appear on the page, with a
        // comma.
        EXPECT_EQ(GE_GameData::getNumHeroCoins(), 20000 - 4000);
        EXPECT_TRUE(game.sees("16,000"));
        game.touch("EQUIPPED ARMOUR");
        game.touch("HARD HAT AND FRIENDS");
        game.touch("PURCHASE");
        game.touch("SKILLS");
        game.touch(" REMOTE REPAIR");
        game.touch("TRAIN");
        game.touch("TRAIN");
        // The folder is copied while the game still runs, so the copy holds just what was written
        // by then. Anything saved when the game is destroyed at the end of this block lands in the
        // first folder and cannot help the second game.
        std::filesystem::copy(device.folder(), killed.folder() / "device", std::filesystem::copy_options::recursive);
    }
    TeamGame game(killed.folder() / "device");
    // 4000 went for the weapon and 4000 for the armour, which leaves 12000. The two ranks of
    // training took no coins.
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 20000 - 4000 - 4000);
    EXPECT_EQ(game.engineer->findSkill("remoteRepair")->skillRank, 2);
    // No touch above equips the skill; training it must have put it into this place.
    EXPECT_EQ(game.engineer->equippedAbilityID_B, "remoteRepair");
    game.open("heroView");
    for (const std::string_view text : {"MG MK2", "HARD HAT AND FRIENDS", " REMOTE REPAIR"})
        EXPECT_TRUE(game.sees(text)) << text;
}

TEST(Team, NothingIsBoughtWithoutMoney) {
    TeamGame game;
    // One coin less than the MG MK2 costs.
    GE_GameData::setHeroCoins(3999);
    game.open("heroView");
    game.touch("EQUIPPED WEAPON");
    game.touch("MG MK2");
    game.touch("PURCHASE");
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 3999);
    // These are the first weapons of Hank and Iris, with nothing added.
    EXPECT_EQ(GE_GameData::getWeaponInventory().size(), 2u);
    EXPECT_TRUE(game.sees("RANGE")) << "the row has closed";
}

// What he owns costs nothing more, and only one hero's hands are full.
TEST(Team, WhatIsOwnedIsEquippedForNothing) {
    TeamGame game;
    GE_GameData::setHeroCoins(4000);
    game.open("heroView");
    // The first pass spends all 4000 coins on the MG MK2, the second goes back to the MG MK1 that
    // he had from the start. With 0 coins left, the last SELECT below can work only if a weapon he
    // owns is free.
    for (const std::string_view weapon : {"MG MK2", "MG MK1"}) {
        game.touch("EQUIPPED WEAPON");
        game.touch(weapon);
        game.touch(weapon == "MG MK2" ? "PURCHASE" : "SELECT");
        EXPECT_TRUE(game.sees(weapon));
    }
    game.touch("EQUIPPED WEAPON");
    game.touch("MG MK2");
    game.touch("SELECT");
    EXPECT_EQ(game.engineer->getWeaponPrefabName(), "wpn_mgun_MG_MK2");
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 0);
}

// The save gets pieces whose names end in "ofOld". At the next start their wearers must have the
// default gear of their class, and the start after that must find the same.
TEST(Team, GoesOnWithoutGearThatTheGameNoLongerHas) {
    const TestContent device;
    {
        TeamGame game(device.folder());
        const auto give = [](const HeroRecord& hero, auto piece, std::string_view name) {
            piece->prefabName = name;
            GE_GameData::buy(*hero, *piece, {});
        };
        const auto pistol = GE_GameData::createHeroWeapon(1, ENUM_weaponClass::pistol);
        // He buys a pistol that the game knows and then one that it does not. Afterwards he wears
        // the default magnum and not the flux, which stays among the owned weapons.
        const HeroRecord saboteur = TeamGame::hire(ENUM_HeroClass::saboteur, "Slick");
        give(saboteur, pistol, "wpn_pistol_flux");
        for (const HeroRecord& hero : {saboteur, TeamGame::hire(ENUM_HeroClass::scientist, "Ada")})
            give(hero, pistol, "wpn_pistol_ofOld");
        give(game.engineer, GE_GameData::createHeroArmour(1, ENUM_armourClass::engineer), "engineerArmour_ofOld");
        // This name is known, so the weapon has to stay in his hands while his armour is replaced.
        give(game.engineer, GE_GameData::createHeroWeapon(1, ENUM_weaponClass::machineGun), "wpn_mgun_16TC");
    }
    for (const std::string_view start : {"the first", "the next"}) {
        SCOPED_TRACE(start);
        TeamGame game(device.folder());
        // Only the first start opens the screen. The next one reads the data alone and so shows
        // that the same state comes out of the folder again.
        if (start == "the first") game.open();
        std::vector<std::string> worn, owned;
        for (const auto& [number, hero] : GE_GameData::getHeroTeam())
            worn.insert(worn.end(), {hero->getWeaponPrefabName(), hero->getArmourPrefabName()});
        EXPECT_THAT(worn, ElementsAre("wpn_mgun_16TC", "engineerArmour_default", "wpn_sniper_boltActionMk1",
                                      "reconArmour_default", "wpn_pistol_magnum", "saboteurArmour_default",
                                      "wpn_pistol_magnum", "scientistArmour_default"));
        // The unknown pistol is gone from the inventory, and the magnum is there once although two
        // heroes wear it.
        for (const auto& [number, weapon] : GE_GameData::getWeaponInventory()) owned.push_back(weapon.prefabName);
        EXPECT_THAT(owned, ElementsAre("wpn_mgun_MG_MK1", "wpn_sniper_boltActionMk1", "wpn_pistol_magnum",
                                       "wpn_pistol_flux", "wpn_mgun_16TC"));
    }
}

// His skills and his suit make more of each weapon, and none dearer.
TEST(Team, AWeaponDoesForHimWhatItsRowSays) {
    TeamGame game;
    GE_GameData::setHeroCoins(4000);
    for (int rank = 0; rank < 5; ++rank) game.engineer->addSkillBySkillName("mgAdept", 1);
    // This purchase takes no coins: the 4000 set above are all needed for the MG MK2 below, after
    // which 0 are left.
    GE_GameData::buy(*game.engineer, *GE_GameData::createHeroArmour(5, ENUM_armourClass::engineer), {});
    game.open("heroView");
    // Asks the weapon that the shown hero holds at the moment of the call, so the result changes
    // as soon as he holds another one.
    const auto damage = [] { return exactText(GE_BaseHero::_inspectedHero->weapon()->dps()); };
    const auto timesSeen = [](std::string_view text) {
        return std::ranges::count(Scene::findAll<RVSpriteString>(), text, &RVSpriteString::currentString);
    };
    const std::string ofOldOne = damage();
    EXPECT_EQ(timesSeen(ofOldOne), 1);
    game.touch("EQUIPPED WEAPON");
    EXPECT_EQ(timesSeen(ofOldOne), 2) << "on his page and in the row";
    std::vector<std::string> offered;
    // The texts are collected before the MG MK2 is touched. From then on he holds it, and its
    // damage could stand on his page whatever its row had said.
    for (const RVSpriteString* text : Scene::findAll<RVSpriteString>()) offered.push_back(text->currentString());
    game.touch("MG MK2");
    game.touch("PURCHASE");
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 0);
    // Without this check the next one would also pass if he still held the old weapon, whose
    // damage is among the collected texts too.
    EXPECT_NE(damage(), ofOldOne);
    EXPECT_THAT(offered, testing::Contains(damage()));
}

TEST(Team, AWeaponIsTriedOnWhileItsRowIsOpen) {
    TeamGame game;
    game.open("heroView");
    const auto held = [] { return GE_BaseHero::_inspectedHero->weapon()->weaponName; };
    game.touch("EQUIPPED WEAPON");
    game.touch("MG MK2");
    EXPECT_EQ(held(), "MG MK2");
    game.touch("MG MK3");
    EXPECT_EQ(held(), "MG MK3");
    // A second touch on the same row ends the trial, and he holds his own weapon again.
    game.touch("MG MK3");
    EXPECT_EQ(held(), "MG MK1");
    game.touch("MG MK2");
    // Closing the whole list while a row is open must give him back his weapon as well.
    game.touch("gameSprite_gBtnListClose");
    EXPECT_EQ(held(), "MG MK1");
    EXPECT_TRUE(game.sees("CURRENT LOADOUT"));
}

TEST(Team, WhoComesBackToLifeIsSeenBeforeTheShop) {
    TeamGame game;
    GE_GameData::setGems(0);
    GE_GameData::setHeroCoins(4000);
    TeamGame::hire(ENUM_HeroClass::assault, "Brick")->KillHero(false);
    TeamErrand::notificationWeapon = "wpn_mgun_MG_MK2";
    game.open("weaponNotification");
    game.touch("PURCHASE");
    // The coins would be enough, so it is the dead hero who holds the purchase up. After the
    // revival the same button takes all 4000.
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 4000);
    game.touch("FREE REVIVE");
    game.touch("PURCHASE");
    EXPECT_EQ(GE_GameData::getNumHeroCoins(), 0);
}

TEST(Team, ASuitIsSeenOnWhoWearsIt) {
    TeamGame game;
    // Opens the page anew at each call, so the second mesh comes from a hero who is shown after
    // the purchase.
    const auto head = [&] {
        game.open("heroView");
        return GE_BaseHero::_inspectedHero->object().find("head")->get<MeshRenderer>()->mesh;
    };
    const auto companyHelmet = head();
    GE_GameData::buy(*game.engineer, *GE_GameData::createHeroArmour(2, ENUM_armourClass::engineer), {});
    EXPECT_NE(head(), companyHelmet);
}

TEST(Team, AFingerTurnsTheHeroAndLetsGo) {
    TeamGame game;
    game.open("heroView");
    // The direction of his own z axis in the world. The dot product of two such directions is the
    // cosine of the angle between them: below 0.8 he has turned by more than about 37 degrees,
    // above 0.999 by less than 3.
    const auto facing = [] { return GE_BaseHero::_inspectedHero->object().rotation() * Vec3(0.0f, 0.0f, 1.0f); };
    const Vec3 before = facing();
    game.drag("customObj_HeroRotater", {90.0f, 0.0f});
    const Vec3 turned = facing();
    EXPECT_LT(glm::dot(before, turned), 0.8f);
    // The same movement, but begun on a text beside the rotater, must leave him as he stands.
    game.drag("CURRENT LOADOUT", {90.0f, 0.0f});
    EXPECT_GT(glm::dot(turned, facing()), 0.999f);
}

TEST(Team, SkillsAreForgottenForMedals) {
    TeamGame game;
    game.engineer->xp = GE_HeroDataFile::getXpFromLevel(10);
    for (int rank = 0; rank < 20; ++rank) game.engineer->addSkillBySkillName("mechanic", 0);
    GE_GameData::setGems(2);
    game.open("skills");
    game.touch("RESET SKILLS");
    game.touch("CANCEL");
    // The medals of the test's name are the gems of the data. Asking and cancelling costs none;
    // the reset below takes both.
    EXPECT_EQ(GE_GameData::getNumGems(), 2);
    game.touch("RESET SKILLS");
    game.touch("RESET");
    EXPECT_EQ(GE_GameData::getNumGems(), 0);
    // A reset does not leave the list empty: one skill remains, and ultratower is in the first
    // place.
    ASSERT_EQ(game.engineer->skillRanks.size(), 1u);
    EXPECT_EQ(game.engineer->equippedAbilityID_A, "ultratower");
    EXPECT_FALSE(game.sees("RESET SKILLS"));
}

TEST(Team, ASkillsNameStandsInTheMiddleHoweverSoonItIsChosen) {
    TeamGame game;
    game.open("heroView");
    // A plain tap, because touch would run 40 more frames and give the page time to settle before
    // the node is chosen.
    game.tap("SKILLS");
    game.touch("customObj_skillNode_mechanic");
    game.run(60);
    // Three levels above the "[LOCKED]" text lies the panel that also holds the title. A change in
    // this nesting breaks the lookup.
    const SceneObject& panel = *game.find("[LOCKED]")->parent()->parent()->parent();
    const auto* name = panel.find("customObj_objTitle")->get<RVSpriteString>();
    EXPECT_NEAR((name->borderLeft() + name->borderRight()) * 0.5f, panel.position().x, 1.0f);
}

TEST(Team, ASkillHasFiguresOnlyIfItsRankChangesAny) {
    TeamGame game;
    game.hire(ENUM_HeroClass::scientist, "Ada");
    game.open("skills", ENUM_HeroClass::scientist);
    // This skill is untrained and still has a heading for its figures, while CLONE below shows its
    // highest rank and no such heading.
    game.touch(" QUICK FOOT");
    EXPECT_TRUE(game.sees("CURRENT LEVEL:"));
    EXPECT_TRUE(game.sees("[UNTRAINED]"));
    game.touch(" CLONE");
    EXPECT_TRUE(game.sees("MAX RANK"));
    EXPECT_FALSE(game.sees("CURRENT LEVEL:"));
}

TEST(Team, BackLeadsToWhereThePlayerCameFrom) {
    // One text is expected for each page on the way out. From "skills" the first press shows the
    // loadout, the second the list of heroes, and the third leaves for levelSelect; with an empty
    // list the first press leaves.
    const struct {
        std::string_view input;
        std::vector<std::string_view> seen;  // after each press; the last one leaves
    } visits[] = {
        {"", {}},
        {"heroView", {"CHOOSE FROM YOUR HEROES BELOW"}},
        {"skills", {"CURRENT LOADOUT", "CHOOSE FROM YOUR HEROES BELOW"}},
        {"skillNotification", {}},
        {"weaponNotification", {}},
    };
    for (const auto& [input, seen] : visits) {
        TeamGame game;
        game.open(input);
        for (const std::string_view text : seen) {
            game.pressBack();
            game.run(60);
            EXPECT_TRUE(game.sees(text)) << input;
        }
        game.pressBack();
        EXPECT_TRUE(game.waitFor("levelSelect")) << input;
    }
}

// His line in the save was cut short, or names a class that nobody knows.
TEST(Team, WhoCannotBeReadIsLeftAlone) {
    for (const std::string_view line : {"1@Iris@recon", "1@Iris@plumber@@@0@0@0@@@"}) {
        SCOPED_TRACE(line);
        TeamGame game;
        // Slot 0 is stored under a key that ends in "slot1". Choosing the slot again makes the
        // game read the line that was put there without its knowledge.
        RVLocalStorage::setString("heroTeam_slot1", line);
        GE_GameData::chooseSlot(0);
        TeamErrand::pendingHeroSwapSlot = 2;
        for (const std::string_view input : {"", "selectingFromBriefingScreen", "editingFromBriefingScreen"}) {
            game.open(input);
            const auto cells = Scene::findAll<UIO_HeroGridCell>();
            // Stops the test if the number is wrong, since the fourth cell is used next.
            ASSERT_EQ(cells.size(), 9u);
            tapLikeAFinger(game, TeamGame::placeOf(cells[3]->object()));
            game.run(40);
            EXPECT_TRUE(game.sees("CHOOSE FROM YOUR HEROES BELOW"));
        }
    }
}

TEST(Team, ABriefingGetsTheHeroWhoIsChosen) {
    TeamGame game;
    // Heroes are numbered from 0 as they are hired: Hank 0, Iris 1, Brick 2, Boom 3. The pending
    // slot counts from 1, so slot 2 is the second place, and choosing Boom makes the squad 0, 3,
    // 2.
    for (const ENUM_HeroClass heroClass : {ENUM_HeroClass::assault, ENUM_HeroClass::rocketeer})
        TeamGame::hire(heroClass, heroClass == ENUM_HeroClass::assault ? "Brick" : "Boom");
    TeamErrand::pendingHeroSwapSlot = 2;
    game.open("selectingFromBriefingScreen");
    game.touch("HANK");  // who is in the squad
    EXPECT_EQ(game.screen(), "manageTeam");
    game.touch("BOOM");
    EXPECT_THAT(GE_GameData::activeHeroSlots, testing::ElementsAre(0, 3, 2));
    ASSERT_TRUE(game.waitFor("missionView"));
    game.touch("EDIT");
    ASSERT_TRUE(game.waitFor("manageTeam"));
    // The new layout must stay on the hero's page, and back must still lead to the briefing and
    // not to the list of heroes.
    Window::resize(1024, 768);  // which lays everything out anew
    game.run(60);
    EXPECT_TRUE(game.sees("CURRENT LOADOUT"));
    game.pressBack();
    EXPECT_TRUE(game.waitFor("missionView"));
}

TEST(Team, IsReadableOnNearlySquareScreens) {
    TeamGame game;
    // Levels count from 0 here and from 1 on the screen, so the experience of level 12 reads "LVL
    // 13".
    TeamGame::hire(ENUM_HeroClass::bombardier, "Boom")->xp = GE_HeroDataFile::getXpFromLevel(12);
    Window::resize(1024, 768);
    game.open();
    const SceneObject* classAndLevel = game.find("BOMBARDIER\nLVL 13");
    ASSERT_TRUE(classAndLevel);
    // A scale of exactly 1 means that the text was not shrunk to fit.
    EXPECT_EQ(classAndLevel->localScale().x, 1.0f);
}

}  // namespace
