// Copies all three games to the cloud, or replaces them with the copy that is there.
#pragma once

#include <string_view>

#include "engine/routines/Routine.h"
#include "framework/screens/UIO_SlicedPanel.h"

class UI_Screen_BaseBruntkeepMenuScreen;

class UIO_CloudPopup : public UIO_SlicedPanel {
public:
    void build(UI_Screen_BaseBruntkeepMenuScreen& screen);
    void close();  // not while it is busy

private:
    void createButton(std::string_view label, float y, float delay, Routine (UIO_CloudPopup::*flow)());

    // what the buttons do
    Routine saveToCloud();
    Routine restoreFromCloud();
    Routine loadCopy();  // asks for the copy in the cloud, and gives up after a while
    Routine upload();
    void restore();

    // Busy, it shows a spinner, and its buttons do nothing.
    bool isBusy() const { return bool(_spinner); }
    void setBusy(bool busy);
    void tell(std::string_view header, std::string_view message);  // the screen is built anew after that

    Ref<UI_Screen_BaseBruntkeepMenuScreen> menu;
    Ref<RVBaseObject> _spinner;
    bool isCloudDataLoaded = false;
};
