// What the game knows about itself and about its player.
//
// The tables (towers, levels, gear, skills, names, texts) are built once at start-up from content/data and never
// change. The progress is that of the current save slot. Coins, gems, results and marks are stored as soon as they
// change; the team and the inventories when somebody calls their dataSave function.
//
// Each group below has a source file of its own.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "gamedata/GE_GameConst.h"
#include "gamedata/GE_HeroDataFile.h"
#include "gamedata/GE_HeroGear.h"
#include "gamedata/GE_LevelInfo.h"
#include "gamedata/GearInventory.h"

// Shared by the team, the hero on the battlefield and the screens that show him.
using HeroRecord = std::shared_ptr<GE_HeroDataFile>;

class Routine;
class Template;
struct XmlElement;
enum class GROUND_TEXTURE;

enum class ENUM_INPUTMODE { leftClick, RTS };

// How to make a skill; each hero who learns it gets one of his own.
struct SkillKind {
    std::string_view id;
    std::unique_ptr<GE_HeroSkill> (*make)();
};

class GE_GameData {
public:
    // start-up (StartUp.cpp)
    static Routine init();  // a table a frame, up to a progress of 100; fails with a message for the player
    static constexpr float game_version = 1.3f;
    static constexpr std::string_view game_version_string = "1.3.0";
    static const std::string& TM();                      // follows the company's name; the settings may leave it out
    static std::string withTrademark(std::string text);  // TM() in place of every "™"
    static ENUM_INPUTMODE getInputMode();
    static void setInputMode(ENUM_INPUTMODE mode);

    // save slots (SaveSlots.cpp)
    struct SlotSummary {
        bool hasData;
        int heroCoins, gems, campaignStars, endlessStars, heroes;
    };
    static SlotSummary summariseSlot(int slot);
    static void chooseSlot(int slot);   // loads its game, or begins a new one
    static void deleteSlot(int slot);   // leaves it chosen, and empty
    static void deleteOutdatedSlots();  // whose version the game can no longer read
    static void loadSlot();             // the current one's progress, in place of what is in memory
    static void clearListsAndDictionaries();

    // currencies and what they opened (Progress.cpp); sums stay within 0 and the most a player can have
    static int getNumHeroCoins();
    static void setHeroCoins(int coins);
    static void giveHeroCoins(int coins);   // ten millions at once are a mistake, and ignored
    static void spendHeroCoins(int coins);  // callers ask first whether the player can pay
    static int getNumGems();
    static void setGems(int gems);
    static void giveGems(int gems);
    static void spendGems(int gems);
    static int getTechLevel();
    static void setTechLevel(int level, bool evenIfLower);
    static int getHeroSlotsUnlocked();  // hero classes recruited so far, from class 0 on
    static void setHeroSlotsUnlocked(int count, bool evenIfLower);
    static void loadCoreValuesOnCurrentSlot();  // all of these

    // results by level name: stars, and for endless levels also the best score and wave (Progress.cpp)
    static int getCampaignLevelRecord(std::string_view level);
    static int getEndlessLevelRecord(std::string_view level);
    static int getEndlessLevelHighscore(std::string_view level);
    static int getEndlessLevelBestWave(std::string_view level);
    static void setCampaignLevelRecord(std::string_view level, int stars, bool evenIfLower = false);
    static void setEndlessLevelRecord(std::string_view level, int stars, bool evenIfLower = false);
    static void setEndlessLevelHighscore(std::string_view level, int score, bool evenIfLower = false);
    static void setEndlessLevelBestWave(std::string_view level, int wave, bool evenIfLower = false);
    static int GetLastLevelCompleted();  // place in the campaign; -1 for none
    static int getCampaignStars();       // of all levels together
    static int getEndlessStars();

    // marks of the save slot (Progress.cpp)
    static bool getWeaponNotified(std::string_view title);  // the player was told about it
    static bool getArmourNotified(std::string_view title);
    static bool getSkillNotified(ENUM_HeroClass heroClass);
    static void setWeaponNotified(std::string_view title, bool notified);
    static void setArmourNotified(std::string_view title, bool notified);
    static void setSkillNotified(ENUM_HeroClass heroClass, bool notified);
    static void resetWeaponsNotified();
    static void resetArmoursNotified();
    static void resetSkillsNotified();
    static int getFreeRevivesUsed();
    static void setFreeRevivesUsed(int count);
    static void resetFreeRevivesUsed() { setFreeRevivesUsed(0); }
    static bool getSaveFileCheated();  // false without a slot; such a game earns no achievements
    static void setSaveFileCheated(bool cheated);

    // marks of the device, whatever the slot (Progress.cpp)
    static int getDaysPlayed(std::string_view id);  // -1 at first
    static void setDaysPlayed(std::string_view id, int value);
    static int getAchievementData(std::string_view achievementID);
    static void setAchievementData(std::string_view achievementID, int value);
    static bool getAskedToReview();
    static void setAskedToReview(bool asked);
    static int getGibAmount();
    static void setGibAmount(int amount);
    static bool getEnemyDiscovered(std::string_view unitName);
    static void setEnemyDiscovered(std::string_view unitName);

    // the team: up to nine heroes by number; nobody ever leaves it (HeroTeam.cpp)
    static constexpr int largestTeam = 9;
    static const std::map<int, HeroRecord>& getHeroTeam();
    static HeroRecord createNewHero(ENUM_HeroClass heroClass, std::string_view name = {});  // not yet in the team
    static HeroRecord createRandomHero();
    static std::string generateHeroName(ENUM_HeroClass heroClass, bool unique);  // unique: not until all had their turn
    static std::string_view GetFirstAbilityName(ENUM_HeroClass heroClass);       // that every new hero has
    static void addHeroToTeam(const HeroRecord& hero);
    static HeroRecord getHerobyClass(ENUM_HeroClass heroClass);
    static HeroRecord getHeroByName(std::string_view name);
    static HeroRecord getNextTeamMember(const HeroRecord& hero);  // the first one after the last
    static HeroRecord getPrevTeamMember(const HeroRecord& hero);
    static int getNumHeroesAlive();
    static void dataSave_heroTeam();
    static void dataLoad_heroTeam();

    // Who goes into battle: numbers in the team, -1 for an empty place. The first three hired fill them.
    inline static std::array<int, 3> activeHeroSlots = {-1, -1, -1};
    static bool getTeamIndexAlreadyInUse(int teamIndex);

    // weapons and armour (HeroGear.cpp): templates by class, first tier first, and what the player owns of them
    static constexpr int defaultGearIndex = 1;
    static const std::vector<std::string>& GetWeaponList(ENUM_weaponClass weaponClass);  // empty for random
    static const std::vector<std::string>& GetArmourList(ENUM_armourClass armourClass);
    static const std::vector<std::string>& GetWeaponList(ENUM_HeroClass heroClass);
    static const std::vector<std::string>& GetArmourList(ENUM_HeroClass heroClass);
    static int GetBestWeaponTier(ENUM_weaponClass weaponClass);

    // how many tiers there are of each
    static int num_machineGuns() { return tiersOf(ENUM_weaponClass::machineGun); }
    static int num_pistols() { return tiersOf(ENUM_weaponClass::pistol); }
    static int num_rocketLaunchers() { return tiersOf(ENUM_weaponClass::rocketLauncher); }
    static int num_mortarCannons() { return tiersOf(ENUM_weaponClass::mortar); }
    static int num_heavy() { return tiersOf(ENUM_weaponClass::heavy); }
    static int num_sniperRifles() { return tiersOf(ENUM_weaponClass::sniper); }
    static int num_assaultArmour() { return tiersOf(ENUM_armourClass::assault); }
    static int num_bombardierArmour() { return tiersOf(ENUM_armourClass::bombardier); }
    static int num_engineerArmour() { return tiersOf(ENUM_armourClass::engineer); }
    static int num_rocketeerArmour() { return tiersOf(ENUM_armourClass::rocketeer); }
    static int num_reconArmour() { return tiersOf(ENUM_armourClass::recon); }
    static int num_saboteurArmour() { return tiersOf(ENUM_armourClass::saboteur); }
    static int num_scientistArmour() { return tiersOf(ENUM_armourClass::scientist); }

    static std::optional<GE_HeroWeapon> createHeroWeapon(int tier, ENUM_weaponClass weaponClass);
    static std::optional<GE_HeroArmour> createHeroArmour(int tier, ENUM_armourClass armourClass);
    static std::optional<GE_HeroWeapon> createDefaultWeaponByClass(ENUM_HeroClass heroClass);
    static std::optional<GE_HeroArmour> createDefaultArmourByClass(ENUM_HeroClass heroClass);
    static void createDefaultWeaponForHero(GE_HeroDataFile& hero);  // owned, equipped and saved
    static void createDefaultArmourForHero(GE_HeroDataFile& hero);

    // The item's number is the one it gets, or the number of the same template that the player owns already.
    static void addWeaponToInventory(GE_HeroWeapon& weapon);
    static void addArmourToInventory(GE_HeroArmour& armour);
    static const std::map<int, GE_HeroWeapon>& getWeaponInventory();
    static const std::map<int, GE_HeroArmour>& getArmourInventory();
    static GE_HeroWeapon* getWeaponByID(int id);  // none if he owns no such thing
    static GE_HeroArmour* getArmourByID(int id);
    static GE_HeroWeapon* getWeaponByPrefabName(std::string_view prefabName);
    static GE_HeroArmour* getArmourByPrefabName(std::string_view prefabName);
    static GE_HeroWeapon* getWeaponFromInventory(const GE_HeroWeapon& alike) {
        return getWeaponByPrefabName(alike.prefabName);
    }
    static GE_HeroArmour* getArmourFromInventory(const GE_HeroArmour& alike) {
        return getArmourByPrefabName(alike.prefabName);
    }
    static void purgeMissingWeapon(int id);  // if its template is gone for good
    static void purgeMissingArmour(int id);
    static void dataSave_wpnInventory();
    static void dataSave_armourInventory();
    static void dataLoad_wpnInventory();
    static void dataLoad_armourInventory();

    // skills by id (Skills.cpp)
    static void setSkillKinds(std::span<const SkillKind> kinds);  // the combat code's list, which must last
    static std::unique_ptr<GE_HeroSkill> getPassiveSkillByName(std::string_view id, bool reportUnknown);
    static std::unique_ptr<GE_HeroSkill> getActiveAbilityByName(std::string_view id, bool reportUnknown);
    static bool isActiveAbility(std::string_view id);
    static const std::vector<std::string_view>& getAbilitiesListByClass(ENUM_HeroClass heroClass);  // as shown

    // towers by id and attribute; what is missing is logged and reads as 0 or empty (TowerTable.cpp)
    static float getFloatValForTower(std::string_view tower, std::string_view attribute);
    static std::string getStringValForTower(std::string_view tower, std::string_view attribute);
    static GE_GameConst::towerArchType GetTowerAtTechLevel(int techLevel);  // that it brings; NONE if it brings none
    static std::string_view getTowerInternalName(GE_GameConst::towerArchType type);
    static GE_GameConst::towerArchType getTowerType(std::string_view tower);
    static std::string getTowerIconName(GE_GameConst::towerArchType type);  // empty for what is not a tower
    static std::string getTowerDisplayName(GE_GameConst::towerArchType type);

    // levels in the order in which they are played (Levels.cpp)
    static const std::vector<GE_LevelInfo>& getCampaignLevels();
    static const std::vector<GE_EndlessLevelInfo>& getEndlessLevels();
    static const Template* GetPlanetPrefab(GROUND_TEXTURE world);  // none if it has no planet
    inline static int currentLevelNum = 0;  // the one being played, or played last: its place in its list
    inline static bool lastLevelLost = false;
    inline static bool lastLevelEndless = false;

    // news and other texts (Bulletins.cpp); the seeded ones stay the same until new seeds are drawn
    static void GenerateNewBulletinSeeds();
    static std::string getBulletinCopy();                         // about the last mission
    static std::string getDebugBulletinCopy(int cheatIncrement);  // about one so many missions later
    static const std::string& GetRandomBulletinLoss();
    static const std::string& GetRandomBulletinExtra();
    static const std::string& GetRandomBulletinPropaganda();
    static const std::string& GetRandomFreeReviveMessage();
    static const std::string& GetRandomHeroDiedMessage();  // another one each time
    static std::string getClassDescription(ENUM_HeroClass heroClass);
    static std::string getClassEncyclopediaExtra(ENUM_HeroClass heroClass);

private:
    // steps of the start-up
    static void readHeroNames(const XmlElement& file);
    static void readTowers(const XmlElement& file);
    static void readGear(const XmlElement& file);
    static void readLevels(const XmlElement& file);
    static void readBulletins(const XmlElement& file);
    static void readHeroClassTexts(const XmlElement& file);

    static int countStoredHeroes();
    static int tiersOf(ENUM_weaponClass weaponClass) { return static_cast<int>(GetWeaponList(weaponClass).size()); }
    static int tiersOf(ENUM_armourClass armourClass) { return static_cast<int>(GetArmourList(armourClass).size()); }

    // progress in the current slot
    inline static int heroCoins = 0, numGems = 0, techLevel = 0, heroSlotsUnlocked = 0;
    inline static std::map<int, HeroRecord> heroTeam;
    inline static GearInventory<GE_HeroWeapon> weapons;
    inline static GearInventory<GE_HeroArmour> armours;
};
