/*
 * Sets off explosions at random places around a middle for as long as step() is called each frame.
 * A countdown spaces them, and each brings its own sound.
 */
#include "battle/bosses/DeathThroes.h"

#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/math/Random.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void DeathThroes::step(Vec3 middle, Vec3 size) {
    secondsToNext -= RVTime::deltaTime;
    if (secondsToNext > 0.0f) return;
    // Drawn anew each time, which makes about three to eight explosions a second. The countdown
    // begins at zero, so the first comes at once.
    secondsToNext = Random::between(0.12f, 0.3f);
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const Vec3 place = middle + size * Vec3(MathLib::rsplit(), MathLib::rsplit(), MathLib::rsplit());
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(place, Random::between(2.0f, 4.5f), assets.mat_fire,
                                                               assets.fx_particleExplosionFire);
    RVSoundManager::instance()->playSoundByName("explosionBig", true, 0.5f);
}
