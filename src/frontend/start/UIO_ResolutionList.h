// Screen sizes to choose from, three in a row. Scrolls with a finger or the mouse wheel when there are many.
#pragma once

#include <vector>

#include "engine/platform/Device.h"
#include "framework/screens/RVUIInteraction.h"

bool isSameSize(const Resolution& a, const Resolution& b);  // whatever their refresh rates

class UIO_ResolutionList : public RVBaseObject {
public:
    // Its place is the middle of its window, which is so large. Sizes that are too small for the game are left out.
    void build(float width, float height, const std::vector<Resolution>& offered, const Resolution& chosen);
    const Resolution& resolution() const { return _resolution; }

    // scrolling; movements and places are in pixels
    void handleMoved(Vec3 movement);
    void handleMouseWheel(float steps, Vec3 pointer);
    void onStep() override;

private:
    RVBaseObject& createButton(int index);
    void createOccluder(float side);  // 1: above the window, -1: below
    void SetResolution(RVUIInteraction& interaction);
    void ScrollResButtons(const RVUIInteraction& interaction);

    Resolution _resolution;  // the chosen one, in the list or not
    std::vector<Resolution> _validResolutions;
    std::vector<Ref<RVBaseObject>> _resButtons;  // in the same order
    Ref<RVBaseObject> _resContainer;             // holds them, and moves when the list scrolls

    float _yStack = 0.0f;     // the scroll position at the end of the list; 0 when all of it is seen
    float _scrollPos = 0.0f;  // 0 at its start, negative further down
    float _dragSpeed = 0.0f;  // units a frame
    bool _dragPending = false;
};
