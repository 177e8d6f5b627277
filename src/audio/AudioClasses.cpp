/*
 * Enters the audio components in the engine's classes, each under a text equal to its C++ name.
 * Type and text are separate arguments, so renaming a type does not change the name it is
 * registered under.
 */
#include "audio/AudioClasses.h"

#include "audio/MusicPlayerController.h"
#include "audio/MusicTriggers.h"
#include "audio/SoundEmitterPath.h"
#include "engine/scene/Classes.h"

void registerAudioClasses() {
    Classes::add<AudioManager>("AudioManager");
    Classes::add<MusicCueTrigger>("MusicCueTrigger");
    Classes::add<MusicPlayer>("MusicPlayer");
    Classes::add<MusicPlayerController>("MusicPlayerController");
    Classes::add<MusicPlaylistTrigger>("MusicPlaylistTrigger");
    Classes::add<SingleAudioSource>("SingleAudioSource");
    Classes::add<SoundCueTrigger>("SoundCueTrigger");
    Classes::add<SoundCueTriggerBank>("SoundCueTriggerBank");
    Classes::add<SoundEmitterPath>("SoundEmitterPath");
}
