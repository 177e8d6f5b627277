#include "framework/widgets/UIO_Spinner.h"

#include "engine/time/Time.h"
#include "framework/screens/RVUIScreenBase.h"

void UIO_Spinner::build(float size) {
    _w = _h = size;
    wheel = uiScreen()->createSpriteNamed("gIapSpinner");
    wheel->object().setParent(&object());
    wheel->LPZ();
    wheel->object().setLocalScale(size / wheel->w());
}

void UIO_Spinner::onStep() {
    const float turn = -degreesPerSecond * Time::unscaledDelta();
    if (wheel) wheel->object().setLocalRotation(fromEuler({0.0f, 0.0f, turn}) * wheel->object().localRotation());
}
