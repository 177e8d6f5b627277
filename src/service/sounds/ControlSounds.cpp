#include "service/sounds/ControlSounds.h"

#include "audio/AudioManager.h"
#include "audio/SoundTrigger.h"
#include "engine/scene/SceneObject.h"

namespace {

void playAt(const Component& control, ISound* sound) {
    if (sound) sound->Play(AudioManager::Instance(), control.object().position());
}

}  // namespace

void AudioButtonClick::onStart() {
    if (auto* button = object().get<ClickableButton>()) button->onClick(*this, [this] { playAt(*this, buttonSound); });
}

void AudioButtonClick::fields(Fields& f) { f("buttonSound", buttonSound); }

void AudioCheckboxToggle::onStart() {
    if (auto* toggle = object().get<ChangingToggle>())
        toggle->onChange(*this, [this](bool) { playAt(*this, toggleSound); });
}

void AudioCheckboxToggle::fields(Fields& f) { f("toggleSound", toggleSound); }
