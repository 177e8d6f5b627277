// Plays something when its object starts, wakes, is clicked..., and stops it likewise, without a line of code.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/ControlListener.h"
#include "engine/scene/RangedFloat.h"

class SoundTrigger : public Component, public ControlListener {
public:
    enum class Event { None, Start, Destroy, ButtonClick, Enable, Disable, Update = 8 };

    void Play();  // after the start delay, if it is still awake then
    virtual void Stop() = 0;

    void onCreate() override;
    void onEnable() override;
    void onStart() override { hear(Event::Start); }
    void onStep() override;
    void onDisable() override { hear(Event::Disable); }
    void onClicked() override { hear(Event::ButtonClick); }
    void onDestroy() override;
    void fields(Fields& f) override;

protected:
    virtual Component* findRunner() = 0;  // the pool or the player; without it, the trigger does nothing
    virtual void PlayInternal() = 0;

private:
    void hear(Event event);
    void playNow();
    static Routine playLater(Ref<SoundTrigger> trigger);

    Event playEvent = Event::None, stopEvent = Event::None;
    bool destroyObjectOnPlay = false;
    bool ignoreFirst = false;
    RangedFloat updatePlayInterval;  // seconds between two plays, for Event::Update
    float startDelay = 0.0f;

    Ref<Component> runner;
    RoutineRef waiting;
    int playCount = 0;
    float secondsUntilPlay = 0.0f;
};
