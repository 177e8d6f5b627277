/*
 * Turns the settings into lines of a name and a value, stored as one string under one key, and
 * reads them back. SaveData() and LoadData() must agree on the names, since a line with an unknown
 * name is skipped without a message. Resolution, Fullscreen and VSyncCount are set by reset() but
 * are not part of the stored text.
 */
#include "framework/GE_Settings.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/resources/Xml.h"
#include "framework/RVLocalStorage.h"

namespace {

constexpr std::string_view settingsKey = "ExtraSettings";

std::string_view textOf(bool value) { return value ? "True" : "False"; }

// What is not a number or a truth value leaves the setting as it is.
void read(std::string_view text, int& value, int lowest, int highest) {
    // Numbers out of range are pulled to the nearest end: a GoreAmount of 7 becomes 3.
    if (const auto number = parseInt(text)) value = std::clamp(*number, lowest, highest);
}

void read(std::string_view text, bool& value) {
    std::string lower(text);
    // Taken as unsigned char, because tolower() is undefined for negative values.
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (lower == "true" || lower == "false") value = lower == "true";
}

}  // namespace

void GE_Settings::SaveData() {
    RVLocalStorage::setGlobalString(
        settingsKey,
        fmt::format("--AUDIO SETTINGS--\nMusicVolume {}\nSoundEffects {}\n\n"
                    "--GAME SETTINGS--\nGoreAmount {}\nRightClickMove {}\n\n"
                    "--QUALITY SETTINGS--\nLightingQuality {}\n\n"
                    "--OTHER SETTINGS--\nuseTM {}",
                    std::lround(MusicVolume * 100.0f), textOf(SoundEffects), GoreAmount, textOf(RightClick),
                    LightingQuality, textOf(useTM)));
}

void GE_Settings::LoadData() {
    for (const std::string& line : splitText(RVLocalStorage::getGlobalString(settingsKey), '\n')) {
        const std::vector<std::string> pieces = splitText(line, ' ');
        // Skips blank lines. A heading such as "--AUDIO SETTINGS--" does make two pieces, but its
        // first one matches no name below.
        if (pieces.size() < 2) continue;
        const std::string &name = pieces[0], &value = pieces[1];
        if (name == "MusicVolume") {
            // Starts from the present volume, so that an unreadable value keeps it, to the nearest
            // percent.
            int percent = static_cast<int>(std::lround(MusicVolume * 100.0f));
            read(value, percent, 0, 100);
            MusicVolume = static_cast<float>(percent) * 0.01f;
        } else if (name == "SoundEffects") {
            read(value, SoundEffects);
        } else if (name == "GoreAmount") {
            read(value, GoreAmount, 0, 3);
        } else if (name == "LightingQuality") {
            read(value, LightingQuality, 0, 3);
        } else if (name == "useTM") {
            read(value, useTM);
        }
    }
    RightClick = false;
}

void GE_Settings::reset() {
    MusicVolume = 1.0f;
    SoundEffects = RightClick = useTM = Fullscreen = true;
    GoreAmount = LightingQuality = 3;
    Resolution = {};
    VSyncCount = 1;
}
