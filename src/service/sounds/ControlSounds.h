// Put on a button or a toggle, they let it sound. Without one beside them, they do nothing.
#pragma once

#include "audio/ISound.h"
#include "engine/scene/ControlListener.h"

class AudioButtonClick : public Component, public ControlListener {
public:
    void onClicked() override;
    void fields(Fields& f) override;

private:
    ISound* buttonSound = nullptr;
};

class AudioCheckboxToggle : public Component, public ControlListener {
public:
    void onChanged() override;
    void fields(Fields& f) override;

private:
    ISound* toggleSound = nullptr;  // for on and off
};
