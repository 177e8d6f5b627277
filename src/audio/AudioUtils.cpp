/*
 * Changes a source's volume a little each frame, with the share of time left as the measure. The
 * source is checked again after each wait, because it may be gone by then.
 */
#include "audio/AudioUtils.h"

#include "engine/time/Time.h"

Routine AudioUtils::FadeIn(Ref<AudioSource> source, float fadeTime) {
    if (!source) co_return;
    const float target = source->volume;
    source->play();
    for (float left = fadeTime; left > 0.0f && source && source->isPlaying(); left -= Time::unscaledDelta()) {
        // With a target of 0.8 and 1.5 of 2 seconds left, this gives 0.8 * (1 - 0.75) = 0.2. A
        // fade time of 0 never gets here, so nothing is divided by it.
        source->volume = target * (1.0f - left / fadeTime);
        co_await nextFrame();
    }
    if (source) source->volume = target;
}

Routine AudioUtils::FadeOut(Ref<AudioSource> source, float fadeTime) {
    const float start = source ? source->volume : 0.0f;
    for (float left = fadeTime; left > 0.0f && source && source->isPlaying(); left -= Time::unscaledDelta()) {
        source->volume = start * left / fadeTime;
        co_await nextFrame();
    }
    if (!source) co_return;
    source->volume = 0.0f;
    source->stop();
}
