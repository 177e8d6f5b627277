/*
 * Gives its object one source of its own, made at first use, and routes volume, pitch and pause to
 * it. Source() makes it and starts joinManager, which waits for the AudioManager and then follows
 * its mute and pause events.
 */
#include "audio/SingleAudioSource.h"

#include "engine/scene/SceneObject.h"

OwnedAudioSource& SingleAudioSource::Source() {
    if (owned) return *owned;
    AudioSource* source = object().get<AudioSource>();
    owned.emplace(source ? *source : object().add<AudioSource>());
    owned->KeepAudioSourceRolloffProperties = keepRolloffProperties;
    // owned has to be filled before this: joinManager can call Source() through mute, and an empty
    // owned would start another routine.
    startRoutine(*this, joinManager(*this), WhileHidden::GoOn);
    return *owned;
}

Routine SingleAudioSource::joinManager(Ref<SingleAudioSource> single) {
    while (!AudioManager::Instance()) co_await nextFrame();
    AudioManager& manager = *AudioManager::Instance();
    const auto mute = [single](bool enabled) { single->Source().source()->muted = !enabled; };
    if (!manager.IsAudioEnabled()) mute(false);
    manager.OnAudioEnabled(*single, mute);
    manager.OnAudioPaused(*single, [single](bool paused) { single->OnPause(paused); });
}

void SingleAudioSource::SetVolume(float volume) {
    Source().KeepAudioSourceVolumeProperty = true;
    Source().source()->volume = volume;
}

void SingleAudioSource::SetPitch(float pitch) {
    Source().KeepAudioSourcePitchProperty = true;
    Source().source()->pitch = pitch;
}

void SingleAudioSource::OnPause(bool pause) {
    AudioSource& source = *Source().source();
    pause ? source.pause() : source.resume();
}
