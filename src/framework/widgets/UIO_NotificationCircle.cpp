/*
 * Hangs a number in a coloured sprite on another object. The sprite and its digits are made at the
 * first value above zero, and later values above zero only change the digits.
 */
#include "framework/widgets/UIO_NotificationCircle.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/PanelParts.h"

void UIO_NotificationCircle::InitNotificationCircle(RVBaseObject& marked, int value) {
    object().setParent(&marked.object());
    SetValue(value);
}

void UIO_NotificationCircle::SetValue(int value) {
    if (value <= 0) return;
    if (!_stNotification) {
        constexpr int mostInCircle = 100;
        // A first value of 100 still gets the round sprite, 101 the wide one.
        const bool isWide = value > mostInCircle;
        _stNotification = createFadingSprite(*uiScreen(), isWide ? "gNotificationCircleWide" : "gNotificationCircle");
        _stNotification->object().setParent(&object());
        _stNotification->LPZ();
        // A sprite 40 wide moves 10 to the left; the number goes along, as it is the sprite's
        // child.
        if (isWide) _stNotification->setLx(-0.25f * _stNotification->w());  // over the picture, not the text beside it
        _numDisplay = uiScreen()->createCustomObject<RVSpriteString>("numDisplay");
        _numDisplay->alignment = stringAlignment::center;
        _numDisplay->object().setParent(&_stNotification->object());
        _numDisplay->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    }
    _numDisplay->SetDigitSequence(static_cast<float>(value), Palette::font_subHeading, Palette::white, 0, 9999);
}
