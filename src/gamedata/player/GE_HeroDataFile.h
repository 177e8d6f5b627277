// The record of a hero whom the player employs: class, name, experience, gear, skills, and whether he is alive.
#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "gamedata/kinds/GE_HeroSkill.h"
#include "gamedata/kinds/HeroClasses.h"

class GE_HeroDataFile {
public:
    using Moment = std::chrono::sys_seconds;

    ENUM_HeroClass heroClass{};
    int teamIndex = -1;  // his number in the team, also while a saved one is read

    const std::string& heroName() const { return name; }
    void setHeroName(std::string_view text);  // without the characters that separate things in a saved team

    void resetHero();  // as if newly hired, but his name and class stay

    // experience, and the level that follows from it: 1 to 99
    int xp = 0;
    int xpAtStartOfMission = 0;
    void giveXP(int earned);
    int getHeroLevel() const { return getLevelFromXp(xp); }
    float calculateProgressToNextLevel() const;  // 0 to 1
    static int getLevelFromXp(int xp);
    static int getXpFromLevel(int level);  // at which the level ends; -1 for levels that have no end

    // skills, in the order in which they were learned
    std::vector<std::unique_ptr<GE_HeroSkill>> skillRanks;
    std::string equippedAbilityID_A, equippedAbilityID_B;  // names of active abilities; empty for none
    GE_HeroSkill* findSkill(std::string_view skillName) const;
    int addSkillBySkillName(std::string_view skillName, int rank);  // a known one goes up by one; gives the new rank
    GE_BaseActiveAbility* getEquippedAbilityA() const { return equippedAbility(equippedAbilityID_A); }
    GE_BaseActiveAbility* getEquippedAbilityB() const { return equippedAbility(equippedAbilityID_B); }
    static int getTotalSkillPointsByLevel(int level) { return 3 * level - 2; }
    int getNumUnspentSkillPointsByLevel(int level) const;
    int getSkillResetCost() const;  // gems; 0: he is too new for one
    int getNumUnspentSkillPoints() const { return getNumUnspentSkillPointsByLevel(getHeroLevel()); }

    // gear and looks: names of templates, "not found" without one
    int equippedWpnID = -1;
    int equippedArmourID = -1;  // -1: what his class wears by default
    std::string getWeaponPrefabName() const;
    std::string getArmourPrefabName() const;
    std::string_view getDefaultArmourPrefabName() const;
    std::string_view getPortraitSprite() const;
    bool checkWeaponClassCompatible(ENUM_weaponClass weapon) const;
    int getHeroHealth() const;

    // death and revival; the dead come back on their own after a while of real time
    int TimesDied = 0;
    bool diedDuringMission = false;  // the one that is running
    Moment timeOfRevive{};
    bool IsDead() const;
    std::chrono::seconds TimeTillRevived() const;  // negative once he is alive
    void KillHero(bool duringMission);
    void ReviveHero();
    static constexpr std::chrono::minutes GetReviveDelay() { return std::chrono::minutes(45); }
    int GetReviveCost() const;  // gems
    bool limitDeath();          // to the usual time; true if it was longer, for the clock has been changed since

    // One line of text. One that was cut short, or names no class, gives a hero who stays dead and is saved as it was
    // until somebody resets him.
    std::string serialize() const;
    void deserializeData(std::string_view line);

private:
    GE_BaseActiveAbility* equippedAbility(const std::string& skillName) const;
    void equipAbility(std::string_view skillName);
    bool readFields(const std::vector<std::string>& fields);

    std::string name;
    std::string unreadableLine;  // empty for a sound hero
};
