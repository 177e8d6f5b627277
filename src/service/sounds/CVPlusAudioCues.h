// What the service's screens sound like: nine cues, which any of them plays with one call. There is one catalogue, and
// the first one stays.
#pragma once

#include "audio/ISound.h"
#include "engine/scene/SceneObject.h"

class CVPlusAudioCues : public Component {
public:
    static CVPlusAudioCues* Instance();  // none without one in the scene

    static void PlayKeyboardEnter();
    static void PlayKeyboardGeneric();
    static void PlayButtonNavigate();
    static void PlayButtonToggle();
    static void PlayButtonGeneric();
    static void PlayButtonOpenUI();
    static void PlayButtonCloseUI();
    static void PlayButtonCloseBackCancelNo();
    static void PlayButtonMail();

    // Where all of them come from; the main menu names itself.
    inline static Ref<SceneObject> place;

    // A note for the host; nothing here depends on it.
    static void SetUseExternalAudioEngine(bool value);
    bool UseExternalAudioManager = false;

    void onStart() override;
    void fields(Fields& f) override;

private:
    static void play(ISound* CVPlusAudioCues::*cue, std::string_view complaint);

    inline static Ref<CVPlusAudioCues> instance;

    ISound* buttonGeneric = nullptr;
    ISound* buttonNavigate = nullptr;
    ISound* buttonToggle = nullptr;
    ISound* buttonCloseUI = nullptr;
    ISound* buttonOpenUI = nullptr;
    ISound* keyboardGeneric = nullptr;
    ISound* keyboardEnter = nullptr;
    ISound* buttonCloseBackCancelNo = nullptr;
    ISound* buttonMail = nullptr;
};

// The keyboard on the screen plays its keys itself, from its own place. It sounds as the latest catalogue told it.
class KeyboardSounds {
public:
    static void choose(ISound* key, ISound* doneKey);
    static void pressKey(const SceneObject& keyboard);
    static void pressDone(const SceneObject& keyboard);

private:
    inline static ISound *key = nullptr, *doneKey = nullptr;
};
