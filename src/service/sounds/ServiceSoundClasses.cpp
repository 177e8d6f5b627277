/*
 * Registers the three sound components under the names by which templates can ask for them.
 */
#include "service/sounds/ServiceSoundClasses.h"

#include "engine/scene/Classes.h"
#include "service/sounds/CVPlusAudioCues.h"
#include "service/sounds/ControlSounds.h"

void registerServiceSoundClasses() {
    Classes::add<AudioButtonClick>("AudioButtonClick");
    Classes::add<AudioCheckboxToggle>("AudioCheckboxToggle");
    Classes::add<CVPlusAudioCues>("CVPlusAudioCues");
}
