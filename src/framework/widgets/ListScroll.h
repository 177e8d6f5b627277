// How a list follows a finger: it sticks to it, glides on when it is let go, and comes back softly from beyond its
// ends.
// A press that scrolls is no click, so whatever can be touched on the list is made known here.
#pragma once

#include "framework/screens/RVUIInteraction.h"

struct Touch;

class ListScroll {
public:
    void addGround(RVBaseObject& ground);  // can only be scrolled
    void addButton(RVBaseObject& button, std::function<void()> act, const TouchOptions& options = {});  // as onClick()
    void step(const RVBaseObject& window);  // once a frame; the mouse wheel counts while the pointer is on the window

    bool isHeld() const { return finger != none; }

    // How far the list has moved up: 0 at its start, its length at its end. Units of the layouts.
    float offset() const { return place; }
    float length() const { return range; }
    void setLength(float length);  // 0 while everything fits
    void jumpTo(float offset);
    void glideTo(float offset);

private:
    void follow(RVUIInteraction& interaction);
    const Touch* ownFinger(const RVUIScreenBase& screen) const;
    void moveWith(const Touch& touch);
    void glide();
    void turnWheel(const RVBaseObject& window);

    static constexpr int none = -1;
    int finger = none;  // that holds the list
    Ref<RVBaseObject> pressed;
    float fingerAt = 0.0f;
    bool scrolls = false;  // it drags, or has stopped a list that was flung

    float place = 0.0f, range = 0.0f;
    float speed = 0.0f;    // units per 60-per-second frame
    bool isFlung = false;  // by a finger, which may stop it; a list that moves by itself or the wheel can be tapped
};

// onClick() for what may lie on a list, and may not.
void onClickIn(ListScroll* list, RVBaseObject& button, std::function<void()> act, const TouchOptions& options = {});
