/*
 * Both components answer an event of their control with their one sound, played where the control
 * stands. If no sound is set, playAt() does nothing and logs nothing.
 */
#include "service/sounds/ControlSounds.h"

#include "audio/AudioManager.h"
#include "engine/scene/SceneObject.h"

namespace {

void playAt(const Component& control, ISound* sound) {
    if (sound) sound->Play(AudioManager::Instance(), control.object().position());
}

}  // namespace

void AudioButtonClick::onClicked() { playAt(*this, buttonSound); }

void AudioButtonClick::fields(Fields& f) { f("buttonSound", buttonSound); }

void AudioCheckboxToggle::onChanged() { playAt(*this, toggleSound); }

void AudioCheckboxToggle::fields(Fields& f) { f("toggleSound", toggleSound); }
