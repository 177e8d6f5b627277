// What each kind of enemy can take and deal out, as the balance has it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct EnemyKind {
    std::string name;   // of its template
    std::string world;  // folder of its template
    std::string title;  // that players read
    std::string description;
    float health = 0.0f;
    int killMoney = 0;
    float damagePerSecond = 0.0f;
    float moveSpeed = 0.0f;                             // world units a frame
    float physical = 1.0f, energy = 1.0f, fire = 1.0f;  // share of such damage that gets through
    bool flies = false;
    std::string brings;  // who comes out of it when it dies; empty: nobody
    int broughtCount = 0;
};

void readEnemyKinds();  // from data/enemies; at start-up
const std::vector<EnemyKind>& enemyKinds();
const EnemyKind* enemyKindNamed(std::string_view name);  // none, silently
