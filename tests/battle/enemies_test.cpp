/*
 * Puts enemies of chosen kinds into a running battle and checks that they march, hurt the HQ,
 * heal, shoot in turn or let out others as they should. A test usually empties the field with
 * clearField(), spawns through send(), steps the battle and then compares health, positions or the
 * enemy list. A Ref turns false once its unit is gone, and some tests take that as the sign of
 * death. Where a wave would spoil a long measurement, the mission is suspended first.
 */
#include <gmock/gmock.h>

#include "battle/Battle.h"
#include "framework/sprites/RVDynamicMesh.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnemyKinds.h"

namespace {

class Enemies : public testing::Test {
protected:
    Enemies() { battle.begin("secondContact", 1); }

    // The HQ is in none of the three lists and stays. Without an argument nobody else does.
    void clearField(const GE_BaseUnit* butFor = nullptr) {
        for (const UnitList& units :
             {battle.units().getHeroes(), battle.units().getTowers(), battle.units().getEnemies()})
            for (const Ref<GE_BaseUnit>& unit : UnitList(units))
                if (unit != butFor) unit->destruct();
    }
    // Gives an empty reference if the catalogue has no prefab of that name.
    Ref<GE_BaseEnemy> send(std::string_view kind) {
        const Template* enemy = BruntkeepAssets::instance()->getEnemyTransformByLookup(kind);
        return enemy ? battle.units().spawnEnemyFromPrefab(*enemy, 0) : nullptr;
    }
    // True as soon as one dynamic mesh in the scene has vertices, whoever it belongs to; it tells
    // that lines are drawn, not whose they are.
    static bool linesAreSeen() {
        return std::ranges::any_of(Scene::root().getAllBelow<RVDynamicMesh>(), [](const RVDynamicMesh* lines) {
            return !lines->object().get<MeshRenderer>()->mesh->vertices().empty();
        });
    }

    Battle battle;
};

TEST_F(Enemies, EachKindGetsToTheHeadquartersAndHurtsIt) {
    for (const EnemyKind& kind : enemyKinds()) {
        // Bosses are told by their names alone: a new one needs "Boss" in its name, or "kraken" at
        // the start, to be left out here.
        const bool isBoss = kind.name.find("Boss") != std::string::npos || kind.name.starts_with("kraken");
        if (isBoss) continue;
        clearField();
        battle.units().getHQ()->setUnitHealth(3000.0f);
        const Ref<GE_BaseEnemy> enemy = send(kind.name);
        ASSERT_TRUE(enemy) << kind.name;
        // setUnitHealth() makes the given health the full one, so the share is exactly 1 until the
        // first hit.
        const auto isUnhurt = [&] { return battle.units().getHQ()->getHealthP() == 1.0f; };
        for (int second = 0; second < 150 && isUnhurt(); ++second) {
            // Waves go on in this test. Clearing each second keeps others from hurting the HQ in
            // place of this enemy, and defenders from killing it on the way.
            clearField(enemy.get());
            battle.runSeconds(1.0f);
        }
        EXPECT_FALSE(isUnhurt()) << kind.name;
    }
}

TEST_F(Enemies, MarchAndFightInFastForwardAsTheyDoElse) {
    battle.mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);  // nobody else comes
    GE_BaseUnit& hq = *battle.units().getHQ();
    const auto sendAt = [&](float speed, std::string_view kind) {
        GE_Main::instance()->ffTimeScaleMultiplier = speed;
        clearField();
        return send(kind);
    };
    const auto secondsOfMarch = [&](float speed) {
        const Ref<GE_BaseEnemy> clam = sendAt(speed, "gunClam");
        float seconds = 0.0f;
        // Counts seconds of the battle, not frames: at speed 4 a frame is worth 4/60, so the limit
        // of 200 comes after 3000 frames instead of 12000.
        for (; !clam->isThreateningHQ() && seconds < 200.0f; seconds += speed / 60.0f) battle.run(1);
        return seconds;
    };
    const auto damageAtHQ = [&](float speed) {
        sendAt(speed, "kaiserCrab")->setHQMode();
        // So much health that the HQ outlasts the measurement; what is missing from it at the end
        // is the damage.
        hq.setUnitHealth(1e6f);
        // 600 seconds at speed 1 and 150 at speed 4 are the same stretch of battle.
        battle.runSeconds(600.0f / speed);
        return 1e6f - hq.getHealth();
    };
    const float march = secondsOfMarch(1.0f), damage = damageAtHQ(1.0f);
    // Longer steps may shift things a little: a march of 60 seconds may take from 51 to 69 in fast
    // forward.
    EXPECT_NEAR(secondsOfMarch(4.0f), march, march * 0.15f);
    EXPECT_NEAR(damageAtHQ(4.0f), damage, damage * 0.15f);
}

TEST_F(Enemies, ATankLooksAfterItsCods) {
    clearField();
    const Ref<GE_BaseEnemy> cod = send("deathCod_small");
    ASSERT_TRUE(send("fishTank"));
    cod->setCurrentHealth(cod->healthBase * 0.5f);
    // The checks follow one after another: lines by 1.5 seconds, full health but no shield at 2,
    // and a shield at 4. A shield that came together with the healing would fail the middle one.
    battle.runSeconds(1.5f);
    EXPECT_TRUE(linesAreSeen()) << "nobody sees who heals it";
    battle.runSeconds(0.5f);
    EXPECT_GT(cod->getHealthP(), 0.99f);
    EXPECT_FALSE(cod->hasShield());
    battle.runSeconds(2.0f);
    EXPECT_TRUE(cod->hasShield());
}

TEST_F(Enemies, ADoctorStopsForAFriendWhoIsHurtButNotForHimself) {
    clearField();
    const Ref<GE_BaseEnemy> patient = send("deathCod_small"), doctor = send("drCod");
    patient->setCurrentHealth(patient->healthBase * 0.5f);
    // He is worse off than his patient, so a doctor who simply picked the weakest would pick
    // himself.
    doctor->setCurrentHealth(doctor->healthBase * 0.3f);
    EXPECT_TRUE(battle.waitFor([&] { return patient->getHealthP() > 0.6f; }, 10.0f));
    // With the patient gone he is still the one who was hurt, and has to walk on all the same.
    clearField(doctor.get());
    const Vec3 before = doctor->groundPosition;
    battle.runSeconds(5.0f);
    EXPECT_GT(glm::distance(doctor->groundPosition, before), 100.0f);
}

TEST_F(Enemies, DoctorsWalkOnWhenOnlyDoctorsAreLeft) {
    clearField();
    const Ref<GE_BaseEnemy> one = send("drCod"), other = send("drCod");
    // Both are badly hurt, so if doctors stopped for each other, neither would arrive.
    for (const Ref<GE_BaseEnemy>& doctor : {one, other}) doctor->setCurrentHealth(doctor->healthBase * 0.1f);
    EXPECT_TRUE(battle.waitFor([&] { return one->isThreateningHQ() && other->isThreateningHQ(); }, 120.0f));
}

// Who throws takes his time for it, and the damage of a throw makes up for that.
TEST_F(Enemies, ThrowersDoTheDamageThatTheirTablePromises) {
    battle.mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);  // nobody else comes
    for (const char* kind : {"zombie", "zombie_runner", "zombie_giant", "gutThrower", "cultist"}) {
        clearField();
        GE_BaseUnit& hq = *battle.units().getHQ();
        hq.setUnitHealth(1e6f);
        const Ref<GE_BaseEnemy> enemy = send(kind);
        enemy->setHQMode();
        enemy->setPosition(hq.object().position() + Vec3(130.0f, 0.0f, 0.0f));
        // Waits for the first hit, so that the time before it does not lower the average measured
        // from here on.
        ASSERT_TRUE(battle.waitFor([&] { return hq.getHealthP() < 1.0f; }, 30.0f)) << kind;
        const float before = hq.getHealth();
        constexpr float seconds = 240.0f;
        battle.runSeconds(seconds);
        const float promised = enemyKindNamed(kind)->damagePerSecond;
        // Accepts 65% to 105% of the promise: for 10 damage per second, anything from 6.5 to 10.5.
        EXPECT_NEAR((before - hq.getHealth()) / seconds, promised * 0.85f, promised * 0.2f) << kind;
        EXPECT_LT(enemy->unitDPS(), promised * 1.6f) << kind;  // screens count heavy rounds for a little more
    }
}

// Bare places are in their reach as well, and must not cost anybody his turn.
TEST_F(Enemies, GhostBotsAndSharksShootAtEverybodyInTurn) {
    battle.hire(ENUM_HeroClass::assault);
    battle.hire(ENUM_HeroClass::recon);
    // The fixture began its battle before these two were hired, so it takes a new one to have all
    // three on the map.
    battle.begin("secondContact", 1);
    ASSERT_TRUE(battle.waitFor([&] { return battle.units().getHeroes().size() == 3; }, 5.0f));
    battle.runSeconds(6.0f);
    battle.mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);
    for (const char* kind : {"ghostBot", "sharkBoss"}) {
        const Ref<GE_BaseEnemy> enemy = send(kind);
        // Held in place and nearly indestructible, the shooter keeps the heroes in reach for the
        // whole 20 seconds.
        enemy->canMove = false;
        enemy->setUnitHealth(1e6f);
        enemy->setPosition(battle.tower(2).object().position() + Vec3(0.0f, 0.0f, -60.0f));
        // The three heroes stand in a row before the shooter, at -150, 0 and 150 to the side.
        float side = -150.0f;
        for (const Ref<GE_BaseUnit>& hero : battle.units().getHeroes()) {
            hero->setUnitHealth(1e5f);
            hero->setPosition(enemy->object().position() + Vec3(side, 0.0f, -100.0f));
            side += 150.0f;
        }
        battle.runSeconds(20.0f);
        for (const Ref<GE_BaseUnit>& hero : battle.units().getHeroes())
            EXPECT_LT(hero->getHealth(), 1e5f - 50.0f) << kind << " and " << hero->UnitName();
        // Otherwise the first shooter would go on hitting the heroes while the second is tested.
        enemy->destruct();
    }
}

// He has to fill his syringe now and then; else two of them could stand before a tower for ever.
TEST_F(Enemies, ADoctorCannotOutlastATower) {
    clearField();
    const Ref<GE_BaseEnemy> doctor = send("drCod");
    battle.runSeconds(2.0f);
    // If nothing were healed or held off, 17 blows would do, as 17 times 6% is 102%. The 90
    // seconds leave room for his healing, but not for healing without end.
    const float damage = doctor->healthBase * 0.06f;
    for (int second = 0; second < 90 && doctor; ++second) {
        doctor->dealDamage(damage, GE_BaseUnit::dmgType::special, nullptr);
        battle.runSeconds(1.0f);
    }
    EXPECT_FALSE(doctor);
}

TEST_F(Enemies, WhoeverBringsOthersLetsThemOutOnceAndApart) {
    int parents = 0;
    for (const EnemyKind& kind : enemyKinds()) {
        if (kind.brings.empty()) continue;
        ++parents;
        clearField();
        const Ref<GE_BaseEnemy> parent = send(kind.name);
        battle.runSeconds(2.0f);
        parent->killUnit(nullptr);
        // Killed twice on purpose: the second call must not let the others out again.
        parent->killUnit(nullptr);
        const UnitList all = battle.units().getEnemies();
        // The parent is still in the list right after its death, in first place because the field
        // was empty. With a broughtCount of 3 there are 4 entries.
        ASSERT_EQ(all.size(), static_cast<size_t>(kind.broughtCount) + 1) << kind.name;
        for (auto child = all.begin() + 1; child != all.end(); ++child) {
            EXPECT_EQ((*child)->object().name(), kind.brings);
            // Looks at each pair once; children in the same spot would look like one.
            for (auto other = all.begin() + 1; other != child; ++other)
                EXPECT_GT(glm::distance((*child)->object().position(), (*other)->object().position()), 1.0f);
        }
        battle.runSeconds(1.0f);
        EXPECT_FALSE(parent);
    }
    // If no kind brought others, the loop would pass without a single check.
    EXPECT_GT(parents, 0);
}

TEST_F(Enemies, AShutClamHardlyFeelsAThing) {
    clearField();
    const Ref<GE_BaseEnemy> clam = send("gunClam");
    battle.runSeconds(1.0f);
    const float before = clam->getHealth();
    clam->dealDamage(100.0f, GE_BaseUnit::dmgType::physical, nullptr);
    // A tenth gets through: 100 damage costs the clam about 10 health.
    EXPECT_NEAR(before - clam->getHealth(), 10.0f, 1.0f);
}

}  // namespace
