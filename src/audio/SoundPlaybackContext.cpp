/*
 * Keeps the sources, inner plays and retrigger routines of one play, so that they stop and fade
 * together. A source sounds at its recorded volume, or the chosen one, times level; setLevel()
 * works this out and passes level on to the children. Fades run as routines on the provider and
 * hold the play by shared pointer, so it lives until they end.
 */
#include "audio/SoundPlaybackContext.h"

#include <algorithm>

#include "engine/time/Time.h"

bool SoundPlaybackContext::IsPlaying() const {
    // Running retriggers count too, so a play that is silent between two repeats is still playing.
    return std::ranges::any_of(retriggers, &RoutineRef::isRunning) ||
           std::ranges::any_of(parts, [](const Part& part) { return part.source && part.source->isBusy(); }) ||
           std::ranges::any_of(children, &SoundPlaybackContext::IsPlaying);
}

void SoundPlaybackContext::StopPlayback() {
    // A second stop must not start the fade-out over again.
    if (fadingOut.isRunning()) return;
    fadingIn.stop();
    if (fadeOutTime > 0.0f && provider && provider->isAwake())
        fadingOut = startRoutine(*provider, fadeOut(shared_from_this(), fadeOutTime));
    else
        StopSources();
}

void SoundPlaybackContext::StopSources() {
    for (const Part& part : parts)
        if (part.source && part.source->source()) part.source->source()->stop();
    // Cleared before setLevel(), so that the sources get back the volumes recorded in parts.
    chosenVolume.reset();
    setLevel(1.0f);  // or a source that keeps its volume would stay silent
    // SoundCue calls Initialise() on the outermost play, so the children have no fade-out time and
    // stop at once.
    for (const Shared& child : children) child->StopPlayback();
    for (RoutineRef& retrigger : retriggers) retrigger.stop();
    retriggers.clear();
}

void SoundPlaybackContext::SetVolume(float volume) {
    chosenVolume = volume;
    for (const Shared& child : children) child->SetVolume(volume);
    // Applies the new volume without disturbing a fade: 0.5 chosen at level 0.4 gives 0.2.
    setLevel(level);
}

void SoundPlaybackContext::SetPitch(float pitch) {
    for (const Part& part : parts)
        if (part.source && part.source->source()) part.source->source()->pitch = pitch;
}

void SoundPlaybackContext::UpdatePosition(Vec3 position) {
    for (const Part& part : parts)
        if (part.source) part.source->UpdatePosition(position);
}

void SoundPlaybackContext::RemoveSource(OwnedAudioSource& source) {
    std::erase_if(parts, [&](const Part& known) {
        if (known.source != &source) return false;
        source.source()->volume = known.volume;
        return true;
    });
}

// A play that repeats for hours keeps only what still sounds.
void SoundPlaybackContext::AddSource(OwnedAudioSource& source) {
    std::erase_if(parts, [](const Part& known) { return !known.source; });
    // Recorded before the next line turns it down: 0.8 at level 0.5 is kept as 0.8 and heard at
    // 0.4.
    parts.push_back({source, source.source()->volume});
    source.source()->volume = chosenVolume.value_or(source.source()->volume) * level;
}

void SoundPlaybackContext::AddChildContext(Shared child) {
    std::erase_if(children, [](const Shared& known) { return !known->IsPlaying(); });
    // A child that joins in mid-fade, or after SetVolume(), has to be as loud as the rest.
    if (chosenVolume) child->SetVolume(*chosenVolume);
    child->setLevel(level);
    children.push_back(std::move(child));
}

void SoundPlaybackContext::Initialise(const SoundProperties& properties) {
    fadeOutTime = properties.fadeOutTime;
    fadingIn.stop();
    if (properties.fadeInTime > 0.0f && provider)
        fadingIn = startRoutine(*provider, fadeIn(shared_from_this(), properties.fadeInTime));
}

Routine SoundPlaybackContext::fadeIn(Shared play, float seconds) {
    for (float share = 0.0f; share < 1.0f; share += Time::unscaledDelta() / seconds) {
        play->setLevel(share);
        co_await nextFrame();
    }
    // The steps need not land on 1: at 0.3 a frame the last is 0.9.
    play->setLevel(1.0f);
}

// From where it is: a sound stopped while it fades in must not get louder.
Routine SoundPlaybackContext::fadeOut(Shared play, float seconds) {
    while (play->level > 0.0f) {
        co_await nextFrame();
        // seconds is the time from full level down, so a fade from 0.5 with 2 seconds ends after
        // 1.
        play->setLevel(std::max(play->level - Time::unscaledDelta() / seconds, 0.0f));
    }
    play->StopSources();
}

void SoundPlaybackContext::setLevel(float newLevel) {
    level = newLevel;
    for (const Part& part : parts)
        if (part.source && part.source->source())
            part.source->source()->volume = chosenVolume.value_or(part.volume) * level;
    for (const Shared& child : children) child->setLevel(level);
}
