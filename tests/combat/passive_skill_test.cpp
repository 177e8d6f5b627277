/*
 * Holds the passive skills to their own texts. Each row of a table names a skill, a way to measure
 * its effect, and how the figure in the text should change that measurement. The main test
 * measures a hero without the skill, clears the range, measures one who has it, and compares the
 * difference with the printed figure. Since one range serves for the whole table, a measurement
 * must leave behind nothing that clear() doesn't remove. Further tests pin some texts word for
 * word and follow single skills over a longer time.
 */
#include <cstdlib>
#include <gtest/gtest.h>

#include "battle/core/weapons/GE_LandMine.h"
#include "combat/ShootingRange.h"
#include "combat/skills/PassiveSkills.h"

namespace {

using dmgType = GE_GameConst::dmgType;

// A hero alone on the range, and what one can find out about him.
struct Trial : ShootingRange {
    // Rank 0 gives a hero without the skill, the baseline of a comparison. The skill goes into the
    // record before he is built. His chance of critical hits is moved into the field critical and
    // set to zero on the weapon, so his hits don't vary by luck while measurements of the chance
    // itself can still read it.
    GE_BaseHero& deploy(ENUM_HeroClass kind, std::string_view weapon, std::string_view skill, int rank) {
        const HeroRecord record = recruit(kind, {.weapon = weapon});
        if (rank > 0) record->addSkillBySkillName(skill, rank);
        hero = ShootingRange::build(record);
        if (hero->weapon()) critical = std::exchange(hero->weapon()->criticlChance, 0.0f);
        return *hero;
    }
    void clear() {
        // The loop walks a copy, because destroying enemies may change the list that the units
        // keep.
        for (const Ref<GE_BaseUnit>& enemy : UnitList(units().getEnemies())) enemy->destruct();
        for (GE_BaseHero* unit : heroes()) unit->destruct();
        if (site->hasInstallation()) site->sell();
        // Two frames let the removal take effect before the next hero arrives.
        run(2);
    }
    static std::vector<GE_BaseHero*> heroes() { return Scene::root().getAllBelow<GE_BaseHero>(); }  // clones, too

    GE_BaseEnemy& attackerOfHQ(float distance) {
        GE_BaseEnemy& enemy = dummy({.distance = distance});
        enemy.setHQMode();
        return enemy;
    }
    GE_BaseTower& damagedTower() {
        GE_BaseTower& tower = ShootingRange::build("gatling");
        tower.setCurrentHealth(tower.healthBase * 0.1f);
        return tower;
    }
    // The goal is 600 away, so he is still walking when this returns. The measurements that call
    // it depend on that.
    void walk() {
        hero->setTargetPosition(hero->object().position() + Vec3(600.0f, 0.0f, 0.0f));
        runSeconds(1.0f);
    }

    // damage of his first hit
    float hit(GE_BaseEnemy& enemy) {
        // Going frame by frame stops at the first damage, before a second hit can add to it. After
        // 600 frames without any, the result is 0.
        for (int frames = 0; frames < 600 && damageOf(enemy) <= 0.0f; ++frames) run(1);
        return damageOf(enemy);
    }
    float hit() { return hit(dummy({.distance = 200.0f})); }
    // what he loses by a hit of 100
    float loss(dmgType type, GE_BaseUnit* source = nullptr) {
        // Returns what he really lost: with 10 points of protection, 90. He needs enough health
        // for the hit, or the loss may say more about his health than about his protection.
        const float before = hero->getHealth();
        hero->dealDamage(100.0f, type, source);
        return before - hero->getHealth();
    }

    Ref<GE_BaseHero> hero;
    float critical = 0.0f;
};

using enum ENUM_HeroClass;

// How the figure that the skill screens show has to show in battle.
enum class Change { none, more, less, times, plus, minus, is };  // more and less: by so many percent

// One row of the table. A row that gives only skill, change and measurement is tried on an
// engineer with his usual weapon, against the first line of the text, at rank 5.
struct Case {
    const char* skill;
    Change change;
    // Called once without and once with the skill, each time on a range that has just been
    // cleared. It has to do the same both times, since any other difference would be taken for the
    // skill's.
    float (*measure)(Trial& trial);
    ENUM_HeroClass kind = engineer;
    const char* weapon = "";
    // Index of the text line that holds the figure. Where the text has no such line, the figure
    // counts as 1, which suits measurements that answer yes or no with 1 or 0.
    size_t line = 0;
    int rank = 5;
};

// With 200 before and 15 shown, more gives 230, less 170, plus 215 and minus 185. The default is
// Change::is, where the measurement has to equal the figure whatever it was before.
float expected(Change change, float before, float shown) {
    switch (change) {
        case Change::none: return before;
        case Change::more: return before * (1.0f + shown / 100.0f);
        case Change::less: return before * (1.0f - shown / 100.0f);
        case Change::times: return before * shown;
        case Change::plus: return before + shown;
        case Change::minus: return before - shown;
        default: return shown;
    }
}

// Reads the first number in a line and ignores a sign before it: "critical chance +4%" gives 4,
// "Crit chance * 1.075" gives 1.075. The direction comes from the row's Change instead. A line
// without digits gives 0.
float figureIn(const std::string& line) {
    const size_t start = line.find_first_of("0123456789");
    return start == std::string::npos ? 0.0f : std::strtof(line.c_str() + start, nullptr);
}

float firstHit(Trial& trial) { return trial.hit(); }
float weaponRange(Trial& trial) { return trial.hero->weapon()->range; }
float reloadTime(Trial& trial) { return trial.hero->weapon()->reloadTime; }
float criticalChance(Trial& trial) { return trial.critical; }

const Case cases[] = {
    {"bombWhisperer", Change::more, firstHit},
    {"bombWhisperer", Change::plus, [](Trial& trial) { return trial.hero->weapon()->AOEBonus * 100.0f; }, bombardier,
     "", 1},
    {"mgAdept", Change::more, firstHit},
    {"mgAdept", Change::less, reloadTime, engineer, "", 1},
    {"mgAdept", Change::none, firstHit, assault},
    {"advRocketry1", Change::more, firstHit},
    {"advRocketry2", Change::more, weaponRange, rocketeer},
    {"pistolGenius", Change::more, firstHit, saboteur},
    {"pistolGenius", Change::times, criticalChance, saboteur, "", 1},
    {"pistolGenius", Change::plus, [](Trial& trial) { return trial.hero->weapon()->roundsPerSec; }, saboteur, "", 2},
    {"deadshot", Change::times, criticalChance, recon},
    {"sharpShooter", Change::times, criticalChance, scientist},
    {"currentMaster", Change::more, firstHit, assault},
    {"currentMaster", Change::plus, [](Trial& trial) { return trial.critical * 100.0f; }, assault, "", 1, 6},
    {"energyAdept", Change::more, firstHit, assault},
    {"fireAdept", Change::more, firstHit, engineer, "wpn_mgun_crucifixer"},
    {"impactAdept", Change::more, firstHit},
    {"farSight", Change::more, weaponRange},
    {"reloadAdept", Change::less, reloadTime},
    {"pointBlank", Change::more, [](Trial& trial) { return trial.hit(trial.dummy({.distance = 10.0f})); }},
    {"antiAir", Change::more, [](Trial& trial) { return trial.hit(trial.dummy({.inTheAir = true})); }},
    {"incendiaryGibs", Change::is, [](Trial& trial) { return trial.hero->weapon()->explosiveGibs; }},

    {"vengeance", Change::more,
     [](Trial& trial) {
         // The skill is tried with almost no health left. The baseline is taken in the same state,
         // so only the skill can make the difference.
         trial.hero->setCurrentHealth(1.0f);
         return trial.hit();
     }},
    {"nowhereToRun", Change::more,
     [](Trial& trial) {
         GE_BaseEnemy& enemy = trial.dummy({.distance = 200.0f});
         // The slowing lasts 60 seconds, far longer than hit() waits, so it can't run out before
         // the shot lands.
         enemy.applySlow(0.5f, 60.0f);
         return trial.hit(enemy);
     }},
    {"hqDefender", Change::more, [](Trial& trial) { return trial.hit(trial.attackerOfHQ(200.0f)); }},
    {"backstab", Change::more,
     [](Trial& trial) {
         GE_BaseEnemy& enemy = trial.dummy({.distance = 200.0f});
         // He looks along the line from the hero to himself, and so turns his back to the hero.
         enemy.setCurrentTurnRotation(lookRotation(enemy.object().position() - trial.hero->object().position()));
         return trial.hit(enemy);
     }},
    {"sabotage", Change::minus,
     [](Trial& trial) {
         GE_BaseEnemy& enemy = trial.dummy({.distance = 200.0f});
         trial.hit(enemy);
         // The effect is read two frames after the hit. It is negative, so a bonus of -0.05
         // becomes -5 and matches a text that shows 5, with a baseline of 0.
         trial.run(2);
         return enemy.arbitraryDynamicDMGBonusMultipier * 100.0f;
     },
     saboteur},
    {"hqGuideAssist", Change::plus,
     [](Trial& trial) {
         // At 2500 he is far off, and the answer is 1 only if the hero targets him all the same.
         trial.attackerOfHQ(2500.0f);
         trial.runSeconds(2.0f);
         return trial.hero->getAggressionTarget() ? 1.0f : 0.0f;
     },
     rocketeer},
    {"gotBack", Change::plus,
     [](Trial& trial) {
         // A second hero joins in this measurement, so the one with the skill is kept under a name
         // of his own.
         const Ref<GE_BaseHero> rocketeer = trial.hero;
         GE_BaseEnemy& enemy = trial.dummy({.distance = 2500.0f});
         // The field hero hides the range's method of the same name, so the base class has to be
         // named.
         GE_BaseHero& friendInNeed = trial.ShootingRange::hero(assault);
         friendInNeed.GE_BaseUnit::setPosition(enemy.object().position());
         for (int frames = 0; frames < 60 && !rocketeer->getAggressionTarget(); ++frames) {
             // Set again before each frame, in case the enemy turns to somebody else by himself.
             // The loop ends early once the rocketeer has a target.
             enemy.setAggressionTarget(&friendInNeed);
             trial.run(1);
         }
         return rocketeer->getAggressionTarget() ? 1.0f : 0.0f;
     },
     rocketeer},

    {"thickSkin", Change::minus, [](Trial& trial) { return trial.loss(dmgType::physical); }},
    {"fireproof", Change::minus, [](Trial& trial) { return trial.loss(dmgType::fire); }},
    {"surgeArrest", Change::minus, [](Trial& trial) { return trial.loss(dmgType::energy); }},
    {"bulletVest", Change::minus, [](Trial& trial) { return trial.loss(dmgType::physical); }},
    {"flameVest", Change::minus, [](Trial& trial) { return trial.loss(dmgType::fire); }},
    {"shockVest", Change::minus, [](Trial& trial) { return trial.loss(dmgType::energy); }},
    {"frontLine", Change::less,
     [](Trial& trial) {
         GE_BaseEnemy& enemy = trial.dummy({.distance = 200.0f});
         trial.hit(enemy);
         // The enemy is passed as the source, unlike in the rows above, so that the skill can tell
         // who did the damage.
         return trial.loss(dmgType::fire, &enemy);
     }},
    {"ouroboros", Change::is,
     [](Trial& trial) {
         const GE_BaseWeapon& weapon = *trial.hero->weapon();
         const float before = weapon.physicalDamage;
         trial.loss(dmgType::physical);
         // The gain per round is turned into one per second, then divided by 5. A gain of 2 at 5
         // rounds per second gives 2.
         return (weapon.physicalDamage - before) * weapon.roundsPerSec / 5.0f;
     },
     saboteur, "", 0, 10},
    {"ouroboros", Change::is,
     [](Trial& trial) {
         const GE_BaseWeapon& weapon = *trial.hero->weapon();
         const float before = weapon.physicalDamage;
         // A hundred hits of 10000 make a million damage, which he must survive. The first row
         // takes a single hit of 100. After so much more, the gain has to equal the figure in the
         // second line, so this row tries the upper limit.
         trial.hero->setUnitHealth(1e9f);
         for (int hits = 0; hits < 100; ++hits) trial.hero->dealDamage(1e4f, dmgType::physical, nullptr);
         return (weapon.physicalDamage - before) * weapon.roundsPerSec / 5.0f;
     },
     saboteur, "", 1, 10},
    {"advancedRunner", Change::less,
     [](Trial& trial) {
         trial.walk();
         return trial.loss(dmgType::fire);
     },
     recon},
    {"autoShield", Change::is,
     [](Trial& trial) {
         // A fifth of his health is low enough to raise the shield, and two frames give it time to
         // appear. Then the frames are counted until it is gone, and 300 of them make 5 seconds.
         // Without the skill the loop doesn't run and the result is 0. The limit of 6000 frames
         // ends the test if a shield never expires.
         trial.hero->setCurrentHealth(trial.hero->healthBase * 0.2f);
         trial.run(2);
         int frames = 0;
         while (trial.hero->hasShield() && frames < 6000) trial.run(1), ++frames;
         return static_cast<float>(frames) / 60.0f;
     }},
    {"unstable", Change::plus,
     [](Trial& trial) {
         GE_BaseEnemy& enemy = trial.dummy({.distance = 600.0f});
         enemy.setPosition(trial.hero->object().position());
         // Without range he can't shoot, so the first damage the enemy shows comes from the hero's
         // death.
         trial.hero->weapon()->setWpnRange(0.0f);
         trial.hero->killUnit(nullptr);
         return trial.hit(enemy);  // then a wave of fire follows
     },
     bombardier},
    {"endurance", Change::more, [](Trial& trial) { return trial.hero->getHealth(); }},
    {"quickFoot", Change::more,
     [](Trial& trial) {
         trial.walk();
         // Measured after a second of walking, over half a second, so the start doesn't count. He
         // walks along x, so x alone is enough.
         const float before = trial.hero->x();
         trial.run(30);
         return trial.hero->x() - before;
     }},
    {"rapidHealing", Change::more,
     [](Trial& trial) {
         trial.hero->dealDamage(trial.hero->healthBase * 0.4f, dmgType::fire, nullptr);
         // Healing by himself begins only after a quiet while, so the wound is left alone for 16
         // seconds. It must be deep enough that he isn't well again before the last second is
         // measured.
         trial.runSeconds(16.0f);
         const float before = trial.hero->getHealth();
         trial.runSeconds(1.0f);
         return trial.hero->getHealth() - before;
     }},
    {"sneak", Change::is, [](Trial& trial) { return trial.hero->targettableSqrRangeExtendModifier / -12.0f; }},
    {"autoClone", Change::plus,
     [](Trial& trial) {
         trial.hero->killUnit(nullptr);
         trial.run(5);
         return static_cast<float>(std::ranges::count_if(Trial::heroes(), &GE_BaseHero::isClone));
     },
     scientist},

    {"fieldMedic", Change::is,
     [](Trial& trial) {
         GE_BaseHero& wounded = trial.ShootingRange::hero(recon);
         wounded.setCurrentHealth(wounded.healthBase * 0.1f);
         // Healing may start late or pause, so the best single frame is taken instead of an
         // average.
         float best = 0.0f;
         for (int frames = 0; frames < 300; ++frames) {
             const float before = wounded.getHealthP();
             trial.run(1);
             best = std::max(best, wounded.getHealthP() - before);
         }
         // A share per frame becomes percent per second through 100 * 60: a gain of 0.003 in a
         // frame makes 18, as in "heal 18%/sec".
         return best * 6000.0f;
     }},
    {"mechanic", Change::more,
     [](Trial& trial) {
         const GE_BaseTower& tower = trial.damagedTower();
         trial.runSeconds(5.0f);
         // The tower began at a tenth of its health, so what remains is what was repaired.
         return tower.getHealthP() - 0.1f;
     },
     saboteur},
    {"repairRange", Change::more,
     [](Trial& trial) {
         float distance = 250.0f;
         // Moves him outwards by 2 at a time, with the tower hurt again at each step, until three
         // seconds repair less than a thousandth of its health. The distance returned is the first
         // one out of reach. Steps of 2 stay within the tolerance of one percent at these
         // distances. Beyond 1000 the search gives up.
         for (;; distance += 2.0f) {
             const GE_BaseTower& tower = trial.damagedTower();
             trial.hero->GE_BaseUnit::setPosition(tower.object().position() + Vec3(distance, 0.0f, 0.0f));
             trial.runSeconds(3.0f);
             if (tower.getHealthP() < 0.101f || distance > 1000.0f) return distance;
         }
     }},
    {"ultramechanic", Change::is, [](Trial& trial) { return trial.hero->repairs.repairGunChainLevel; }},
    {"blackhat", Change::plus,
     [](Trial& trial) {
         GE_LandMine& mine = *trial.map().deployLandMine(trial.hero->object().position());
         mine.projectileOwner = trial.hero;
         // The mine is deployed through the map, so he has to be made its owner and it has to
         // enter his list by hand.
         trial.hero->repairs.addLandMineToList(mine);
         trial.runSeconds(5.0f);
         const bool isCharged = mine.superchargeLevel > 0.0f;
         // clear() knows nothing of mines, so this one is removed here, after its level has been
         // read.
         mine.destruct();
         return isCharged ? 1.0f : 0.0f;
     },
     saboteur},
    {"fieldProfessor", Change::more,
     [](Trial& trial) {
         // Writes the experience into XpToGive. The hero must still be on the range, as his skill
         // is meant to raise it.
         trial.map().CalculateWinnings(true, 0, 3);
         return static_cast<float>(trial.map().XpToGive);
     },
     scientist},
};

}  // namespace

// A new kind of passive skill fails here until the table has a row for it.
TEST(PassiveSkills, AreAllTried) {
    for (const PassiveKind& kind : passiveKinds())
        EXPECT_TRUE(std::ranges::any_of(cases, [&](const Case& its) { return its.skill == kind.id; })) << kind.id;
}

TEST(PassiveSkills, MakeTheDifferenceThatTheirTextsShow) {
    Trial trial;
    for (const Case& its : cases) {
        trial.deploy(its.kind, its.weapon, its.skill, 0);
        // The baseline uses the same class and weapon, so the skill is the only difference from
        // the second hero.
        const float before = its.measure(trial);
        trial.clear();
        const GE_BaseHero& hero = trial.deploy(its.kind, its.weapon, its.skill, its.rank);
        const GE_HeroSkill* skill = hero.datafile->findSkill(its.skill);
        ASSERT_TRUE(skill) << its.skill << " stands in no skill tree";
        // The lines are copied before the measurement, because some rows kill the hero.
        const std::vector<std::string> lines = skill->getStatsListCurrent();
        const float after = its.measure(trial);
        trial.clear();
        const float shown = its.line < lines.size() ? figureIn(lines[its.line]) : 1.0f;
        const float wanted = expected(its.change, before, shown);
        // The tolerance is one percent and a hundredth more: 2.01 for a wanted 200, and 0.01 where
        // nothing is wanted.
        EXPECT_NEAR(after, wanted, std::abs(wanted) * 0.01f + 0.01f)
            << its.skill << ": " << before << " before, " << (its.line < lines.size() ? lines[its.line] : "no text");
    }
}

TEST(PassiveSkills, PrintTheirFiguresAsTheyAlwaysDid) {
    struct Line {
        const char* skill;
        int rank;
        size_t index;
        const char* text;
    };
    // The rows also pin how figures are rounded. The one of currentMaster goes from 4 at rank 5 to
    // 6 at rank 6, and ouroboros shows 0% at rank 1.
    for (const Line& its :
         {Line{"currentMaster", 5, 1, "critical chance +4%"}, Line{"currentMaster", 6, 1, "critical chance +6%"},
          Line{"currentMaster", 15, 1, "critical chance +14%"}, Line{"fieldMedic", 3, 0, "heal 14%/sec"},
          Line{"fieldMedic", 4, 0, "heal 18%/sec"}, Line{"ouroboros", 1, 0, "convert 0% damage"},
          Line{"ouroboros", 5, 0, "convert 2% damage"}, Line{"deadshot", 1, 0, "Crit chance * 1.075"},
          Line{"impactAdept", 7, 0, "damage +21%"}, Line{"unstable", 5, 0, "damage: 163000"}}) {
        const auto skill = makePassiveSkill(its.skill);
        // The rank is set on the skill itself, so no hero or range is needed.
        skill->skillRank = its.rank;
        EXPECT_EQ(skill->getStatsListCurrent().at(its.index), its.text);
    }
    EXPECT_TRUE(makePassiveSkill("gotBack")->getStatsListNext().empty());
}

TEST(PassiveSkills, ShieldTheBadlyHurtOnceInTwoMinutes) {
    Trial trial;
    GE_BaseHero& hero = trial.deploy(engineer, "", "autoShield", 1);
    const auto hurt = [&] {
        hero.setCurrentHealth(hero.healthBase * 0.2f);
        trial.run(2);
        return hero.hasShield();
    };
    EXPECT_TRUE(hurt());
    trial.runSeconds(60.0f);
    // He is hurt a second time after about 60 seconds and must get nothing, which also shows that
    // the first shield is gone. At about 121 seconds he gets one again, so the vain attempt may
    // not start the two minutes anew.
    EXPECT_FALSE(hurt());
    trial.runSeconds(61.0f);
    EXPECT_TRUE(hurt());
}

TEST(PassiveSkills, BurningPiecesOfTheFallenHurtTheirNeighbours) {
    Trial trial;
    GE_BaseHero& hero = trial.deploy(rocketeer, "", "incendiaryGibs", 5);
    const float promised = hero.unitDPS();
    std::vector<GE_BaseEnemy*> neighbours;
    // Four neighbours stand around the victim, a quarter turn apart, so that pieces flying in any
    // direction can meet one. Only the sum of their damage counts.
    for (const float degrees : {0.0f, 90.0f, 180.0f, 270.0f}) {
        neighbours.push_back(&trial.dummy({.distance = 120.0f, .degrees = degrees}));
    }
    GE_BaseEnemy& victim = trial.dummy({.distance = 0.0f});
    // Otherwise his own shots would be counted as damage by the burning pieces.
    hero.weapon()->setWpnRange(0.0f);
    // He is named as the killer, because the skill belongs to him.
    victim.killUnit(&hero);
    trial.runSeconds(6.0f);
    float damage = 0.0f;
    for (const GE_BaseEnemy* neighbour : neighbours) damage += ShootingRange::damageOf(*neighbour);
    EXPECT_GT(damage, promised);
}

TEST(PassiveSkills, ACloneStandsInForTheRestOfTheMission) {
    Trial trial;
    trial.deploy(scientist, "", "autoClone", 1).killUnit(nullptr);
    // Ten minutes would show a clone that expires, or one that keeps being added.
    trial.runSeconds(600.0f);
    const auto clones = [] { return std::ranges::count_if(Trial::heroes(), &GE_BaseHero::isClone); };
    EXPECT_EQ(clones(), 1);
    // heroes() returns its own list, made once before the loop. A clone that appears meanwhile is
    // not in it and is not killed.
    for (GE_BaseHero* hero : Trial::heroes())
        if (hero->isClone) hero->killUnit(nullptr);
    trial.runSeconds(5.0f);
    EXPECT_EQ(clones(), 1);
}
