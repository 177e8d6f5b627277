/*
 * Enters six framework classes into Classes, each under a string that equals its C++ name.
 * Renaming a type does not change its string, so the two must be kept in step by hand.
 */
#include "framework/FrameworkClasses.h"

#include "engine/scene/Classes.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/widgets/CmpUiFxSpin.h"
#include "framework/widgets/RVVerticalPercentageBar.h"
#include "framework/widgets/UIO_TipBox.h"

void registerFrameworkClasses() {
    Classes::add<CmpUiFxSpin>("CmpUiFxSpin");
    Classes::add<RVBaseObject>("RVBaseObject");
    Classes::add<RVSoundManager>("RVSoundManager");
    Classes::add<RVVerticalPercentageBar>("RVVerticalPercentageBar");
    Classes::add<UIO_TipBox>("UIO_TipBox");
    Classes::add<UI_MenuSystem>("UI_MenuSystem");
}
