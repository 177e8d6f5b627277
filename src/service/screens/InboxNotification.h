// On the button that leads to the inbox: how many posts are unread, and a hand that points there.
#pragma once

#include "engine/routines/Routine.h"
#include "framework/sprites/RVBaseObject.h"

class RVSpriteString;

class InboxNotification : public RVBaseObject {
public:
    void build(RVBaseObject& ribButton);

private:
    void showCount(int count);
    static Routine beckon(Ref<SceneObject> hand);

    Ref<RVBaseObject> countObject, handObject, hand;
    Ref<RVSpriteString> countText;
    RoutineRef beckoning;
};
