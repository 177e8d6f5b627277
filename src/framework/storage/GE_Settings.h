// The player's options. Most are stored as a readable text under "ExtraSettings".
#pragma once

#include "engine/math/Math.h"

struct GE_Settings {
    inline static float MusicVolume = 1.0f;  // 0 to 1
    inline static bool SoundEffects = true;
    inline static int GoreAmount = 3;       // 0 to 3; only kept: the game goes by GE_GameData::getGibAmount()
    inline static bool RightClick = true;   // strategy input; off after every load
    inline static int LightingQuality = 3;  // 0 to 3
    inline static bool useTM = true;        // set, company names go without their trade mark sign

    // for this run only
    inline static bool Fullscreen = true;
    inline static Vec2 Resolution;
    inline static Vec2 MinResolution{1024.0f, 768.0f};  // smallest one offered
    inline static int VSyncCount = 1;

    static void SaveData();  // to the device's storage, now
    static void LoadData();
    static void reset();  // for tests
};
