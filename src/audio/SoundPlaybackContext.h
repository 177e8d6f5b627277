// The handle of one play: stops, fades, moves and re-pitches all that it started. The play goes on when nobody holds
// it, and while the game stands still.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "audio/AudioSourceProvider.h"
#include "engine/routines/Routine.h"

class SoundPlaybackContext : public std::enable_shared_from_this<SoundPlaybackContext> {
public:
    explicit SoundPlaybackContext(Ref<IAudioSourceProvider> provider) : provider(provider) {}

    bool IsPlaying() const;              // also while all sounds are paused
    void StopPlayback();                 // fades out first, if its cue says so
    void StopSources();                  // at once
    void SetVolume(float volume);        // of all its sounds, in place of what their cues drew
    void SetPitch(float pitch);          // of its own sources, not of the cues inside
    void UpdatePosition(Vec3 position);  // the same

    // for the sounds that make it
    void RemoveSource(OwnedAudioSource& source);  // before it is set up anew
    void AddSource(OwnedAudioSource& source);     // once it is set up
    void AddChildContext(std::shared_ptr<SoundPlaybackContext> child);
    void AddRetriggerRoutine(RoutineRef routine) { retriggers.push_back(std::move(routine)); }
    void Initialise(const SoundProperties& properties);  // of the outermost cue; may start a fade-in

private:
    using Shared = std::shared_ptr<SoundPlaybackContext>;
    struct Part {
        Ref<OwnedAudioSource> source;
        float volume;  // while nothing is turned down
    };
    static Routine fadeIn(Shared play, float seconds);
    static Routine fadeOut(Shared play, float seconds);
    void setLevel(float newLevel);

    Ref<IAudioSourceProvider> provider;
    std::vector<Shared> children;
    std::vector<Part> parts;
    std::vector<RoutineRef> retriggers;
    RoutineRef fadingIn, fadingOut;
    float fadeOutTime = 0.0f;
    std::optional<float> chosenVolume;
    float level = 1.0f;  // by which the outermost play has faded
};
