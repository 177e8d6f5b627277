// The pool of sources on which sounds play; there is one, and the first one stays.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "audio/AudioSourceProvider.h"

class AudioManager : public IAudioSourceProvider {
public:
    static AudioManager* Instance();  // none without one in the scene

    OwnedAudioSource* GetAudioSource() override;
    const std::vector<std::unique_ptr<OwnedAudioSource>>& GetAllAudioSources() const { return pool; }

    // Muted sounds go on in silence; paused ones wait, and new ones still play.
    void SetAudioEnabled(bool enabled);
    bool IsAudioEnabled() const { return isAudioEnabled; }
    void PauseAudio(bool paused);

    // Called with each change, until their owner dies.
    using Listener = std::function<void(bool)>;
    void OnAudioPaused(Component& owner, Listener call) { pauseListeners.push_back({owner, std::move(call)}); }
    void OnAudioEnabled(Component& owner, Listener call) { enableListeners.push_back({owner, std::move(call)}); }

    void FadeInSound(AudioSource& source, float fadeTime);
    void FadeOutSound(AudioSource& source, float fadeTime);

    void onCreate() override;
    void fields(Fields& f) override;

    int numAudioSources = 32;  // 1 to 50; before it is created

private:
    struct Subscription {
        Ref<Component> owner;
        Listener call;
    };
    static void tell(std::vector<Subscription>& listeners, bool value);

    inline static Ref<AudioManager> instance;

    std::vector<std::unique_ptr<OwnedAudioSource>> pool;
    size_t cursor = 0;
    bool isAudioEnabled = true;
    std::vector<Subscription> pauseListeners, enableListeners;
};
