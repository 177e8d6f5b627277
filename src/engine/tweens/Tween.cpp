/*
 * Moves values along easing curves, all from one list. The tween functions add an entry through
 * begin(); once a frame stepTweens() moves each entry on by the unscaled step, takes out those
 * that arrived or were stopped, and only then calls whenDone. Setters and whenDone may begin
 * further tweens, so the loops count on entries being added while they run.
 */
#include "engine/tweens/Tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

#include "engine/scene/TakeOut.h"
#include "engine/time/Time.h"

namespace {

enum class Property { Position, Scale, Other };

struct Tween {
    Ref<SceneObject> object;
    Ref<Component> owner;  // of Property::Other only
    Property property;
    Vec3 from, to;
    std::function<void(float)> apply;  // of Property::Other only
    TweenTiming timing;
    float elapsed = 0.0f;
    bool begun = false;
    enum class State { Going, Arrived, Stopped } state = State::Going;

    // A number needs its component as well as the object; position and scale need the object
    // alone.
    bool hasTarget() const { return object && (property != Property::Other || owner); }
};

std::vector<Tween> tweens;

// The replaced tween is only marked, not erased: this may run inside the loop of stepTweens(),
// whose indices must keep their meaning. Numbers are not compared, so one owner can have several
// at once.
void begin(Tween tween) {
    if (tween.property != Property::Other)
        for (Tween& old : tweens)
            if (old.object == tween.object && old.property == tween.property) old.state = Tween::State::Stopped;
    tweens.push_back(std::move(tween));
}

// With a delay of 0.5, a duration of 0.4 and 0.6 elapsed, time is 0.1 and share 0.25, which
// OutQuad turns into 0.4375 of the way.
void step(size_t index) {
    Tween& tween = tweens[index];
    tween.elapsed += Time::unscaledDelta();
    const float time = tween.elapsed - tween.timing.delay;
    if (time < 0.0f) return;
    SceneObject& object = *tween.object;
    // Read once, after the delay, so that moves made while it waited count.
    if (!std::exchange(tween.begun, true) && tween.property != Property::Other)
        tween.from = tween.property == Property::Position ? object.localPosition() : object.localScale();

    // Without a duration the goal is reached in one step, and nothing is divided by zero.
    const float share = tween.timing.duration > 0.0f ? std::min(time / tween.timing.duration, 1.0f) : 1.0f;
    const float eased = ease(tween.timing.easing, share);
    if (share >= 1.0f) tween.state = Tween::State::Arrived;
    if (tween.property == Property::Position) {
        object.setLocalPosition(tween.from + (tween.to - tween.from) * eased);
    } else if (tween.property == Property::Scale) {
        object.setLocalScale(tween.from + (tween.to - tween.from) * eased);
    } else {
        // Called from a local, because a growing list would destroy the function while it runs.
        // Afterwards the reference may dangle, hence the index; the setter must not call
        // forgetTweens(), which would leave that index without an entry.
        std::function<void(float)> apply = std::move(tween.apply);
        apply(eased);  // it may begin other tweens, which moves this one in memory
        tweens[index].apply = std::move(apply);
    }
}

float bounce(float share) {
    constexpr float steepness = 7.5625f;  // four parabolas that meet at 1
    // Each branch shifts share to the lowest point of its own parabola: 0.5 falls into the second,
    // 0.125 / 2.75 before its middle, and gives 0.765625.
    if (share < 1.0f / 2.75f) return steepness * share * share;
    if (share < 2.0f / 2.75f) return share -= 1.5f / 2.75f, steepness * share * share + 0.75f;
    if (share < 2.5f / 2.75f) return share -= 2.25f / 2.75f, steepness * share * share + 0.9375f;
    return share -= 2.625f / 2.75f, steepness * share * share + 0.984375f;
}

}  // namespace

// The Out curves are the In curves turned round: 1 minus the curve at rest. The Back and Elastic
// ones leave the range from 0 to 1 on the way; InBack at 0.5 is about -0.088.
float ease(Easing easing, float share) {
    constexpr float overshoot = 1.70158f;  // a tenth beyond the goal
    const float rest = 1.0f - share;
    switch (easing) {
        case Easing::Linear: return share;
        case Easing::InQuad: return share * share;
        case Easing::OutQuad: return 1.0f - rest * rest;
        case Easing::InOutQuad: return share < 0.5f ? 2.0f * share * share : 1.0f - 2.0f * rest * rest;
        case Easing::InCubic: return share * share * share;
        case Easing::OutCubic: return 1.0f - rest * rest * rest;
        case Easing::InOutCubic: return share < 0.5f ? 4.0f * share * share * share : 1.0f - 4.0f * rest * rest * rest;
        case Easing::InBack: return share * share * ((overshoot + 1.0f) * share - overshoot);
        case Easing::OutBack: return 1.0f - rest * rest * ((overshoot + 1.0f) * rest - overshoot);
        case Easing::OutElastic:
            // The formula gives about 1.0005 at 1, so the ends are returned as they are.
            if (share <= 0.0f || share >= 1.0f) return share;
            return std::pow(2.0f, -10.0f * share) *
                       std::sin((share * 10.0f - 0.75f) * 2.0f * std::numbers::pi_v<float> / 3.0f) +
                   1.0f;
        case Easing::OutBounce: return bounce(share);
    }
    return share;
}

void tweenPosition(SceneObject& object, Vec3 localGoal, TweenTiming timing) {
    begin({.object = object, .property = Property::Position, .to = localGoal, .timing = std::move(timing)});
}

void tweenScale(SceneObject& object, Vec3 localGoal, TweenTiming timing) {
    begin({.object = object, .property = Property::Scale, .to = localGoal, .timing = std::move(timing)});
}

void tweenNumber(Component& owner, float from, float to, std::function<void(float)> set, TweenTiming timing) {
    begin({.object = owner.object(),
           .owner = owner,
           .property = Property::Other,
           .apply = [=, set = std::move(set)](float share) { set(from + (to - from) * share); },
           .timing = std::move(timing)});
}

void stepTweens() {
    const size_t count = tweens.size();  // those begun on the way move from the next frame on
    for (size_t index = 0; index < count; ++index) {
        // Asked right before each step, since an earlier setter may have ended this target's life.
        if (!tweens[index].hasTarget()) tweens[index].state = Tween::State::Stopped;
        if (tweens[index].state == Tween::State::Going) step(index);
    }
    // Finished tweens leave the list first, so whenDone can begin new ones without disturbing this
    // loop. The target is asked for again, as an earlier whenDone may have removed it.
    const std::vector<Tween> over =
        takeOut(tweens, [](const Tween& tween) { return tween.state != Tween::State::Going; });
    for (const Tween& tween : over)
        if (tween.state == Tween::State::Arrived && tween.hasTarget() && tween.timing.whenDone) tween.timing.whenDone();
}

void forgetTweens() { tweens.clear(); }
