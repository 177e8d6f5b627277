#include "audio/AudioClasses.h"

#include "audio/MusicPlayerController.h"
#include "audio/SingleAudioSource.h"
#include "engine/scene/Classes.h"

void registerAudioClasses() {
    Classes::add<AudioManager>("AudioManager");
    Classes::add<MusicPlayer>("MusicPlayer");
    Classes::add<MusicPlayerController>("MusicPlayerController");
    Classes::add<SingleAudioSource>("SingleAudioSource");
}
