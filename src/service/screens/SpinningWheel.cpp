/*
 * Darkens the screen by half with a black square and sets a spinner on it.
 */
#include "service/screens/SpinningWheel.h"

#include "framework/sprites/RVMeshUtil.h"
#include "framework/widgets/UIO_Spinner.h"

void SpinningWheel::createScreenArrangement() {
    RVBaseObject* shade = createSpriteNamed("gWhiteSquare");
    // The extra 1 lets the shade reach past the borders: a width of 800 and a sprite of 100 give a
    // scale of 9, so 900.
    shade->object().setLocalScale({realWidth() / shade->w() + 1.0f, realHeight() / shade->h() + 1.0f, 1.0f});
    RVMeshUtil::setMeshColorOnGameObject(shade->object(), {0.0f, 0.0f, 0.0f, 0.5f});
    createCustomObject<UIO_Spinner>("spinner")->build();
}
