// Plays the game's sounds and music by clip name. Each sound has a player of its own, made when it is loaded.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "framework/sounds/SfxItem.h"
#include "framework/sprites/RVBaseObject.h"

struct RVSoundObj {
    std::string soundName;
    Ref<AudioSource> aSource;
    std::vector<Ref<RVBaseObject>> loopAttachments;  // the sound loops for as long as one of them lives
    double lastOneShot = -1.0;                       // when, by Time::game()
    Ref<RVBaseObject> soundCompleteCallbackObj;      // waits for the end of the sound
};

class RVSoundManager : public Component {
public:
    static RVSoundManager* instance() { return _instance.get(); }  // none before its object exists

    // Every clip's name, repeats included; the first sound of a name stays.
    std::vector<std::string> loadSoundsInFolder(std::string_view folder);
    int numSoundsLoaded() const { return static_cast<int>(_soundDictionary.size()); }
    RVSoundObj* getSoundObjByName(std::string_view name);

    // Nothing, with a warning, for an unknown name; silently for an empty one, and while sound effects are off. The
    // same one-shot is held back when it comes again within a fiftieth of a second.
    RVSoundObj* playSoundByName(std::string_view name, bool oneShot = false, float volume = 1.0f, bool isMusic = false);
    RVSoundObj* playSoundObj(RVSoundObj& sound, bool oneShot = false, float volume = 1.0f, bool isMusic = false);
    RVSoundObj* playSoundObj(const SfxItem& item) { return playSoundByName(item.name, false, item.volume); }
    static void stopSound(RVSoundObj* sound);
    void stopSoundByName(std::string_view name);

    void setMusic(std::string_view name, bool loop = true);
    void pauseMusic(bool pause);  // what comes meanwhile waits as well
    void stopMusic();
    void ChangeMusicVolume();  // after the setting changed
    void MuteMusic();

    // One-shots and attached loops: shots, hits and flames, which sound in crowds. 1 as ever, 0 silent.
    void setCrowdVolume(float volume) { crowd->volume = volume; }

    void startAttachedLoop(RVBaseObject& source, RVSoundObj& loop, float volume);
    // Calls once when the sound plays no more, unless the object died before.
    void attachSoundCompleteCallback(RVSoundObj& sound, RVBaseObject& object,
                                     std::function<void(std::string_view soundName)> call);

    int frameID = 0;  // counted by the game driver

    void onCreate() override;
    void onStep() override;

private:
    RVSoundObj* find(std::string_view name);

    inline static Ref<RVSoundManager> _instance;

    std::map<std::string, RVSoundObj, std::less<>> _soundDictionary;
    std::vector<RVSoundObj*> _activeLoops;
    std::string _currentMusic;
    bool isMusicPaused = false;
    std::shared_ptr<AudioGroup> crowd = std::make_shared<AudioGroup>();
};
