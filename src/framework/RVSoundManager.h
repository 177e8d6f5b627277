// Plays the game's sounds and music by clip name.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "framework/RVBaseObject.h"
#include "framework/SfxItem.h"

struct RVSoundObj;

class RVSoundManager : public Component {
public:
    static RVSoundManager* instance();  // none before its object exists

    std::vector<std::string> loadSoundsInFolder(std::string_view folder);  // every clip's name, repeats included
    int numSoundsLoaded() const;

    // Nothing, with a warning, for an unknown name; silently for an empty one, and while sound effects are off.
    RVSoundObj* playSoundByName(std::string_view name, bool oneShot = false, float volume = 1.0f, bool isMusic = false);
    RVSoundObj* playSoundObj(RVSoundObj& sound, bool oneShot = false, float volume = 1.0f, bool isMusic = false);
    RVSoundObj* playSoundObj(const SfxItem& item) { return playSoundByName(item.name, false, item.volume); }
    RVSoundObj* getSoundObjByName(std::string_view name);
    void stopSound(RVSoundObj* sound);
    void stopSoundByName(std::string_view name);

    void setMusic(std::string_view name, bool loop = true);
    void pauseMusic(bool pause);
    void stopMusic();
    void ChangeMusicVolume();  // after the setting changed
    void MuteMusic();

    // Loops that play while objects are attached to them.
    void startAttachedLoop(RVBaseObject& source, RVSoundObj& loop, float volume);
    // Called once when the sound has ended, unless the object died before.
    void attachSoundCompleteCallback(RVSoundObj& sound, RVBaseObject& object, std::function<void(std::string_view name)> call);

    int frameID = 0;  // counted by the game driver
};
