/*
 * Plays sounds by name from a dictionary that gives each loaded clip one AudioSource, so folders
 * must be loaded before anything can be heard. Music and effects both go through playSoundObj,
 * which applies the settings and the volume. The current music is remembered by name, and the
 * calls that pause, mute or stop it look it up again. Loops are started for objects instead, and
 * onStep pauses them with the battle and ends them when their objects are gone.
 */
#include "framework/sounds/RVSoundManager.h"

#include <algorithm>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "framework/storage/GE_Settings.h"

namespace {

// In game time, for each sound by itself: of requests at 1.000, 1.010 and 1.025 seconds the first
// and the third are heard.
constexpr double minTimeBetweenOneShots = 0.02;
constexpr float musicLoudness = 0.5f;  // below the sounds

// Loops belong to things in the battle, and stand still with it.
void pauseOrResume(const RVSoundObj& loop) {
    // Checked at each step for active loops, so switching the effects off or on reaches loops that
    // are already playing.
    if (Time::scale() > 0.0f && GE_Settings::SoundEffects)
        loop.aSource->resume();
    else
        loop.aSource->pause();
}

// Twice as fast, a battle makes twice as many sounds, which add up.
float crowdVolume() { return 1.0f / std::sqrt(std::max(Time::scale(), 1.0f)); }

}  // namespace

void RVSoundManager::onCreate() { _instance = this; }

std::vector<std::string> RVSoundManager::loadSoundsInFolder(std::string_view folder) {
    std::vector<std::string> names;
    for (const std::shared_ptr<AudioClip>& clip : AudioClip::loadFolder(folder)) {
        // The name is returned even for a duplicate, whose clip is ignored: the one loaded first
        // keeps the name.
        names.push_back(clip->name());
        if (_soundDictionary.contains(clip->name())) {
            logWarning("duplicate sound with the name: {}", clip->name());
            continue;
        }
        AudioSource& source = object().add<AudioSource>();
        source.setClip(clip);
        // Pointers to these entries are handed out and kept in _activeLoops, so an entry must stay
        // at its address while it is in use.
        _soundDictionary.emplace(clip->name(), RVSoundObj{.soundName = clip->name(), .aSource = source});
    }
    return names;
}

// Gives null without a warning, for callers to whom a missing name is normal, such as stopMusic
// when no music plays.
RVSoundObj* RVSoundManager::find(std::string_view name) {
    const auto found = _soundDictionary.find(name);
    return found == _soundDictionary.end() ? nullptr : &found->second;
}

RVSoundObj* RVSoundManager::getSoundObjByName(std::string_view name) {
    RVSoundObj* sound = find(name);
    if (!sound) logWarning("couldn't find sound named: {}", name);
    return sound;
}

RVSoundObj* RVSoundManager::playSoundByName(std::string_view name, bool oneShot, float volume, bool isMusic) {
    if (RVSoundObj* sound = find(name)) return playSoundObj(*sound, oneShot, volume, isMusic);
    // An empty name is a quiet way to play nothing.
    if (!name.empty()) logWarning("could not find sound named: {}", name);
    return nullptr;
}

RVSoundObj* RVSoundManager::playSoundObj(RVSoundObj& sound, bool oneShot, float volume, bool isMusic) {
    if (!isMusic && !GE_Settings::SoundEffects) return nullptr;
    sound.aSource->group = oneShot ? crowd : nullptr;
    // At a time scale of 4 effects play at 1 / sqrt(4) = half their volume. Scales below 1 count
    // as 1, which also avoids a division by zero when time stands still.
    volume *= isMusic ? GE_Settings::MusicVolume : crowdVolume();
    if (!oneShot) {
        sound.aSource->volume = volume;
        sound.aSource->play();
    } else if (Time::game() - sound.lastOneShot >= minTimeBetweenOneShots) {
        sound.aSource->playOneShot(volume);
        sound.lastOneShot = Time::game();
    }
    // Returned as well when a one-shot was left out for following too closely, so a result does
    // not mean that it was heard.
    return &sound;
}

void RVSoundManager::stopSound(RVSoundObj* sound) {
    if (!sound) return;
    sound->aSource->stop();
    sound->aSource->looping = false;  // or it would go on for ever when it is played alone
}

void RVSoundManager::stopSoundByName(std::string_view name) { stopSound(find(name)); }

void RVSoundManager::setMusic(std::string_view name, bool loop) {
    // Asking for the current music again does not restart it, nor does it change whether it loops.
    if (name == _currentMusic) return;
    // Before the new name is stored, because stopMusic finds the old music by _currentMusic.
    stopMusic();
    _currentMusic = name;
    if (RVSoundObj* music = playSoundByName(name, false, musicLoudness, true)) music->aSource->looping = loop;
    // A pause outlasts the change of music: the new piece is started and halted at once.
    if (isMusicPaused) pauseMusic(true);
}

void RVSoundManager::pauseMusic(bool pause) {
    isMusicPaused = pause;
    const RVSoundObj* music = find(_currentMusic);
    if (!music) return;
    if (pause)
        music->aSource->pause();
    else
        music->aSource->resume();
}

void RVSoundManager::stopMusic() {
    stopSoundByName(_currentMusic);
    _currentMusic.clear();
}

void RVSoundManager::ChangeMusicVolume() {
    // The same product as when the music starts, so a setting of 0.8 gives 0.4. It also ends a
    // MuteMusic, which leaves the setting alone.
    if (const RVSoundObj* music = find(_currentMusic))
        music->aSource->volume = GE_Settings::MusicVolume * musicLoudness;
}

void RVSoundManager::MuteMusic() {
    if (const RVSoundObj* music = find(_currentMusic)) music->aSource->volume = 0.0f;
}

void RVSoundManager::startAttachedLoop(RVBaseObject& source, RVSoundObj& loop, float volume) {
    if (std::ranges::find(loop.loopAttachments, &source) != loop.loopAttachments.end()) return;
    loop.loopAttachments.emplace_back(source);
    if (std::ranges::find(_activeLoops, &loop) == _activeLoops.end()) _activeLoops.push_back(&loop);
    // A loop that already sounds or is paused goes on as it is, so the volume of a later object
    // has no effect.
    if (loop.aSource->isPlaying() || loop.aSource->isPaused()) return;
    loop.aSource->volume = volume;
    loop.aSource->group = crowd;
    loop.aSource->looping = true;
    loop.aSource->play();
    // A loop that starts while the battle stands still must wait with it.
    pauseOrResume(loop);
}

void RVSoundManager::attachSoundCompleteCallback(RVSoundObj& sound, RVBaseObject& object,
                                                 std::function<void(std::string_view)> call) {
    if (sound.soundCompleteCallbackObj)
        logInfo("sound ({}) already has an active callback: {}", sound.soundName,
                sound.soundCompleteCallbackObj->object().name());
    sound.soundCompleteCallbackObj = object;
    sound.aSource->whenDone(object, [&sound, call = std::move(call)] {
        sound.soundCompleteCallbackObj = nullptr;  // first, for the call may attach the next one
        call(sound.soundName);
    });
}

void RVSoundManager::onStep() {
    std::erase_if(_activeLoops, [](RVSoundObj* loop) {
        // Attachments turn empty when their objects are destroyed; the loop stops in the step that
        // finds none left, without a call from outside.
        std::erase_if(loop->loopAttachments, [](const auto& attachment) { return !attachment; });
        pauseOrResume(*loop);
        if (!loop->loopAttachments.empty()) return false;
        stopSound(loop);
        return true;
    });
}
