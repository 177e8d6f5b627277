// What a mission asks of the battle in which it is played.
#pragma once

#include <string_view>

class Template;

// How an enemy treats what it meets on its way.
struct EnemyMood {
    float towerAggression = 0.0f, heroAggression = 0.0f;
    float temper = 0.0f;
};

class MissionBattle {
public:
    virtual ~MissionBattle() = default;

    // enemies
    virtual bool hasEnemies() const = 0;  // alive on the map
    virtual bool hasPath(int path) const = 0;
    virtual bool hasWaypoints(int path) const = 0;
    virtual bool spawnEnemy(const Template& kind, int path, const EnemyMood& mood) = 0;  // false if it can't be done
    virtual void payForSkipped(const Template& kind, int path) = 0;  // as if it had come and been killed

    // script, by the battle map's own names
    virtual void handleEngineEvent(std::string_view name, float duration) = 0;
    virtual void handleCustomDeploy(std::string_view tag) = 0;
    virtual bool getWaitConditionMet(std::string_view name) = 0;
    virtual bool showsMessages() const = 0;  // not if the player has read them
    virtual void setCustomHUDMSG(std::string_view text, float seconds) = 0;
    virtual bool remind(std::string_view lesson, float seconds) = 0;  // false while somebody else speaks
    virtual void clearMessages() = 0;
};
