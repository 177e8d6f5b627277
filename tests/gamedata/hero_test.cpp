/*
 * Checks how a hero gains experience, spends skill points, dies, revives and is stored as one line
 * of text. Some tests build a GE_HeroDataFile directly, others let GE_GameData create or load one
 * once a LoadedGame stands. The saved line joins its fields with @, the skills in it with * and a
 * skill to its rank with #. The later tests feed such lines, sound and broken, to deserializeData
 * and compare what serialize gives back.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "gamedata/LoadedGame.h"

using testing::HasSubstr;

namespace {

TEST(Hero, RisesWithHisExperience) {
    // Pairs on both sides of a threshold pin it down: 1099 is still level 1 and 1100 is level 2.
    // Negative experience counts as level 1.
    const struct {
        int xp, level;
    } cases[] = {{-5, 1},     {0, 1},      {1099, 1},       {1100, 2},       {3898, 3},          {3899, 4},
                 {23098, 11}, {23099, 12}, {1'058'399, 98}, {1'058'400, 99}, {2'000'000'000, 99}};
    for (const auto& [xp, level] : cases) EXPECT_EQ(GE_HeroDataFile::getLevelFromXp(xp), level) << xp;

    GE_HeroDataFile hero;
    hero.xp = -100;
    // A loss can't leave him below zero, so -100 and -50 end at 0. From there 550 is half of the
    // 1100 that level 2 needs, hence the progress of 0.5.
    hero.giveXP(-50);
    EXPECT_EQ(hero.xp, 0);
    hero.giveXP(550);
    EXPECT_FLOAT_EQ(hero.calculateProgressToNextLevel(), 0.5f);
    // Together with the 550 he has, this is more than an int can hold, so giveXP must not wrap
    // round to a negative number, which would be level 1.
    hero.giveXP(std::numeric_limits<int>::max());
    EXPECT_EQ(hero.getHeroLevel(), 99);
    EXPECT_EQ(hero.calculateProgressToNextLevel(), 0.0f);
}

TEST(Hero, SpendsPointsOnSkillsAndEquipsTheFirstTwoAbilities) {
    const LoadedGame game;
    const LogCapture log;
    const HeroRecord hero = GE_GameData::createNewHero(ENUM_HeroClass::assault, "bubba tanner");
    EXPECT_EQ(hero->getNumUnspentSkillPoints(), 0) << "level 1 has one point, which his first ability took";
    hero->xp = 5600;  // level 5, 13 points

    EXPECT_EQ(hero->addSkillBySkillName("thickSkin", 2), 2);
    EXPECT_EQ(hero->addSkillBySkillName("thickSkin", 7), 3) << "a known skill rises by one, whatever is asked";
    hero->addSkillBySkillName("healWave", 0);
    hero->addSkillBySkillName("berserk", 1);
    // Asking for rank 0 of healWave still taught it for one point. So 1 for shockWave, 3 for
    // thickSkin, 1 for healWave and 1 for berserk leave 7. thickSkin takes no slot, and berserk
    // found both slots full.
    EXPECT_EQ(hero->getNumUnspentSkillPoints(), 13 - 1 - 3 - 1 - 1);
    EXPECT_EQ(hero->equippedAbilityID_A, "shockWave");
    EXPECT_EQ(hero->equippedAbilityID_B, "healWave");

    // The result is 1 although nothing was learned, so a caller can't recognise a misspelt name by
    // it.
    EXPECT_EQ(hero->addSkillBySkillName("autoMark", 1), 1);  // the ability is called "automark"
    EXPECT_TRUE(log.has("couldn't find skill or ability named: autoMark"));
    EXPECT_EQ(hero->findSkill("autoMark"), nullptr);
}

// A highest rank low enough to reach in one call: 9 is cut to 2, and a further point changes
// nothing.
struct TinyRankSkill : GE_HeroSkill {
    int getMaxRank() const override { return 2; }
};

TEST(Hero, NeverTrainsASkillBeyondItsHighestRank) {
    const LoadedGame game;
    GE_GameData::setSkillMaker(
        [](std::string_view) -> std::unique_ptr<GE_HeroSkill> { return std::make_unique<TinyRankSkill>(); });
    GE_HeroDataFile hero;
    EXPECT_EQ(hero.addSkillBySkillName("sneak", 9), 2);
    EXPECT_EQ(hero.addSkillBySkillName("sneak", 1), 2);
    // The maker is set by a static call and not on this hero, so it is replaced before the test
    // ends, or later heroes could be given a TinyRankSkill.
    GE_GameData::setSkillMaker([](std::string_view) -> std::unique_ptr<GE_HeroSkill> { return nullptr; });
}

TEST(Hero, DiesAndComesBack) {
    GE_HeroDataFile hero;
    EXPECT_FALSE(hero.IsDead());
    hero.KillHero(true);
    EXPECT_TRUE(hero.IsDead());
    EXPECT_EQ(hero.GetReviveCost(), 1);
    EXPECT_GT(hero.TimeTillRevived(), std::chrono::minutes(44));
    hero.ReviveHero();
    EXPECT_FALSE(hero.IsDead());
    EXPECT_EQ(hero.GetReviveCost(), 0);
    EXPECT_EQ(hero.TimesDied, 1);
}

TEST(Hero, IsNeverDeadForLongerThanADeathLasts) {
    const LoadedGame game;
    const LogCapture log;
    GE_GameData::chooseSlot(0);
    // A 64-bit count of nanoseconds since 1970 ends in 2262, so the first moment would still fit
    // into one and the second would not. Both must be cut to the length of one death.
    for (const auto moment : {"2261-12-31T00:00:00Z", "9999-12-31T00:00:00Z"}) {  // by a clock that was ahead
        RVLocalStorage::setString("heroTeam_slot0", fmt::format("0@bubba@assault@@{}@7@-1@-1@@@@1", moment));
        GE_GameData::dataLoad_heroTeam();
        const HeroRecord hero = GE_GameData::getHeroTeam().at(0);
        EXPECT_TRUE(hero->IsDead());
        EXPECT_LE(hero->TimeTillRevived(), GE_HeroDataFile::GetReviveDelay());
        EXPECT_EQ(RVLocalStorage::getString("heroTeam_slot0"), hero->serialize()) << "or each start would cost as much";
    }
    // This date lies before the start of such a count. It is long past, so he lives, and it is
    // written out again unchanged.
    GE_HeroDataFile ancient;
    ancient.deserializeData("0@bubba@assault@@1066-10-14T09:00:00Z@7@-1@-1@@@@1");
    EXPECT_FALSE(ancient.IsDead());
    EXPECT_THAT(ancient.serialize(), HasSubstr("@1066-10-14T09:00:00Z@"));
}

TEST(Hero, ComesBackFromHisSavedLine) {
    const LoadedGame game;
    // The name holds the three separators of the saved line. They are taken out, or the line would
    // be split in the wrong places when it is read.
    const HeroRecord hero = GE_GameData::createNewHero(ENUM_HeroClass::recon, "hawk@eye# *tanner");
    hero->xp = 4321;
    hero->equippedWpnID = 3;
    hero->addSkillBySkillName("sneak", 2);
    hero->addSkillBySkillName("cloak", 4);
    hero->equippedAbilityID_A = "cloak";
    hero->equippedAbilityID_B = "markEnemy";
    hero->KillHero(true);

    GE_HeroDataFile copy;
    copy.deserializeData(hero->serialize());
    EXPECT_EQ(copy.serialize(), hero->serialize());
    EXPECT_EQ(copy.heroName(), "hawkeye tanner");
    EXPECT_EQ(copy.heroClass, ENUM_HeroClass::recon);
    EXPECT_EQ(copy.xp, 4321);
    EXPECT_EQ(copy.equippedWpnID, 3);
    EXPECT_EQ(copy.findSkill("cloak")->skillRank, 4);
    EXPECT_EQ(copy.equippedAbilityID_A, "cloak");
    EXPECT_EQ(copy.timeOfRevive, hero->timeOfRevive);
    EXPECT_EQ(copy.TimesDied, 2) << "his second life";
}

TEST(Hero, AnUnreadableNumberCostsHimNothingElse) {
    const LoadedGame game;
    const LogCapture log;
    // Each broken line stands beside the sound one that it must equal once read: unreadable
    // experience becomes 0, an id too large for an int becomes -1, and an unreadable rank becomes
    // 1.
    const struct {
        std::string line, sound;
    } cases[] = {
        {"0@bubba@assault@@@lots@4@5@shockWave@@shockWave#2@3", "0@bubba@assault@@@0@4@5@shockWave@@shockWave#2@3"},
        {"0@bubba@assault@@@7@99999999999@5@@@@3", "0@bubba@assault@@@7@-1@5@@@@3"},
        {"0@bubba@assault@@@7@4@@@@sneak#high*thickSkin#3@3", "0@bubba@assault@@@7@4@-1@@@sneak#1*thickSkin#3@3"},
        {"zero@bubba@assault@@@7@4@5@@@@never", "-1@bubba@assault@@@7@4@5@@@@1"},
    };
    for (const auto& [line, sound] : cases) {
        GE_HeroDataFile hero, same;
        hero.deserializeData(line);
        same.deserializeData(sound);
        EXPECT_EQ(hero.serialize(), same.serialize());
        EXPECT_EQ(hero.heroClass, ENUM_HeroClass::assault);
        EXPECT_FALSE(hero.IsDead());
        EXPECT_TRUE(log.has("of the saved hero bubba is no number"));
    }
}

TEST(Hero, AnUnreadableLineIsKeptUntilHeIsReset) {
    const LoadedGame game;
    const LogCapture log;
    // The first line has too few fields, the second a class that doesn't exist. The class is still
    // taken over where it can be read.
    const struct {
        std::string line;
        ENUM_HeroClass heroClass;
    } cases[] = {
        {"0@bubba tanner@assault", ENUM_HeroClass::assault},
        {"0@bubba tanner@plumber@@2024-03-07T09:05:12Z@100@-1@-1@shockWave@@shockWave#1@1", ENUM_HeroClass::UNUSED},
    };
    for (const auto& [line, heroClass] : cases) {
        GE_HeroDataFile hero;
        hero.deserializeData(line);
        EXPECT_EQ(hero.heroName(), "currupt hero");
        EXPECT_EQ(hero.heroClass, heroClass);
        EXPECT_EQ(hero.GetReviveCost(), 0);
        // Reviving has no effect on such a hero, and serialize returns the line just as it was
        // read, so saving him loses nothing of it.
        hero.ReviveHero();
        EXPECT_TRUE(hero.IsDead());
        EXPECT_EQ(hero.serialize(), line);

        hero.resetHero();
        hero.giveXP(50);
        EXPECT_FALSE(hero.IsDead());
        EXPECT_THAT(hero.serialize(), HasSubstr("@50@")) << "what he does now is stored";
    }
}

TEST(Hero, ReadsLinesOfOldVersions) {
    const LoadedGame game;
    const LogCapture log;
    // The date can't be read and so doesn't keep him dead. The skill with the unknown name is
    // dropped, which leaves shockWave.
    GE_HeroDataFile old;  // eleven fields, a class by number, a date of another age
    old.deserializeData("0@bubba tanner@1@@3/7/2024 9:05:12 AM@100@-1@-1@shockWave@@shockWave#1*unheardOf#3");
    EXPECT_EQ(old.heroClass, ENUM_HeroClass::assault);
    EXPECT_FALSE(old.IsDead());
    EXPECT_EQ(old.skillRanks.size(), 1u);
}

}  // namespace
