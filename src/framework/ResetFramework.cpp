/*
 * Returns the framework's process-wide stores to their starting state, one call or assignment for
 * each. Nothing registers itself here, so a new store needs its own line, or its contents outlive
 * the reset.
 */
#include "framework/ResetFramework.h"

#include "framework/screens/GameHooks.h"
#include "framework/screens/RVSpriteString.h"
#include "framework/screens/SecondTaps.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/storage/GE_Settings.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/RVTime.h"

void resetFramework() {
    // A fresh GameHooks brings back the default callables, so hooks stay callable, and empties the
    // screen list.
    gameHooks() = {};
    GE_Settings::reset();
    RVLocalStorage::reset();
    RVTime::reset();
    RVDeviceData::reset();
    RVAtlasLoader::forgetAll();
    RVBitmapFontLoader::forgetAll();
    RVSpriteString::replacements.clear();
    RVSpriteString::frontReplacements.clear();
    SecondTaps::reset();
    UI_MenuSystem::reset();
    UI_Transition_Item::triggerTransitions = true;
}
