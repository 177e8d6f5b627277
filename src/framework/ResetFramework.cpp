#include "framework/ResetFramework.h"

#include "framework/GE_Settings.h"
#include "framework/GameHooks.h"
#include "framework/RVAtlasLoader.h"
#include "framework/RVBitmapFontLoader.h"
#include "framework/RVDeviceData.h"
#include "framework/RVLocalStorage.h"
#include "framework/RVSpriteString.h"
#include "framework/RVTime.h"
#include "framework/UI_MenuSystem.h"
#include "framework/UI_Transition_Item.h"

void resetFramework() {
    gameHooks() = {};
    GE_Settings::reset();
    RVLocalStorage::reset();
    RVTime::reset();
    RVDeviceData::reset();
    RVAtlasLoader::forgetAll();
    RVBitmapFontLoader::forgetAll();
    RVSpriteString::replacements.clear();
    RVSpriteString::frontReplacements.clear();
    UI_MenuSystem::reset();
    UI_Transition_Item::triggerTransitions = true;
}
