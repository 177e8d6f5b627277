#include "audio/AudioClasses.h"

#include "audio/SingleAudioSource.h"
#include "engine/scene/Classes.h"

void registerAudioClasses() {
    Classes::add<AudioManager>("AudioManager");
    Classes::add<SingleAudioSource>("SingleAudioSource");
}
