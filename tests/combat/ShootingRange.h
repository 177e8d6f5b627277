// A quiet corner of a battle: one place to build on, and enemies that stand still and take whatever comes.
#pragma once

#include <algorithm>
#include <cmath>

#include "battle/Battle.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "gamedata/player/GE_HeroDataFile.h"

class ShootingRange : public Battle {
public:
    explicit ShootingRange(Display display = Display::Headless) : Battle(display) {
        begin("secondContact", 1);
        runSeconds(5.0f);
        mission().setMissionState(GE_SubSys_MissionManager::missionState::suspended);
        site = *std::ranges::find_if(units().getTowers(),
                                     [](const Ref<GE_BaseUnit>& place) {
                                         return place->object().isActive() && !place->asTower()->hasInstallation();
                                     })
                    ->get()
                    ->asTower();
        for (const UnitList& others : {units().getHeroes(), units().getTowers()})
            for (const Ref<GE_BaseUnit>& unit : others)
                if (unit != site) unit->destruct();
    }

    GE_BaseTower& build(std::string_view kind, int level = 1) {
        site->installTurretByName(kind, {.level = level});
        return *site;
    }

    struct Place {
        float distance = 300.0f, degrees = 0.0f;  // from the tower
        bool inTheAir = false;
    };
    GE_BaseEnemy& dummy(const Place& place) {
        const Template& cod = Template::named("templates/enemies/steamCrust/deathCod_small");
        GE_BaseEnemy& enemy = *units().spawnEnemyFromPrefab(cod, 0);
        enemy.canMove = false;
        enemy.airBourne = place.inTheAir;
        enemy.setUnitHealth(1e6f);
        const float radians = place.degrees * radiansPerDegree;
        enemy.setPosition(site->object().position() + Vec3(std::sin(radians) * place.distance,
                                                           place.inTheAir ? 150.0f : 0.0f,
                                                           std::cos(radians) * place.distance));
        return enemy;
    }
    // A hero on the range, with gear by its template's name; none: what his class starts with.
    struct Gear {
        std::string_view weapon, armour;
    };
    GE_BaseHero& hero(ENUM_HeroClass kind, const Gear& gear = {}) { return build(recruit(kind, gear)); }
    static HeroRecord recruit(ENUM_HeroClass kind, const Gear& gear) {
        HeroRecord record = GE_GameData::createNewHero(kind);
        GE_GameData::createDefaultWeaponForHero(*record);
        GE_GameData::createDefaultArmourForHero(*record);
        if (!gear.weapon.empty()) {
            GE_HeroWeapon weapon;
            weapon.prefabName = gear.weapon;
            GE_GameData::addWeaponToInventory(weapon);
            record->equippedWpnID = weapon.uniqueID;
        }
        if (!gear.armour.empty()) {
            GE_HeroArmour armour;
            armour.prefabName = gear.armour;
            GE_GameData::addArmourToInventory(armour);
            record->equippedArmourID = armour.uniqueID;
        }
        return record;
    }
    GE_BaseHero& build(const HeroRecord& record) {
        const std::string_view className = heroClassOf(record->heroClass)->name;
        const Template& prefab = *BruntkeepAssets::instance()->getHeroTransformByName(className);
        GE_BaseHero& hero = *units().spawnHeroFromPrefab(prefab);
        hero.takeRecord(record);
        hero.initEquipment();
        hero.initSkills(false);
        map().initHeroBasics(hero, site->object().position());
        return hero;
    }
    static float damageOf(const GE_BaseUnit& unit) { return unit.healthBase - unit.getHealth(); }

    // Damage a second to so many enemies together, who stand in a small crowd.
    float damageToCrowd(float distance, int count, bool inTheAir = false, float seconds = 60.0f) {
        std::vector<Ref<GE_BaseEnemy>> crowd;
        for (int index = 0; index < count; ++index)
            crowd.push_back(dummy({.distance = distance + 60.0f * static_cast<float>(index % 3),
                                   .degrees = 8.0f * static_cast<float>(index),
                                   .inTheAir = inTheAir}));
        runSeconds(seconds);
        float damage = 0.0f;
        for (const Ref<GE_BaseEnemy>& enemy : crowd) {
            damage += damageOf(*enemy);
            enemy->destruct();
        }
        run(2);
        return damage / seconds;
    }

    Ref<GE_BaseTower> site;
};
