// What plays while a battle lasts: the level's tune, silence before a boss, and his own until he has fallen.
#include <algorithm>
#include <utility>

#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/map/GE_GameMap.h"
#include "driver/GE_Main.h"
#include "framework/sounds/RVSoundManager.h"
#include "gamedata/levels/GE_LevelArrangement.h"

namespace {

bool bossLives() {
    return std::ranges::any_of(GE_SubSys_UnitManager::instance()->getEnemies(), [](const Ref<GE_BaseUnit>& unit) {
        const GE_BaseEnemy* enemy = unit ? unit->asEnemy() : nullptr;
        return enemy && enemy->isBoss() && !enemy->isDead();
    });
}

bool bossIsNear() {
    constexpr float held = 6.0f;  // seconds for which everything holds its breath
    const auto& waves = GE_SubSys_MissionManager::instance()->getWaves();
    return !waves.empty() && waves.front().tag == "boss" && waves.front().initialDelay < held;
}

}  // namespace

void GE_GameMap::playLevelMusic() {
    RVSoundManager::instance()->setMusic(level->musicOverride.empty() ? "music_horror" : level->musicOverride);
}

void GE_GameMap::chooseMusic() {
    if (!GE_Main::instance()->missionRunning()) return;  // the end has music of its own
    RVSoundManager& sounds = *RVSoundManager::instance();
    const bool wasHere = std::exchange(bossIsHere, bossLives());
    if (bossIsHere && !wasHere) {
        sounds.playSoundByName("bossHorn", true);
        shakeCamera(120.0f);
    }
    if (bossIsHere)
        sounds.setMusic("music_boss");
    else if (bossIsDown || bossIsNear())
        sounds.stopMusic();
    else
        playLevelMusic();
}
