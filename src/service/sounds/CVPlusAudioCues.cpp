/*
 * Turns a request for a cue into one sound at one place. The static calls pass a pointer to a
 * member and a complaint to play(), which looks the sound up in the catalogue that Instance()
 * finds. KeyboardSounds stands apart: a catalogue hands it two sounds when it starts, and from
 * then on it plays them without asking a catalogue.
 */
#include "service/sounds/CVPlusAudioCues.h"

#include "audio/AudioManager.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"

CVPlusAudioCues* CVPlusAudioCues::Instance() {
    // The scene is searched again as long as there is none, so calls made before a catalogue
    // exists do not spoil later ones.
    if (!instance) instance = Scene::find<CVPlusAudioCues>();
    return instance.get();
}

// A pointer to a member can be passed before anyone knows whether there is a catalogue. No
// catalogue and a cue left unset end alike: the complaint is logged and nothing plays. Without a
// place the sound comes from the origin.
void CVPlusAudioCues::play(ISound* CVPlusAudioCues::*cue, std::string_view complaint) {
    const CVPlusAudioCues* catalogue = Instance();
    ISound* sound = catalogue ? catalogue->*cue : nullptr;
    if (!sound) return logError("{}", complaint);
    sound->Play(AudioManager::Instance(), place ? place->position() : Vec3(0.0f));
}

void CVPlusAudioCues::PlayKeyboardEnter() {
    play(&CVPlusAudioCues::keyboardEnter, "CVPSoundCue  missing: KeyboardEnter");
}
void CVPlusAudioCues::PlayKeyboardGeneric() {
    play(&CVPlusAudioCues::keyboardGeneric, "CVPSoundCue  missing: KeyboardGeneric");
}
void CVPlusAudioCues::PlayButtonNavigate() {
    play(&CVPlusAudioCues::buttonNavigate, "CVPSoundCue missing: ButtonNavigate");
}
void CVPlusAudioCues::PlayButtonToggle() { play(&CVPlusAudioCues::buttonToggle, "CVPSoundCue missing: ButtonToggle"); }
void CVPlusAudioCues::PlayButtonGeneric() {
    play(&CVPlusAudioCues::buttonGeneric, "CVPSoundCue missing: ButtonGeneric");
}
void CVPlusAudioCues::PlayButtonOpenUI() { play(&CVPlusAudioCues::buttonOpenUI, "CVPSoundCue missing: buttonOpenUI"); }
void CVPlusAudioCues::PlayButtonCloseUI() {
    play(&CVPlusAudioCues::buttonCloseUI, "CVPSoundCue missing: buttonCloseUI");
}
void CVPlusAudioCues::PlayButtonCloseBackCancelNo() {
    play(&CVPlusAudioCues::buttonCloseBackCancelNo, "CVPSoundCue missing: buttonCloseBackCancelNo");
}
void CVPlusAudioCues::PlayButtonMail() { play(&CVPlusAudioCues::buttonMail, "CVPSoundCue missing: buttonMail"); }

void CVPlusAudioCues::SetUseExternalAudioEngine(bool value) {
    if (CVPlusAudioCues* catalogue = Instance()) catalogue->UseExternalAudioManager = value;
}

// The keyboard's sounds are handed over before the check, so even a surplus catalogue that
// destroys itself here changes them, while the other cues still come from the first.
void CVPlusAudioCues::onStart() {
    KeyboardSounds::choose(keyboardGeneric, keyboardEnter);
    if (Instance() != this) destroy();
}

void CVPlusAudioCues::fields(Fields& f) {
    f("buttonGeneric", buttonGeneric);
    f("buttonNavigate", buttonNavigate);
    f("buttonToggle", buttonToggle);
    f("buttonCloseUI", buttonCloseUI);
    f("buttonOpenUI", buttonOpenUI);
    f("keyboardGeneric", keyboardGeneric);
    f("keyboardEnter", keyboardEnter);
    f("buttonCloseBackCancelNo", buttonCloseBackCancelNo);
    f("buttonMail", buttonMail);
}

void KeyboardSounds::choose(ISound* newKey, ISound* newDoneKey) {
    key = newKey;
    doneKey = newDoneKey;
}

// An unset key is silent, without the complaint that play() would log.
void KeyboardSounds::pressKey(const SceneObject& keyboard) {
    if (key) key->Play(AudioManager::Instance(), keyboard.position());
}

void KeyboardSounds::pressDone(const SceneObject& keyboard) {
    if (doneKey) doneKey->Play(AudioManager::Instance(), keyboard.position());
}
