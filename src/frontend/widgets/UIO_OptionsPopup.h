// The options: sound effects, the music's volume, and how much gore is shown. Everything counts at once, and is stored
// as soon as the finger lets go.
#pragma once

#include <functional>

#include "framework/screens/RVUIInteraction.h"
#include "framework/screens/UIO_SlicedPanel.h"

class UIO_OptionsPopup : public UIO_SlicedPanel {
public:
    void build(std::function<void()> close);
    void onStep() override;

private:
    RVBaseObject& createMusicSlider();
    void ChangeMusicSlider(const RVUIInteraction& interaction);
    void dragMusicSlider(float touchX);  // in pixels

    Ref<RVBaseObject> _btnMusicSlider;  // the knob
    float _musicSliderOffset = 0.0f;    // how far it gets from the middle
    static constexpr int nobody = -1;
    int fingerOnKnob = nobody;
};
