// Triggers that play sounds on the pool of sources.
#pragma once

#include <vector>

#include "audio/ISound.h"
#include "audio/SingleAudioSource.h"
#include "audio/SoundTrigger.h"

// One sound. In 3D it comes from its object, or from another that it names, wherever that goes.
class SoundCueTrigger : public SoundTrigger {
public:
    Vec3 EmitterPosition() const;
    void Stop() override;

    void onCreate() override;
    void onStep() override;
    void fields(Fields& f) override;

protected:
    Component* findRunner() override { return AudioManager::Instance(); }
    void PlayInternal() override;

private:
    ISound* sound = nullptr;
    Ref<SceneObject> soundPositionSource;
    Ref<SingleAudioSource> ownSource;  // if its object has one, the sound plays there
    std::shared_ptr<SoundPlaybackContext> playing;
};

// Several, one of which is asked for by name. An event plays the last one again.
class SoundCueTriggerBank : public SoundTrigger {
public:
    using SoundTrigger::Play;
    void Play(std::string_view name);
    void Stop() override;

    void fields(Fields& f) override;

protected:
    Component* findRunner() override { return AudioManager::Instance(); }
    void PlayInternal() override;

private:
    std::vector<ISound*> sounds;
    ISound* selected = nullptr;
    std::shared_ptr<SoundPlaybackContext> playing;
};
