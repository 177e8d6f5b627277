/*
 * Moves a list by finger, by mouse wheel and by its own momentum. Presses arrive through follow(),
 * which claims the first finger and lets go of it at the end, while step() reads the movement in
 * between from the screen's touches once a frame. Both hand the finger to moveWith(), which turns
 * its way into place and speed. With no finger on the list, glide() uses up that speed and brings
 * the list back from beyond its ends.
 */
#include "framework/widgets/ListScroll.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/tools/Fingers.h"
#include "framework/tools/RVTime.h"

namespace {

constexpr float slowing = 0.95f;       // of a gliding list, per frame
constexpr float beyondTheEnd = 0.35f;  // how much of a pull is left there
constexpr float comingBack = 0.8f;     // what is left of the way back, per frame
constexpr float wheelSpeed = 12.0f;    // a step of the wheel moves the list by 240 units

float inUnits(float pixels) { return pixels / UI_MenuSystem::UIScale(); }

}  // namespace

void ListScroll::addGround(RVBaseObject& ground) {
    // The function keeps a bare pointer to this list, so the list has to stay where it is for as
    // long as the ground can be touched.
    ground.uiScreen()->setObjectInteraction(ground, [this](RVUIInteraction& interaction) { follow(interaction); });
}

void ListScroll::addButton(RVBaseObject& button, std::function<void()> act, const TouchOptions& options) {
    const auto handle = [this, act = std::move(act), growth = options.growth,
                         grows = Ref(options.grows)](RVUIInteraction& interaction) {
        // Has to come before wasClicked(), as it clears canClick for a press that scrolled.
        follow(interaction);
        if (wasClicked(interaction, growth, grows.get())) act();
    };
    button.uiScreen()->setObjectInteraction(button, handle, options);
}

void ListScroll::follow(RVUIInteraction& interaction) {
    if (interaction.currentPhase == interactionPhase::down && finger == none) {
        finger = interaction.touchID;
        pressed = interaction.parentObj;
        fingerAt = inUnits(interaction.screenPosition.y);
        scrolls = isFlung && std::abs(speed) > 1.0f;  // who stops a list means nothing else by it
        speed = 0.0f;
    }
    if (interaction.touchID != finger) return;
    const bool isOver =
        interaction.currentPhase == interactionPhase::up || interaction.currentPhase == interactionPhase::upOutside;
    if (isOver) {
        // The last bit of the way still counts and may even begin the scrolling. It comes before
        // the reset below, since ownFinger() searches by finger and isFlung takes over scrolls.
        if (const Touch* touch = ownFinger(*interaction.parentObj->uiScreen())) moveWith(*touch);
        finger = none;
        isFlung = scrolls;
    }
    if (scrolls) interaction.canClick = false;
}

const Touch* ListScroll::ownFinger(const RVUIScreenBase& screen) const {
    const std::span<const Touch> touches = screen.touches();
    const auto touch = std::ranges::find(touches, finger, &Touch::finger);
    return touch == touches.end() ? nullptr : &*touch;
}

void ListScroll::moveWith(const Touch& touch) {
    const float fingerY = inUnits(touch.position.y);
    if (!scrolls && isDrag(touch)) {
        scrolls = true;
        fingerAt = fingerY;  // starts without a jump
        if (pressed) pressed->ScaleToBase();
    }
    if (!scrolls) return;
    const bool isBeyond = place < 0.0f || place > range;
    // Beyond an end, 100 units of the finger move the list by 35.
    const float moved = (fingerY - fingerAt) * (isBeyond ? beyondTheEnd : 1.0f);
    fingerAt = fingerY;
    place += moved;
    // Half old, half new: from rest, 10 units in each frame give a speed of 5, then 7.5. A frame
    // without duration is left out, as it would divide by zero.
    if (RVTime::deltaPUI > 0.0f) speed = std::lerp(speed, moved / RVTime::deltaPUI, 0.5f);
}

void ListScroll::step(const RVBaseObject& window) {
    const RVUIScreenBase& screen = *window.uiScreen();
    if (screen.wheel() != 0.0f) turnWheel(window);
    const Touch* touch = ownFinger(screen);
    // A finger that vanished without an end reaching follow() would otherwise hold the list for
    // good.
    if (!touch || touch->phase == TouchPhase::Cancelled) finger = none;
    if (finger == none)
        glide();
    else
        moveWith(*touch);
}

void ListScroll::glide() {
    const float frames = RVTime::deltaPUI;
    place += speed * frames;
    speed *= std::pow(slowing, frames);
    const float end = std::clamp(place, 0.0f, range);
    if (place == end) return;
    // From 10 units beyond the end, one frame leaves 8. This alone would never quite arrive, hence
    // the cut below 0.1.
    place = std::lerp(end, place, std::pow(comingBack, frames));
    speed *= std::pow(0.6f, frames);
    if (std::abs(place - end) < 0.1f) place = end;
}

void ListScroll::turnWheel(const RVBaseObject& window) {
    const RVUIScreenBase& screen = *window.uiScreen();
    const Vec2 place(screen.screenCamera()->rayThrough(Input::pointer()).origin);
    const Rect bounds{window.borderLeft(), window.borderBottom(), window.w(), window.h()};
    if (!bounds.contains(place)) return;
    const RVBaseObject* touched = screen.controlAt(Vec3(Input::pointer(), 0.0f));
    if (!touched || !touched->object().isBelow(window.object())) return;  // something lies over the list
    // Steps of the wheel add up, and a positive one leads back towards the start.
    speed -= wheelSpeed * screen.wheel();
    isFlung = false;
}

// The place is not clamped here: when the list gets shorter than it, glide() leads it back over
// the next frames.
void ListScroll::setLength(float length) { range = std::max(length, 0.0f); }

void ListScroll::jumpTo(float offset) {
    place = std::clamp(offset, 0.0f, range);
    speed = 0.0f;
}

void ListScroll::glideTo(float offset) {
    // Speeds that shrink to 0.95 each frame add up to 20 times the first: for 100 units it starts
    // at 5, and 5 + 4.75 + ... comes to 100.
    speed = (std::clamp(offset, 0.0f, range) - place) * (1.0f - slowing);
    isFlung = false;
}

void onClickIn(ListScroll* list, RVBaseObject& button, std::function<void()> act, const TouchOptions& options) {
    if (list)
        list->addButton(button, std::move(act), options);
    else
        onClick(button, std::move(act), options);
}
