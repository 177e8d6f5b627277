#include "hud/HudClasses.h"

#include "engine/scene/Classes.h"
#include "hud/widgets/FFOverlay.h"

void registerHudClasses() {
    Classes::add<FFOverlay>("FFOverlay");
    Classes::add<Scanline>("Scanline");
}
