/*
 * Turns the life of a component into sound. The engine's callbacks pass an Event to hear(), which
 * compares it with playEvent and stopEvent; onStep() instead counts seconds down for
 * Event::Update. A play goes through Play(), which may wait for startDelay, and ends in playNow(),
 * the one place that counts plays and calls PlayInternal(). onEnable() has to come first, because
 * it finds the runner without which nothing plays.
 */
#include "audio/SoundTrigger.h"

#include <array>

#include "engine/scene/Fields.h"
#include "engine/time/Time.h"

namespace {

float drawFrom(const RangedFloat& interval) {
    const Random::ForLooks forLooks;
    return interval.GetRandomValue();
}

}  // namespace

void SoundTrigger::Play() {
    if (!runner) return;
    if (startDelay > 0.0f)
        waiting = startRoutine(*runner, playLater(*this));
    else if (isAwake())
        playNow();
}

Routine SoundTrigger::playLater(Ref<SoundTrigger> trigger) {
    co_await gameSeconds(trigger->startDelay);
    // The trigger may have gone or fallen asleep during the delay, so both are asked again.
    if (trigger && trigger->isAwake()) trigger->playNow();
}

void SoundTrigger::playNow() {
    // With ignoreFirst the first play is silent, but it still counts and still destroys the
    // object.
    if (!ignoreFirst || playCount > 0) PlayInternal();
    ++playCount;
    if (destroyObjectOnPlay) object().destroy();
}

void SoundTrigger::hear(Event event) {
    if (playEvent == event) {
        // Its last words can't wait, and it isn't awake any more.
        const bool isLeaving = event == Event::Disable || event == Event::Destroy;
        if (!isLeaving)
            Play();
        else if (runner && startDelay <= 0.0f)
            playNow();
    }
    if (stopEvent == event) Stop();
}

void SoundTrigger::onCreate() {
    if (playEvent == Event::Update) secondsUntilPlay = drawFrom(updatePlayInterval);
}

void SoundTrigger::onEnable() {
    runner = findRunner();
    hear(Event::Enable);
}

void SoundTrigger::onStep() {
    if (playEvent != Event::Update) return;
    if (secondsUntilPlay > 0.0f) {
        secondsUntilPlay -= Time::delta();
    } else {
        Play();
        secondsUntilPlay = drawFrom(updatePlayInterval);
    }
}

void SoundTrigger::onDestroy() {
    hear(Event::Destroy);
    waiting.stop();
}

auto enumNames(SoundTrigger::Event) {
    // Names go by position and Update is 8, so places 6 and 7 need fillers.
    constexpr std::string_view none("\0", 1);  // no file can say it
    return std::array<std::string_view, 9>{"None",    "Start", "Destroy", "ButtonClick", "Enable",
                                           "Disable", none,    none,      "Update"};
}

void SoundTrigger::fields(Fields& f) {
    f("playEvent", playEvent);
    f("stopEvent", stopEvent);
    f("destroyObjectOnPlay", destroyObjectOnPlay);
    f("ignoreFirst", ignoreFirst);
    f("updatePlayInterval", updatePlayInterval);
    f("startDelay", startDelay);
}
