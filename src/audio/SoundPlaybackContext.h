// The handle of one play: stops, fades, moves and re-pitches all that it started. The play goes on when nobody holds
// it.
#pragma once

#include <memory>
#include <vector>

#include "audio/AudioSourceProvider.h"
#include "engine/routines/Routine.h"

class SoundPlaybackContext : public std::enable_shared_from_this<SoundPlaybackContext> {
public:
    explicit SoundPlaybackContext(Ref<IAudioSourceProvider> provider, float volume = 1.0f)
        : provider(provider), ownVolume(volume) {}

    bool IsPlaying() const;  // also while all sounds are paused
    void StopPlayback();     // fades out first, if its cue says so
    void StopSources();      // at once
    void SetVolume(float volume);
    void SetPitch(float pitch);          // of its own sources, not of the cues inside
    void UpdatePosition(Vec3 position);  // the same

    // for the sounds that make it
    void AddSource(OwnedAudioSource& source);
    void AddChildContext(std::shared_ptr<SoundPlaybackContext> child);
    void AddRetriggerRoutine(RoutineRef routine) { retriggers.push_back(std::move(routine)); }
    void Initialise(const SoundProperties& properties);  // of the outermost cue; may start a fade-in

private:
    using Shared = std::shared_ptr<SoundPlaybackContext>;
    static Routine fadeIn(Shared play, float seconds);
    static Routine fadeOut(Shared play, float seconds);
    void setLevel(float level);

    Ref<IAudioSourceProvider> provider;
    std::vector<Shared> children;
    std::vector<Ref<OwnedAudioSource>> sources;
    std::vector<RoutineRef> retriggers;
    RoutineRef fadingIn, fadingOut;
    float fadeOutTime = 0.0f;
    float fadeLevel = 1.0f;
    float ownVolume;  // what it plays is as loud as this, times the volumes of the plays above
};
