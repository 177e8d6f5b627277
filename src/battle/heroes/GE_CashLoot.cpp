/*
 * A coin ends in one of two ways: a hero touches it, which plays the effect and the sound, or its
 * time runs out and it shrinks to nothing.
 */
#include "battle/heroes/GE_CashLoot.h"

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/physics/RigidBody.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void GE_CashLoot::init() {
    RVBaseObject::init();
    if (RigidBody* body = object().get<RigidBody>())
        body->onContact = [this](SceneObject& other) {
            if (isAlive() && other.getAbove<GE_BaseHero>()) collect();
        };
}

void GE_CashLoot::collect() {
    GE_SubSys_FXManager::instance()->spawnLootCollectFX(object().position());
    RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_uiCoins);
    destruct();
}

void GE_CashLoot::onStep() {
    RVBaseObject::onStep();
    _lootTimer -= RVTime::deltaTime;
    if (_lootTimer >= 0.0f) return;
    // A tenth goes with each step, whatever its length: from a scale of 1 it takes 22 steps to
    // fall below 0.1.
    object().setLocalScale(object().localScale() * 0.9f);
    if (object().localScale().x < 0.1f) destruct();
}
