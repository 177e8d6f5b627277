/*
 * Marks each change between broken and calm water with a splash and a sound; whether the foam is
 * active serves as the memory of the last state.
 */
#include "battle/bosses/WaterLine.h"

#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"

void WaterLine::fields(Fields& f) {
    f("foam", foam);
    f("splash", splash);
}

void WaterLine::step(bool isBroken) {
    if (!foam || !splash || foam->isActive() == isBroken) return;
    foam->setActive(isBroken);
    splash->setActive(false);
    splash->setActive(true);  // its particles leave as it wakes
    RVSoundManager::instance()->playSoundByName("bigSplash", true, 0.6f);
}
