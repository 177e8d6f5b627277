// Where sounds get what they play on.
#pragma once

#include "audio/SoundProperties.h"

// One engine source, as a provider hands it out. Plays hold a Ref to it, which reads as none once another play has it.
class OwnedAudioSource : public Referable {
public:
    explicit OwnedAudioSource(AudioSource& source) : engineSource(source) {}

    AudioSource* source() const { return engineSource.get(); }
    bool isBusy() const { return engineSource && (engineSource->isPlaying() || engineSource->isPaused()); }

    void RemoveAllOwnership();
    void SetupParametersForPlay(const SoundProperties& properties);
    void UpdatePosition(Vec3 position);  // of its object

    // what of a sound's properties it doesn't take over
    bool KeepAudioSourceRolloffProperties = false;
    bool KeepAudioSourceVolumeProperty = false;
    bool KeepAudioSourcePitchProperty = false;

    bool IsPaused = false;  // by its provider, with all others

private:
    Ref<AudioSource> engineSource;
};

// Fades and repetitions of what it plays are routines of this component.
class IAudioSourceProvider : public Component {
public:
    virtual OwnedAudioSource* GetAudioSource() = 0;  // none while all are busy
};
