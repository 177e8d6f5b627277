// Values that glide to a goal by themselves, on real time: menus move while the game is paused.
#pragma once

#include <functional>

#include "engine/math/Math.h"
#include "engine/scene/SceneObject.h"

enum class Easing {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    OutBack,
    InBack,
    OutElastic,
    OutBounce
};
float ease(Easing easing, float share);  // 0 to 0, 1 to 1

struct TweenTiming {
    float duration = 0.3f;
    float delay = 0.0f;
    Easing easing = Easing::OutQuad;
    std::function<void()> whenDone = {};  // not called when the target vanished or another tween took over
};

// From where the object is when the delay is over. A new tween of the same property of the same object replaces the
// old.
void tweenPosition(SceneObject& object, Vec3 localGoal, TweenTiming timing = {});
void tweenScale(SceneObject& object, Vec3 localGoal, TweenTiming timing = {});

// A number handed to a function each frame; ends with the owner's life.
void tweenNumber(Component& owner, float from, float to, std::function<void(float)> set, TweenTiming timing = {});

// phase of the frame, and a reset for tests
void stepTweens();
void forgetTweens();
