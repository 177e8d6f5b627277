/*
 * Keeps the player's options as lines of a name and a value. Saving writes them under headings
 * into one stored string and then saves the storage; loading goes through the lines in whatever
 * order they come and sets the options it knows. An option without a usable line keeps its current
 * value, except for the right click, which ends up off.
 */
#include "framework/storage/GE_Settings.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/resources/LowerCase.h"
#include "engine/resources/Xml.h"
#include "framework/storage/RVLocalStorage.h"

namespace {

constexpr std::string_view settingsKey = "ExtraSettings";

// Whole ones, cut. Five hundredths are a little less than that in memory, and must not become four.
int percentOf(float share) { return static_cast<int>(share * 100.0f + 0.01f); }

std::string_view textOf(bool value) { return value ? "True" : "False"; }

// What is not a number or a truth value leaves the setting as it is.
void read(std::string_view text, int& value, int lowest, int highest) {
    // Numbers out of range are pulled to the nearest limit: a stored gore amount of 7 becomes 3.
    if (const auto number = parseInt(text)) value = std::clamp(*number, lowest, highest);
}

void read(std::string_view text, bool& value) {
    // Case does not count, as saving writes True and False with capitals.
    const std::string lower = lowerCase(text);
    if (lower == "true" || lower == "false") value = lower == "true";
}

}  // namespace

void GE_Settings::SaveData() {
    // The names here must match those compared in LoadData, and the single space between name and
    // value is what it splits at.
    RVLocalStorage::setGlobalString(settingsKey, fmt::format("--AUDIO SETTINGS--\nMusicVolume {}\nSoundEffects {}\n\n"
                                                             "--GAME SETTINGS--\nGoreAmount {}\nRightClickMove {}\n\n"
                                                             "--QUALITY SETTINGS--\nLightingQuality {}\n\n"
                                                             "--OTHER SETTINGS--\nuseTM {}",
                                                             percentOf(MusicVolume), textOf(SoundEffects), GoreAmount,
                                                             textOf(RightClick), LightingQuality, textOf(useTM)));
    RVLocalStorage::saveAll();
}

void GE_Settings::LoadData() {
    for (const std::string& line : splitText(RVLocalStorage::getGlobalString(settingsKey), '\n')) {
        const std::vector<std::string> pieces = splitText(line, ' ');
        // This drops blank lines. A heading splits into two pieces and gets past, but its first
        // piece, such as --AUDIO, matches no name.
        if (pieces.size() < 2) continue;
        const std::string &name = pieces[0], &value = pieces[1];
        if (name == "MusicVolume") {
            // Stored as a percentage: 35 becomes 0.35, and 150 is held at 1.
            if (const auto percent = parseInt(value))
                MusicVolume = std::clamp(static_cast<float>(*percent) * 0.01f, 0.0f, 1.0f);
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
    // Set after the loop whatever the text says; the stored RightClickMove line is not read.
    RightClick = false;
}

void GE_Settings::reset() {
    // Changes only the values in memory; the stored text stays until the next save.
    MusicVolume = 1.0f;
    SoundEffects = RightClick = useTM = Fullscreen = true;
    GoreAmount = LightingQuality = 3;
    Resolution = {};
    VSyncCount = 1;
}
