/*
 * Covers the screen with a black square and darkens it frame by frame until it is opaque.
 */
#include "service/screens/SplashVeil.h"

#include <algorithm>

#include "engine/time/Time.h"
#include "framework/sprites/RVMeshUtil.h"

void SplashVeil::createScreenArrangement() {
    cloth = createSpriteNamed("gWhiteSquare");
    cloth->object().setLocalScale({realWidth() / cloth->w() + 1.0f, realHeight() / cloth->h() + 1.0f, 1.0f});
    RVMeshUtil::setMeshColorOnGameObject(cloth->object(), {0.0f, 0.0f, 0.0f, darkness});
}

Routine SplashVeil::fall() {
    // Must come before show(), because the layout colours the cloth with the current darkness and
    // would otherwise begin with that of the last fall.
    darkness = 0.0f;
    show();
    while (darkness < 1.0f) {
        // Unscaled time, so the veil falls even while the game's time stands still. A frame of
        // 0.05 seconds adds a third; the last one is cut off at 1.
        darkness = std::min(darkness + Time::unscaledDelta() / fallSeconds, 1.0f);
        RVMeshUtil::setMeshColorOnGameObject(cloth->object(), {0.0f, 0.0f, 0.0f, darkness});
        co_await nextFrame();
    }
}
