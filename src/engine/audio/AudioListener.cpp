/*
 * Keeps the enabled listeners in the order they woke; when the front one is disabled, the next
 * takes over.
 */
#include "engine/audio/AudioListener.h"

#include <vector>

namespace {

std::vector<AudioListener*> awakeListeners;

}  // namespace

AudioListener* AudioListener::current() { return awakeListeners.empty() ? nullptr : awakeListeners.front(); }
void AudioListener::onEnable() { awakeListeners.push_back(this); }
void AudioListener::onDisable() { std::erase(awakeListeners, this); }
