/*
 * Finds the device's quality class by counting late frames. takeStored() applies the saved class
 * at the start, addFrame() counts during battles, and stepDownIfTooSlow() judges the count before
 * the next one and saves a lower class if needed.
 */
#include "driver/DeviceClass.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "framework/storage/GE_Settings.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/GE_GameData.h"

namespace {

using Setting = GE_Main::performanceSetting;

std::string storageKey() { return fmt::format("device_class_{}", GE_GameData::game_version_string); }

}  // namespace

void DeviceClass::takeStored() {
    frames = lateFrames = 0;
    // The clamp keeps a stored number outside the enum's range from becoming an invalid setting.
    constexpr int best = static_cast<int>(Setting::extreme);
    set(static_cast<Setting>(std::clamp(RVLocalStorage::getGlobalInt(storageKey(), best), 0, best)));
}

void DeviceClass::set(Setting setting) {
    GE_Main::currentPerformanceSetting = setting;
    GE_Settings::LightingQuality = static_cast<int>(setting);
    GE_Main::instance()->SetHighQualityMode(setting != Setting::low);
}

void DeviceClass::addFrame(float seconds) {
    // At 60 frames a second one lasts about 0.0167 s, so this limit lies halfway to two.
    constexpr float late = 0.025f;  // the screen had to show the one before once more
    ++frames;
    lateFrames += seconds > late;
}

// More than a tenth, and not only for a moment.
bool DeviceClass::wasTooSlow() {
    constexpr int fewestFrames = 1800;  // half a minute
    // Of 1800 frames, 180 late ones are still accepted and 181 are not.
    return frames >= fewestFrames && lateFrames * 10 > frames;
}

void DeviceClass::stepDownIfTooSlow() {
    const bool isTooHigh = wasTooSlow();
    // The count starts afresh whatever the verdict, after wasTooSlow() has read it.
    frames = lateFrames = 0;
    if (!isTooHigh || GE_Main::currentPerformanceSetting == Setting::low) return;
    const int lower = static_cast<int>(GE_Main::currentPerformanceSetting) - 1;
    logInfo("frames came late: the device's class is {} from now on", lower);
    RVLocalStorage::setGlobalInt(storageKey(), lower);
    set(static_cast<Setting>(lower));
}
