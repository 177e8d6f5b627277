/*
 * Keeps a fixed pool of sources, made as child objects when the manager is created, and lends out
 * one that is idle. Muting and pausing go over the whole pool first and tell the listeners
 * afterwards, so these find the sources already changed. Fades run as routines of the manager.
 */
#include "audio/AudioManager.h"

#include <algorithm>

#include "audio/AudioUtils.h"
#include "audio/Within.h"
#include "engine/scene/Scene.h"

AudioManager* AudioManager::Instance() {
    if (!instance) instance = Scene::find<AudioManager>();
    return instance.get();
}

void AudioManager::onCreate() {
    // A second manager takes its whole object with it, before it has built any sources.
    if (const AudioManager* first = Instance(); first && first != this) return object().destroy();
    instance = this;
    for (int index = 0; index < numAudioSources; ++index) {
        AudioSource& source = SceneObject::create(fmt::format("AudioSource{}", index), &object()).add<AudioSource>();
        source.muted = !isAudioEnabled;
        pool.push_back(std::make_unique<OwnedAudioSource>(source));
    }
}

void AudioManager::fields(Fields& f) { readWithin(f, "numAudioSources", numAudioSources, 1.0f, 50.0f); }

OwnedAudioSource* AudioManager::GetAudioSource() {
    // A busy source moves the cursor on, round the end: with 3 sources, (2 + 1) % 3 leads from 2
    // to 0. One full round without an idle one gives none.
    for (size_t tried = 0; tried < pool.size(); ++tried, cursor = (cursor + 1) % pool.size()) {
        OwnedAudioSource& source = *pool[cursor];
        if (source.isBusy()) continue;
        source.RemoveAllOwnership();
        source.SetupParametersForPlay({});  // nothing of what played before shall be heard in what comes
        return &source;
    }
    return nullptr;
}

void AudioManager::SetAudioEnabled(bool enabled) {
    if (isAudioEnabled == enabled) return;
    isAudioEnabled = enabled;
    for (const auto& owned : pool)
        if (AudioSource* source = owned->source()) source->muted = !enabled;
    tell(enableListeners, enabled);
}

void AudioManager::PauseAudio(bool paused) {
    for (const auto& owned : pool) {
        AudioSource* source = owned->source();
        if (!source) continue;
        if (paused && source->isPlaying()) {
            // Marks only what was playing, so that resuming leaves alone what was paused by other
            // means.
            owned->IsPaused = true;
            source->pause();
        } else if (!paused && std::exchange(owned->IsPaused, false)) {
            source->resume();
        }
    }
    tell(pauseListeners, paused);
}

void AudioManager::tell(std::vector<Subscription>& listeners, bool value) {
    std::erase_if(listeners, [](const Subscription& known) { return !known.owner; });
    // Goes through a copy, as a listener may subscribe another while it is called. The owner is
    // checked again because an earlier call may have destroyed it.
    for (const Subscription& listener : std::vector(listeners))
        if (listener.owner) listener.call(value);
}

void AudioManager::FadeInSound(AudioSource& source, float fadeTime) {
    startRoutine(*this, AudioUtils::FadeIn(source, fadeTime));
}

void AudioManager::FadeOutSound(AudioSource& source, float fadeTime) {
    startRoutine(*this, AudioUtils::FadeOut(source, fadeTime));
}
