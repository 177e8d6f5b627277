// Lets sounds play on the source of its own object, one at a time. It is paused and muted together with the pool.
#pragma once

#include <optional>

#include "audio/AudioManager.h"
#include "engine/routines/Routine.h"

class SingleAudioSource : public IAudioSourceProvider {
public:
    OwnedAudioSource* GetAudioSource() override { return &Source(); }  // whatever plays on it
    OwnedAudioSource& Source();

    // Once set, they hold for all that it plays.
    float Volume() { return Source().source()->volume; }
    float Pitch() { return Source().source()->pitch; }
    void SetVolume(float volume);
    void SetPitch(float pitch);

    void OnPause(bool pause);

    void fields(Fields& f) override { f("keepRolloffProperties", keepRolloffProperties); }

private:
    static Routine joinManager(Ref<SingleAudioSource> single);

    bool keepRolloffProperties = false;  // those of the engine's source stay
    std::optional<OwnedAudioSource> owned;
};
