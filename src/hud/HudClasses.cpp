#include "hud/HudClasses.h"

#include "engine/scene/Classes.h"
#include "hud/widgets/FFOverlay.h"
#include "hud/widgets/HudParts.h"
#include "hud/widgets/UIO_HQInventoryCard.h"
#include "hud/widgets/UIO_NextWaveBtn.h"

void registerHudClasses() {
    Classes::add<FFOverlay>("FFOverlay");
    Classes::add<OverlayManager>("OverlayManager");
    Classes::add<Scanline>("Scanline");
    Classes::add<UIO_HQButton>("UIO_HQButton");
    Classes::add<UIO_HQInventoryCard>("UIO_HQInventoryCard");
    Classes::add<UIO_NextWaveBtn>("UIO_NextWaveBtn");
    Classes::add<UIO_SelectionRing>("UIO_SelectionRing");
}
