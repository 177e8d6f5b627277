// The options: sound effects, the music's volume, and how much gore is shown. Everything counts at once; who closes the
// pop-up stores it.
#pragma once

#include <functional>

#include "framework/screens/RVUIInteraction.h"
#include "framework/screens/UIO_SlicedPanel.h"

class UIO_OptionsPopup : public UIO_SlicedPanel {
public:
    void build(std::function<void()> close);
    void dragMusicSlider(float touchX);  // in pixels; nothing happens unless the knob is held

private:
    void createMusicSlider(float y);
    void ChangeMusicSlider(RVUIInteraction& interaction);

    Ref<RVBaseObject> _btnMusicSlider;  // the knob
    float _musicSliderOffset = 0.0f;    // how far it gets from the middle
    bool _dragPending = false;          // it is held
};
