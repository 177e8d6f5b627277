// Put on a button or a toggle, they let it sound. Without one beside them, they do nothing.
#pragma once

#include <functional>

#include "audio/ISound.h"

class AudioButtonClick : public Component {
public:
    void onStart() override;
    void fields(Fields& f) override;

private:
    ISound* buttonSound = nullptr;
};

// What a toggle's sound asks of the toggle, a component of its object. The calls end with their owner.
class ChangingToggle {
public:
    virtual void onChange(Component& owner, std::function<void(bool isOn)> call) = 0;

protected:
    ~ChangingToggle() = default;
};

class AudioCheckboxToggle : public Component {
public:
    void onStart() override;
    void fields(Fields& f) override;

private:
    ISound* toggleSound = nullptr;  // for on and off
};
