/*
 * Tries the towers on the range's one building site: that they hurt what they can hit, keep to
 * their panels, help the wounded, and can be knocked out and repaired. A test builds a tower by
 * name, adds dummies or heroes, runs some seconds and reads damage or health. The towers on a site
 * follow one another, so tests that go through several kinds sell one and often wait before
 * building the next. shootingTowers() supplies the kinds whose own weapon does the damage.
 */
#include <gtest/gtest.h>

#include "combat/ShootingRange.h"
#include "combat/status/UnitAffectors.h"
#include "gamedata/kinds/TowerTable.h"

namespace {

// All but those that help, and the one whose drone fights for it.
std::vector<std::string> shootingTowers() {
    std::vector<std::string> names;
    for (const TowerKind& kind : TowerTable::towerKinds())
        if (kind.id != "healthGun" && kind.id != "shieldEmitter" && kind.id != "velocadrone") names.push_back(kind.id);
    return names;
}

}  // namespace

TEST(Towers, OfEveryKindAndLevelHurtWhoComesNear) {
    ShootingRange range;
    for (const std::string& kind : shootingTowers()) {
        // Starts at zero for each kind. Within a kind, each level has to do more damage than the
        // one below it.
        float ofLowerLevel = 0.0f;
        for (const int level : {1, 2, 3}) {
            const float promised = range.build(kind, level).unitDPS();
            // This battery shoots only at what flies, so its dummy has to be in the air.
            GE_BaseEnemy& enemy = range.dummy({.inTheAir = kind == "AABattery"});
            constexpr float seconds = 20.0f;
            range.runSeconds(seconds);
            const float damage = ShootingRange::damageOf(enemy);
            EXPECT_GT(damage, ofLowerLevel) << kind << level;
            // The panel may promise at most twice what a single enemy takes: with 400 damage in 20
            // seconds, that is 20 per second, it has to show less than 40.
            EXPECT_LT(promised, 2.0f * damage / seconds) << kind << level;  // some do more to a crowd
            ofLowerLevel = damage;
            enemy.destruct();
        }
        range.site->sell();
        range.runSeconds(3.0f);  // what still flies is not for the next one
    }
}

TEST(Towers, FaceTheirEnemyWhateverStoodThereBefore) {
    ShootingRange range;
    // The first tower may fire at any angle, the second may not. Nothing of that may stay behind
    // on the site.
    range.build("shock", 1);
    range.site->sell();
    range.runSeconds(1.0f);
    EXPECT_FALSE(range.build("gatling", 1).canFireAtAnyAngle);
}

TEST(Towers, DoTheSameDamageInFastForward) {
    ShootingRange range;
    for (const std::string& kind : shootingTowers()) {
        const auto damageAt = [&](float speed) {
            range.build(kind, 2).weapon()->criticlChance = 0.0f;
            GE_BaseEnemy& enemy = range.dummy({.inTheAir = kind == "AABattery"});
            GE_Main::instance()->ffTimeScaleMultiplier = speed;
            // At four times the speed it runs 30 seconds instead of 120, so both cover the same
            // time in the game and their damage can be compared.
            range.runSeconds(120.0f / speed);
            // The multiplier belongs to the one game instance and outlives this range, so it has
            // to be set back, or whatever runs next would be too fast.
            GE_Main::instance()->ffTimeScaleMultiplier = 1.0f;
            const float damage = ShootingRange::damageOf(enemy);
            enemy.destruct();
            range.site->sell();
            return damage;
        };
        const float usual = damageAt(1.0f);
        EXPECT_NEAR(damageAt(4.0f), usual, usual * 0.1f) << kind;
    }
}

TEST(Towers, LeaveAloneWhatTheyCannotHit) {
    ShootingRange range;
    struct Case {
        const char* kind;
        bool inTheAir;
    };
    // One case is a tower for the air with an enemy on the ground, the other the reverse.
    for (const Case& its : {Case{"AABattery", false}, Case{"disruptorchet", true}}) {
        range.build(its.kind);
        GE_BaseEnemy& enemy = range.dummy({.inTheAir = its.inTheAir});
        range.runSeconds(5.0f);
        EXPECT_FLOAT_EQ(ShootingRange::damageOf(enemy), 0.0f) << its.kind;
        enemy.destruct();
    }
}

TEST(Towers, GainByABoostWhatTheirPanelsShow) {
    ShootingRange range;
    for (const std::string& kind : shootingTowers()) {
        GE_BaseTower& tower = range.build(kind);
        tower.weapon()->criticlChance = 0.0f;
        const auto damage = [&] {
            GE_BaseEnemy& enemy = range.dummy({.inTheAir = kind == "AABattery"});
            // Both measurements begin with a loaded weapon, so the second doesn't inherit a
            // half-finished reload.
            tower.weapon()->resetAndReload();
            range.runSeconds(120.0f);
            const float dealt = ShootingRange::damageOf(enemy);
            enemy.destruct();
            return dealt;
        };
        const float usual = damage(), shown = tower.unitDPS();
        // The boost lasts 180 seconds and the measurement 120, so it holds to the end. The panel
        // is read once before it and once while it is active.
        giveEffect<GE_UnitAffector_DMGBoost>(tower, 180.0f).boostAmount = 1.0f;
        const float boosted = damage();
        // Compares two ratios: how much more damage was done and how much more the panel shows. If
        // both doubled, each would be 2.
        EXPECT_NEAR(boosted / usual, tower.unitDPS() / shown, 0.2f) << kind;
        range.site->sell();
        range.runSeconds(6.0f);  // what still flies is not for the next one
    }
}

TEST(Towers, LendTheirBoostToTheirDrone) {
    ShootingRange range;
    GE_BaseTower& tower = range.build("velocadrone", 3);
    range.runSeconds(10.0f);  // it takes off
    const auto damageIn = [&](float seconds) {
        GE_BaseEnemy& enemy = range.dummy({});
        range.runSeconds(seconds);
        const float damage = ShootingRange::damageOf(enemy);
        enemy.destruct();
        return damage;
    };
    const float usual = damageIn(30.0f);
    // The boost goes to the tower, though the drone does the shooting. An amount of 1 should
    // double the damage, and it lasts longer than the 30 seconds measured.
    giveEffect<GE_UnitAffector_DMGBoost>(tower, 60.0f).boostAmount = 1.0f;
    EXPECT_NEAR(damageIn(30.0f) / usual, 2.0f, 0.3f);
}

TEST(Towers, ThatHelpLookAfterWhoeverIsHurt) {
    ShootingRange range;
    std::vector<Ref<GE_BaseHero>> team;
    for (int count = 0; count < 4; ++count) {
        GE_BaseHero& hero = range.hero(ENUM_HeroClass::recon);
        // They stand in a row, 60 apart, all close to the site.
        hero.setPosition(range.site->object().position() + Vec3(120.0f, 0.0f, 60.0f * static_cast<float>(count)));
        hero.setCurrentHealth(hero.healthBase * 0.5f);
        team.push_back(hero);
    }
    const auto numShields = [&] {
        return std::ranges::count_if(team, &GE_BaseHero::hasShield, &Ref<GE_BaseHero>::get);
    };
    range.build("shieldEmitter", 3);
    range.runSeconds(1.0f);
    EXPECT_EQ(numShields(), 3) << "one for each of its levels";
    range.runSeconds(10.0f);
    EXPECT_EQ(numShields(), 4) << "it has charged again, and the first ones still hold";
    // The site has room for one tower, so the emitter makes way for the health gun.
    range.site->sell();

    range.build("healthGun");
    const auto allAreWell = [&] {
        return std::ranges::all_of(team, [](const Ref<GE_BaseHero>& hero) { return hero->getHealthP() == 1.0f; });
    };
    EXPECT_TRUE(range.waitFor(allAreWell, 30.0f));
}

TEST(Towers, AHealthGunHealsTheShareThatItsPanelShows) {
    ShootingRange range;
    GE_BaseHero& hero = range.hero(ENUM_HeroClass::recon);
    hero.setPosition(range.site->object().position() + Vec3(120.0f, 0.0f, 60.0f));
    for (const int level : {1, 2, 3}) {
        const float shown = range.build("healthGun", level).unitDPS();
        // Gives the new level time to get ready before the hero is hurt again.
        range.runSeconds(5.0f);
        hero.setCurrentHealth(hero.healthBase * 0.1f);
        hero.dealDamage(1.0f, GE_GameConst::dmgType::special, nullptr);  // he heals by himself where it is quiet
        constexpr float seconds = 10.0f;
        range.runSeconds(seconds);
        // The gain is a share of his health, turned into percent per second: from 0.1 to 0.5 in 10
        // seconds makes 4. He must not be fully healed before the end, or the figure would come
        // out too low.
        EXPECT_NEAR((hero.getHealthP() - 0.1f) * 100.0f / seconds, shown, 0.6f) << level;
    }
}

// It can't help who is cloaked or has just fallen, however badly he is hurt.
TEST(Towers, AHealthGunHealsOthersMeanwhile) {
    const auto hides = [](GE_BaseHero& hero) { hero.goInvisible(60.0f); };
    const auto dies = [](GE_BaseHero& hero) { hero.dealDamage(1e6f, GE_GameConst::dmgType::special, nullptr); };
    // The plus turns each lambda into a plain function pointer. Without it the two would have
    // different types and couldn't share a list.
    for (void (*const leaves)(GE_BaseHero&) : {+hides, +dies}) {
        ShootingRange range;
        const auto patient = [&](float side, float health) -> GE_BaseHero& {
            GE_BaseHero& hero = range.hero(ENUM_HeroClass::recon);
            hero.setPosition(range.site->object().position() + Vec3(side, 0.0f, 100.0f));
            hero.setCurrentHealth(hero.healthBase * health);
            return hero;
        };
        // He is hurt worst, so a gun that still counted him would choose him and leave the other
        // waiting. The other one has 1.5 seconds to gain something.
        leaves(patient(80.0f, 0.1f));
        const GE_BaseHero& other = patient(-120.0f, 0.5f);
        range.build("healthGun");
        range.runSeconds(1.5f);
        EXPECT_GT(other.getHealthP(), 0.5f);
    }
}

TEST(Towers, KnockedOutDoNotLookAtTheMarked) {
    ShootingRange range;
    GE_BaseTower& tower = range.build("rocket");
    // The mark outlasts the test, so the enemy is still marked when the tower is knocked out and
    // has to be ignored in spite of it.
    giveEffect<GE_UnitAffector_Mark>(range.dummy({}), 60.0f);
    range.runSeconds(1.0f);
    ASSERT_TRUE(tower.getAggressionTarget());
    tower.dealDamage(1e6f, GE_GameConst::dmgType::special, nullptr);
    range.runSeconds(1.0f);
    EXPECT_FALSE(tower.getAggressionTarget());
}

TEST(Towers, AreNeverLostButKnockedOut) {
    ShootingRange range;
    GE_BaseTower& tower = range.build("gatling", 2);
    GE_BaseEnemy& enemy = range.dummy({});
    // No frame has run with both of them there, so the tower hasn't fired yet and the enemy's
    // damage must stay at zero.
    tower.dealDamage(1e6f, GE_GameConst::dmgType::fire, nullptr);
    range.runSeconds(3.0f);
    EXPECT_EQ(ShootingRange::damageOf(enemy), 0.0f);
    EXPECT_FALSE(tower.isValidAggressionTarget());
    // The angle between the weapon and its unturned position, in degrees. A tower that is knocked
    // out tilts by more than 30.
    const auto lean = [&] { return angleBetween(tower.weapon()->object().rotation(), {}); };
    EXPECT_GT(lean(), 30.0f);

    // Repairs a little in each frame, 60 times a second, and tells whether the tower works again.
    // The calls add up: 1.9 seconds are not enough, 0.2 more have to be.
    const auto repairedFor = [&](float seconds) {  // as a hero's beam does
        for (int frames = static_cast<int>(seconds * 60.0f); frames > 0; --frames) {
            tower.repair(0.001f, false);
            range.run(1);
        }
        return !tower.isDisabled();
    };
    EXPECT_FALSE(repairedFor(1.9f)) << "the beam has to warm it up first";
    EXPECT_TRUE(repairedFor(0.2f));
    range.runSeconds(3.0f);
    EXPECT_GT(ShootingRange::damageOf(enemy), 0.0f);
    EXPECT_LT(lean(), 1.0f) << "it stands up again";
}

TEST(Towers, LandWholeHoweverLoudItIsWhereTheyWillStand) {
    ShootingRange range;
    ASSERT_TRUE(range.map().setTowerInstallationInMotion(*range.site, {.buildName = "gatling"}));
    range.runSeconds(1.0f);
    // The tower is still on its way down after a second, and the blast strikes the very place
    // where it will land. It must arrive with full health.
    range.units().dealRevuRizaSplashDamageAtLocation(range.site->object().position(),
                                                     {.physical = 1000.0f, .radius = 200.0f});
    ASSERT_TRUE(range.waitFor([&] { return range.site->hasWeapon(); }, 5.0f));
    EXPECT_EQ(range.site->getHealthP(), 1.0f);
}
