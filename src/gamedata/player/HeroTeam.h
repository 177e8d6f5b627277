// The heroes whom the player employs: up to nine by number; nobody ever leaves.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "gamedata/player/GE_HeroDataFile.h"

struct XmlElement;

// Shared by the team, the hero on the battlefield and the screens that show him.
using HeroRecord = std::shared_ptr<GE_HeroDataFile>;

class HeroTeam {
public:
    static constexpr int largestTeam = 9;

    // hiring
    static void readHeroNames(const XmlElement& file);                           // data/heroNames; at start-up
    static std::string generateHeroName(ENUM_HeroClass heroClass, bool unique);  // unique: not until all had their turn
    static std::string_view GetFirstAbilityName(ENUM_HeroClass heroClass);       // that every new hero has
    static HeroRecord createNewHero(ENUM_HeroClass heroClass, std::string_view name = {});  // not yet in the team
    static HeroRecord createRandomHero();
    static void addHeroToTeam(const HeroRecord& hero);

    // who is who
    static const std::map<int, HeroRecord>& getHeroTeam();
    static HeroRecord getHerobyClass(ENUM_HeroClass heroClass);
    static HeroRecord getHeroByName(std::string_view name);
    static HeroRecord getNextTeamMember(const HeroRecord& hero);  // the first one after the last
    static HeroRecord getPrevTeamMember(const HeroRecord& hero);
    static int getNumHeroesAlive();

    // Who goes into battle: numbers in the team, -1 for an empty place. The first three hired fill them.
    inline static std::array<int, 3> activeHeroSlots = {-1, -1, -1};
    static bool getTeamIndexAlreadyInUse(int teamIndex);

    // What the player pays for in gems: false, and nothing happens, if he can't or need not.
    static bool buyRevival(GE_HeroDataFile& hero);
    static bool buySkillReset(GE_HeroDataFile& hero);
    static std::vector<HeroRecord> reviveForFree();  // of who can't pay, so many that a squad can go

    // The team is stored when somebody asks for it, and all other progress with it: for good, whatever happens next.
    static void dataSave_heroTeam();
    static void dataLoad_heroTeam();
    static int countStoredHeroes();
    static void forgetTeam();  // in memory only

private:
    inline static std::map<int, HeroRecord> heroTeam;
};
