// A badge with a number on it: so many skill points are unspent. Screens put it on things with setNotificationOnObject.
#pragma once

#include "framework/screens/RVSpriteString.h"

class UIO_NotificationCircle : public RVBaseObject {
public:
    void InitNotificationCircle(RVBaseObject& marked, int value);
    void SetValue(int value);  // it shows from the first number above 0 on, and keeps the last such number

private:
    Ref<RVBaseObject> _stNotification;
    Ref<RVSpriteString> _numDisplay;
};
