#include "framework/FrameworkClasses.h"

#include "engine/scene/Classes.h"
#include "framework/CmpUiFxSpin.h"
#include "framework/RVSoundManager.h"
#include "framework/RVVerticalPercentageBar.h"
#include "framework/UIO_TipBox.h"
#include "framework/UI_MenuSystem.h"

void registerFrameworkClasses() {
    Classes::add<CmpUiFxSpin>("CmpUiFxSpin");
    Classes::add<RVBaseObject>("RVBaseObject");
    Classes::add<RVSoundManager>("RVSoundManager");
    Classes::add<RVVerticalPercentageBar>("RVVerticalPercentageBar");
    Classes::add<UIO_TipBox>("UIO_TipBox");
    Classes::add<UI_MenuSystem>("UI_MenuSystem");
}
