// Screen sizes to choose from, three in a row. Scrolls with a finger or the mouse wheel when there are many.
#pragma once

#include <vector>

#include "engine/platform/Device.h"
#include "framework/widgets/ListScroll.h"

class UIO_ResolutionList : public RVBaseObject {
public:
    // Its place is the middle of its window, which is so large. Sizes that are too small for the game are left out.
    void build(float width, float height, const std::vector<Resolution>& offered, const Resolution& chosen);
    const Resolution& resolution() const { return _resolution; }
    void onStep() override;

private:
    RVBaseObject& createButton(int index);
    void SetResolution(int index);

    Resolution _resolution;  // the chosen one, in the list or not
    std::vector<Resolution> _validResolutions;
    std::vector<Ref<RVBaseObject>> _resButtons;  // in the same order
    Ref<RVBaseObject> _resContainer;             // holds them, and moves when the list scrolls
    ListScroll scroll;
};
