// What the player's fingers, mouse and keys did since the last frame. On a desktop the mouse is a finger.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int finger = 0;
    Vec2 position;  // pixels from the lower left
    Vec2 movement;  // in this frame
    TouchPhase phase = TouchPhase::Began;
    Vec2 start;            // where it came down
    float strayed = 0.0f;  // the farthest it has been from there
};

enum class Key : uint8_t {
    Back,  // Escape on a desktop
    Space,
    Enter,
    Backspace,
    Tab,
    Shift,
    Control,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Delete,
    A,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    F1,
    F2,
    F3,
    Count
};

// One thing that was typed: a text, or a key that edits it, which comes again while it is held.
struct Typed {
    std::string text{};  // empty: the key
    Key key = Key::Count;
    bool withShift = false, withControl = false;
};

enum class Keyboard { Text, Email, Digits, Password };  // what a phone's keyboard should offer

namespace Input {

std::span<const Touch> touches();  // in the order in which the fingers came down

bool isHeld(Key key);
bool wasPressed(Key key);  // went down in this frame

Vec2 pointer();     // of the mouse; the last finger's place on a phone
bool hasPointer();  // a mouse that can hover
float wheel();      // turned in this frame, up is positive
bool isRightHeld();
bool wasRightPressed();  // went down in this frame

// While somebody types a text, keys and letters come here, in their order, and no key counts as held or pressed.
// Device::startTyping begins it.
std::span<const Typed> typed();   // in this frame
const std::string& unfinished();  // what is being composed, as Japanese is; it may still change
bool isTyping();
void setTyping(bool isTyping);

// Whoever lies on top of the rest looks at all this first, and may keep it: in this frame, whoever asks after him sees
// no key, and of the fingers that he knew only that they were taken away (Cancelled).
void keepFromOthers();

// What the platform, or a played-back list, reports between frames. beginFrame turns the reports into the state above,
// and no event hides another: a finger that came down and went up between two frames is seen down in one and up in the
// next.
void reportTouch(int finger, Vec2 position, TouchPhase phase);
void reportKey(Key key, bool isDown);
void reportKeyAgain(Key key);  // it is still held, and types on
void reportText(std::string_view text);
void reportUnfinished(std::string_view text);
void reportPointer(Vec2 position);
void reportWheel(float steps);
void reportRightButton(bool isDown);
void beginFrame();
void letGo();  // focus is lost: cancels all fingers and releases all keys
void reset();  // for tests: nothing was ever touched

}  // namespace Input
