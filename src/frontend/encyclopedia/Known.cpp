#include "frontend/encyclopedia/Known.h"

#include "frontend/encyclopedia/Encyclopedia.h"
#include "gamedata/player/Progress.h"

bool isKnown(ENUM_HeroClass heroClass) {
    return Encyclopedia::unlockEverything || static_cast<int>(heroClass) < Progress::getHeroSlotsUnlocked();
}
bool isKnown(const TowerKind& tower) {
    return Encyclopedia::unlockEverything || tower.techLevel + 1 <= Progress::getTechLevel();
}
bool isKnown(const EnemyKind& enemy) { return Encyclopedia::unlockEverything || Progress::getEnemyDiscovered(enemy); }
