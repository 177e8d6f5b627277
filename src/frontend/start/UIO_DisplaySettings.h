// The display settings: full screen, quality and resolution. They are choices until CONFIRM stores and applies them.
#pragma once

#include "framework/screens/UIO_SlicedPanel.h"

class UIO_ResolutionList;

class UIO_DisplaySettings : public UIO_SlicedPanel {
public:
    void createDisplaySettingsPopup();
    void Close(bool confirmed);

private:
    float createAnswers();  // returns the height at which they begin
    void createResolutionList(float top, float bottom);
    void apply();

    bool _fullscreen = false;
    int _lightQualityLevel = 0;
    Ref<UIO_ResolutionList> resolutions;
};
