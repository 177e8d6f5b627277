// A recording as a sound. By itself it plays everywhere the same, as loud as it was recorded.
#pragma once

#include "audio/ISound.h"

class SoundClip : public ISound {
public:
    using ISound::ISound;

    std::shared_ptr<AudioClip> audioClip;
    bool loop = false;

    std::shared_ptr<SoundPlaybackContext> Play(IAudioSourceProvider* provider, Vec3 position) override;
    void PlayInternal(const Request& request, std::shared_ptr<SoundPlaybackContext>& play) override;
    void Load() override;
    void Unload() override;
    bool IsLoopOrContinuous() const override { return loop; }
    bool PlaysIn3DSpace() const override { return lastSource && lastSource->spatialBlend > 0.0f; }

    void fields(Fields& f);

private:
    Ref<AudioSource> lastSource;
};
