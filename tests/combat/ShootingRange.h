// A quiet corner of a battle: one place to build on, and enemies that stand still and take whatever comes.
#pragma once

#include <algorithm>
#include <cmath>

#include "battle/Battle.h"
#include "battle/core/GE_BaseWeapon.h"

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
    static float damageOf(const GE_BaseUnit& unit) { return unit.healthBase - unit.getHealth(); }

    Ref<GE_BaseTower> site;
};
