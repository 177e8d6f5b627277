/*
 * Turns trigger events into plays and keeps the handle of the latest, so that Stop() can reach it.
 * PlayInternal() settles which sound plays, on which provider and where; both triggers then share
 * the two helpers below. The single trigger prefers a source on its own object to the pool and
 * goes on moving a 3D sound at every step.
 */
#include "audio/SoundCueTrigger.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

namespace {

// What was played too soon after the last time gives no handle: then the last one still is the one to stop.
void play(ISound& sound, IAudioSourceProvider* provider, Vec3 position,
          std::shared_ptr<SoundPlaybackContext>& playing) {
    if (auto play = sound.Play(provider, position)) playing = std::move(play);
}

void stop(std::shared_ptr<SoundPlaybackContext>& playing) {
    if (!playing || !playing->IsPlaying()) return;
    playing->StopPlayback();
    // The handle can go while the sound still fades out, since the fading routine holds the play
    // itself.
    playing.reset();
}

}  // namespace

Vec3 SoundCueTrigger::EmitterPosition() const {
    return soundPositionSource ? soundPositionSource->position() : object().position();
}

void SoundCueTrigger::onCreate() {
    ownSource = object().get<SingleAudioSource>();
    SoundTrigger::onCreate();
}

void SoundCueTrigger::PlayInternal() {
    if (!sound) return;
    IAudioSourceProvider* provider = AudioManager::Instance();
    if (ownSource && ownSource->object().isAwake()) provider = ownSource.get();  // what is hidden falls silent
    play(*sound, provider, EmitterPosition(), playing);
}

void SoundCueTrigger::Stop() { stop(playing); }

void SoundCueTrigger::onStep() {
    SoundTrigger::onStep();
    if (playing && sound && sound->PlaysIn3DSpace()) playing->UpdatePosition(EmitterPosition());
}

void SoundCueTrigger::fields(Fields& f) {
    SoundTrigger::fields(f);
    f("sound", sound);
    f("soundPositionSource", soundPositionSource);
}

void SoundCueTriggerBank::Play(std::string_view name) {
    const auto known = std::ranges::find_if(sounds, [&](const ISound* each) { return each && each->name() == name; });
    // An unknown name clears the selection, so later events play nothing until a known one is
    // asked for.
    selected = known == sounds.end() ? nullptr : *known;
    if (selected) SoundTrigger::Play();
}

void SoundCueTriggerBank::PlayInternal() {
    if (selected) play(*selected, AudioManager::Instance(), object().position(), playing);
}

void SoundCueTriggerBank::Stop() { stop(playing); }

void SoundCueTriggerBank::fields(Fields& f) {
    SoundTrigger::fields(f);
    f("sounds", sounds);
}
