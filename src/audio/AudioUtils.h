// Fades of a single source, in real time, as sound itself. They end early when it stops.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/routines/Routine.h"

namespace AudioUtils {

Routine FadeIn(Ref<AudioSource> source, float fadeTime);   // starts it; up to the volume that it has
Routine FadeOut(Ref<AudioSource> source, float fadeTime);  // leaves it stopped, at volume 0

}  // namespace AudioUtils
