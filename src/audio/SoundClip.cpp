/*
 * Plays a recording on the source that a provider gives, and enters that source in the play's
 * context. PlayInternal gives up with a warning when there is no provider or source; otherwise it
 * sets the source up and starts it after the requested delay.
 */
#include "audio/SoundClip.h"

#include "engine/log/Log.h"

std::shared_ptr<SoundPlaybackContext> SoundClip::Play(IAudioSourceProvider* provider, Vec3 position) {
    std::shared_ptr<SoundPlaybackContext> play;
    PlayInternal({.provider = provider, .position = position, .properties = SoundProperties()}, play);
    return play;
}

void SoundClip::PlayInternal(const Request& request, std::shared_ptr<SoundPlaybackContext>& play) {
    if (!request.provider) return logWarning("Audio source provider is null. ({})", name());
    OwnedAudioSource* owned = request.provider->GetAudioSource();
    if (!owned || !owned->source()) return logWarning("Could not get an audio source from provider ({})", name());
    if (!play) play = std::make_shared<SoundPlaybackContext>(request.provider);
    // If this play already used the source, its undimmed volume is put back first. Otherwise
    // AddSource would take a faded volume for the full one.
    play->RemoveSource(*owned);

    AudioSource& source = *owned->source();
    lastSource = source;
    source.looping = loop;
    source.setClip(audioClip);
    owned->UpdatePosition(request.position);
    if (request.properties) owned->SetupParametersForPlay(*request.properties);
    play->AddSource(*owned);
    source.play(request.delaySeconds);
}

void SoundClip::Load() {
    if (audioClip) audioClip->loadData();
}

void SoundClip::Unload() {
    if (!audioClip) return;
    // The source may have been given another clip since, and that one must not be cut off.
    if (lastSource && lastSource->clip() == audioClip) lastSource->stop();
    audioClip->unloadData();
}

void SoundClip::fields(Fields& f) {
    f("clip", audioClip);
    f("loop", loop);
}
