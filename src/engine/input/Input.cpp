/*
 * Gathers what the platform reports and turns it into a state that holds still for one frame.
 * Touches, buttons, typed things and wheel steps wait in queues until beginFrame takes them over;
 * the mouse's place and unfinished text count at once. A report that would hide an earlier one of
 * the same finger or button stays queued for a later frame. While somebody types, keys go to the
 * typed list and not to the buttons. After keepFromOthers, most questions answer as if nothing
 * were held or touched until the next beginFrame.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <bitset>
#include <utility>

namespace {

struct TouchReport {
    int finger;
    Vec2 position;
    TouchPhase phase;
};

// The first index after the real keys, so loops that stop before it leave the mouse alone.
constexpr size_t rightButton = static_cast<size_t>(Key::Count);  // kept among the keys
using Buttons = std::bitset<rightButton + 1>;

struct ButtonReport {
    size_t button;
    bool isDown;
};

struct State {
    bool isTyping = false;
    std::vector<Typed> typed, typedReports;
    std::string unfinished;
    Buttons heldWhileTyping;  // shift and control above all

    std::vector<Touch> touches;
    // changed marks what flipped in this frame: held and changed means just pressed, changed alone
    // means just released.
    Buttons held, changed;
    Vec2 pointer;
    bool hasPointer = false;
    float wheel = 0.0f;

    bool isKept = false;          // from everybody who asks now
    std::vector<int> knownBelow;  // fingers that were not kept from others so far
    // Cancelled copies that touches() hands out in place of the real ones while isKept is set.
    std::vector<Touch> takenAway;

    // Reports for the next frame. Those that would hide an earlier one of the same finger or key wait longer.
    std::vector<TouchReport> touchReports;
    std::vector<ButtonReport> buttonReports;
    float wheelReport = 0.0f;
};

State now;

bool isOver(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; }

// False if the finger has something else to show in this frame.
bool apply(const TouchReport& report) {
    const auto known = std::ranges::find(now.touches, report.finger, &Touch::finger);
    if (known == now.touches.end()) {
        if (report.phase == TouchPhase::Began)
            now.touches.push_back({report.finger, report.position, {}, report.phase, report.position});
        return true;  // anything else belongs to a touch that was cancelled
    }
    // Several moves merge into one frame; any other second report has to wait. If Began and Ended
    // arrive together, Ended is refused now and applied in the next frame, when the touch has
    // become Stationary.
    const bool goesOnMoving = known->phase == TouchPhase::Moved && report.phase == TouchPhase::Moved;
    if (known->phase != TouchPhase::Stationary && !goesOnMoving) return false;
    known->phase = report.phase == TouchPhase::Began ? TouchPhase::Moved : report.phase;  // its end was never reported
    // Added up because moves merge: from 10 to 14 and on to 20 gives 4 + 6 = 10.
    known->movement += report.position - known->position;
    known->position = report.position;
    known->strayed = std::max(known->strayed, glm::distance(known->start, known->position));
    return true;
}

void takeTouches() {
    // A finished touch has been seen for one frame by now. It has to go before the reports are
    // applied, so that the same finger can begin anew.
    std::erase_if(now.touches, isOver);
    for (Touch& touch : now.touches) {
        touch.phase = TouchPhase::Stationary;
        touch.movement = {};
    }
    std::vector<int> waitingFingers;
    std::erase_if(now.touchReports, [&](const TouchReport& report) {
        // Once one report of a finger waits, its later ones wait too, or they would overtake it.
        if (std::ranges::find(waitingFingers, report.finger) != waitingFingers.end()) return false;
        if (!apply(report)) return waitingFingers.push_back(report.finger), false;
        if (!now.hasPointer) now.pointer = report.position;
        return true;
    });
}

void takeButtons() {
    now.changed.reset();
    std::erase_if(now.buttonReports, [](const ButtonReport& report) {
        // A report that changes nothing is dropped, unless the button has flipped in this frame.
        // With down, up, down in one batch, the second down matches the held state but must stay
        // behind the waiting up, or the key would end up released.
        if (now.held[report.button] == report.isDown) return !now.changed[report.button];
        if (now.changed[report.button]) return false;
        now.held[report.button] = report.isDown;
        now.changed[report.button] = true;
        return true;
    });
}

void typeKey(Key key) {
    // Shift and control come from heldWhileTyping, since key reports do not reach held during
    // typing.
    const auto isDown = [](Key other) { return now.heldWhileTyping[static_cast<size_t>(other)]; };
    now.typedReports.push_back({.key = key, .withShift = isDown(Key::Shift), .withControl = isDown(Key::Control)});
}

}  // namespace

namespace Input {

// The span looks into the state itself, so it must not be kept beyond the next beginFrame.
std::span<const Touch> touches() { return now.isKept ? now.takenAway : now.touches; }

bool isHeld(Key key) { return !now.isKept && now.held[static_cast<size_t>(key)]; }
bool wasPressed(Key key) { return isHeld(key) && now.changed[static_cast<size_t>(key)]; }

Vec2 pointer() { return now.pointer; }
bool hasPointer() { return now.hasPointer && !now.isKept; }
float wheel() { return now.isKept ? 0.0f : now.wheel; }
bool isRightHeld() { return !now.isKept && now.held[rightButton]; }
bool wasRightPressed() { return isRightHeld() && now.changed[rightButton]; }

std::span<const Typed> typed() { return now.typed; }
const std::string& unfinished() { return now.unfinished; }
bool isTyping() { return now.isTyping; }

void setTyping(bool isTyping) {
    if (now.isTyping == isTyping) return;
    // Keys that are down at the change belong to neither side.
    std::erase_if(now.buttonReports, [](const ButtonReport& report) { return report.button != rightButton; });
    // Releases go through the queue, so the next beginFrame shows them as changes like any other.
    for (size_t button = 0; button < rightButton; ++button)
        if (now.held[button]) now.buttonReports.push_back({button, false});
    now.isTyping = isTyping;
    now.typed.clear();  // else the next field would hear the key that ended this one
    now.typedReports.clear();
    now.heldWhileTyping.reset();
    now.unfinished.clear();
}

void reportTouch(int finger, Vec2 position, TouchPhase phase) { now.touchReports.push_back({finger, position, phase}); }

void reportKey(Key key, bool isDown) {
    if (!now.isTyping) return now.buttonReports.push_back({static_cast<size_t>(key), isDown});
    now.heldWhileTyping[static_cast<size_t>(key)] = isDown;
    if (isDown) typeKey(key);
}

void reportKeyAgain(Key key) {
    if (now.isTyping) typeKey(key);
}

void reportText(std::string_view text) {
    // An empty text would be taken for a key, as Typed has it.
    if (!now.isTyping || text.empty()) return;
    now.typedReports.push_back({.text = std::string(text)});
    now.unfinished.clear();
}

void reportUnfinished(std::string_view text) {
    if (now.isTyping) now.unfinished = text;
}

void reportRightButton(bool isDown) { now.buttonReports.push_back({rightButton, isDown}); }
void reportWheel(float steps) { now.wheelReport += steps; }

void reportPointer(Vec2 position) {
    now.pointer = position;
    // Stays set until reset; from then on fingers no longer move the pointer.
    now.hasPointer = true;
}

void keepFromOthers() {
    if (now.isKept) return;
    now.isKept = true;
    // Only fingers in knownBelow are reported as cancelled, and erasing them there makes it happen
    // once. One that came down while all was kept is not in the list, so nobody below hears of it.
    for (const Touch& touch : now.touches)
        if (std::erase(now.knownBelow, touch.finger) > 0) {
            now.takenAway.push_back(touch);
            now.takenAway.back().movement = {};
            now.takenAway.back().phase = TouchPhase::Cancelled;
        }
}

void beginFrame() {
    // Has to come before takeTouches, as it notes the fingers that others could see in the frame
    // now ending. After a kept frame the list stays as keepFromOthers left it.
    if (!now.isKept) {
        now.knownBelow.clear();
        for (const Touch& touch : now.touches)
            if (!isOver(touch)) now.knownBelow.push_back(touch.finger);
    }
    now.isKept = false;
    now.takenAway.clear();
    takeTouches();
    takeButtons();
    now.typed = std::exchange(now.typedReports, {});
    now.wheel = std::exchange(now.wheelReport, 0.0f);
}

void letGo() {
    // Waiting reports go first, so that none of them can press something again after the releases
    // queued below. The state itself changes only with the next beginFrame.
    now.touchReports.clear();
    now.buttonReports.clear();
    now.heldWhileTyping.reset();
    for (const Touch& touch : now.touches)
        if (!isOver(touch)) reportTouch(touch.finger, touch.position, TouchPhase::Cancelled);
    for (size_t button = 0; button < now.held.size(); ++button)
        if (now.held[button]) now.buttonReports.push_back({button, false});
}

void reset() { now = {}; }

}  // namespace Input
