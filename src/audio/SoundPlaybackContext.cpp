#include "audio/SoundPlaybackContext.h"

#include <algorithm>

#include "engine/time/Time.h"

bool SoundPlaybackContext::IsPlaying() const {
    return std::ranges::any_of(retriggers, &RoutineRef::isRunning) ||
           std::ranges::any_of(sources, [](const auto& source) { return source && source->isBusy(); }) ||
           std::ranges::any_of(children, &SoundPlaybackContext::IsPlaying);
}

void SoundPlaybackContext::StopPlayback() {
    if (fadingOut.isRunning()) return;
    fadingIn.stop();
    if (fadeOutTime > 0.0f && provider && provider->isAwake())
        fadingOut = startRoutine(*provider, fadeOut(shared_from_this(), fadeOutTime));
    else
        StopSources();
}

void SoundPlaybackContext::StopSources() {
    for (const auto& source : sources)
        if (source && source->source()) source->source()->stop();
    for (const Shared& child : children) child->StopPlayback();
    for (RoutineRef& retrigger : retriggers) retrigger.stop();
    retriggers.clear();
}

void SoundPlaybackContext::SetVolume(float volume) {
    ownVolume = volume;
    setLevel(1.0f);
}

void SoundPlaybackContext::SetPitch(float pitch) {
    for (const auto& source : sources)
        if (source && source->source()) source->source()->pitch = pitch;
}

void SoundPlaybackContext::UpdatePosition(Vec3 position) {
    for (const auto& source : sources)
        if (source) source->UpdatePosition(position);
}

// A play that repeats for hours keeps only what still sounds.
void SoundPlaybackContext::AddSource(OwnedAudioSource& source) {
    std::erase_if(sources, [&](const auto& known) { return !known || known == &source; });
    sources.emplace_back(source);
}

void SoundPlaybackContext::AddChildContext(Shared child) {
    std::erase_if(children, [](const Shared& known) { return !known->IsPlaying(); });
    children.push_back(std::move(child));
}

void SoundPlaybackContext::Initialise(const SoundProperties& properties) {
    fadeOutTime = properties.fadeOutTime;
    fadingIn.stop();
    if (properties.fadeInTime > 0.0f && provider)
        fadingIn = startRoutine(*provider, fadeIn(shared_from_this(), properties.fadeInTime));
}

Routine SoundPlaybackContext::fadeIn(Shared play, float seconds) {
    for (play->fadeLevel = 0.0f; play->fadeLevel < 1.0f; play->fadeLevel += Time::delta() / seconds) {
        play->setLevel(play->fadeLevel);
        co_await nextFrame();
    }
    play->setLevel(play->fadeLevel = 1.0f);
}

// From where it is: a sound stopped while it fades in must not get louder.
Routine SoundPlaybackContext::fadeOut(Shared play, float seconds) {
    while (play->fadeLevel > 0.0f) {
        co_await nextFrame();
        play->fadeLevel = std::max(play->fadeLevel - Time::delta() / seconds, 0.0f);
        play->setLevel(play->fadeLevel);
    }
    play->StopSources();
}

void SoundPlaybackContext::setLevel(float level) {
    for (const auto& source : sources)
        if (source && source->source()) source->source()->volume = ownVolume * level;
    for (const Shared& child : children) child->setLevel(ownVolume * level);
}
