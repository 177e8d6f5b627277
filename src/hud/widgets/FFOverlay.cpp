#include "hud/widgets/FFOverlay.h"

#include "battle/field/BattleField.h"
#include "engine/math/Random.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Fields.h"
#include "engine/time/Time.h"
#include "framework/sprites/RVMeshUtil.h"

void OverlayManager::fields(Fields& f) { f("ffOverlay", ffOverlay); }

void OverlayManager::ToggleFastForward(bool on) {
    if (ffOverlay) ffOverlay->setActive(on);
}

void FFOverlay::fields(Fields& f) {
    f("arrows", arrows);
    f("arrowFlickerGap", arrowFlickerGap);
    f("lightFlickerGap", lightFlickerGap);
}

void FFOverlay::onEnable() {
    secondsToArrows = secondsToLight = 0.0f;
    isDimmed = false;
    if (arrows) arrows->setActive(false);
    mapLight = BattleField::instance() ? BattleField::instance()->mapLight() : nullptr;
    if (mapLight) lightIntensity = mapLight->intensity;
}

void FFOverlay::onDisable() {
    if (mapLight) mapLight->intensity = lightIntensity;
}

void FFOverlay::onStep() {
    secondsToArrows -= Time::unscaledDelta();
    if (arrows && secondsToArrows <= 0.0f) {
        arrows->setActive(!arrows->isActive());
        secondsToArrows = arrowFlickerGap;
    }
    secondsToLight -= Time::unscaledDelta();
    if (mapLight && secondsToLight <= 0.0f) {
        isDimmed = !isDimmed;
        mapLight->intensity = lightIntensity * (isDimmed ? 0.8f : 1.0f);
        secondsToLight = lightFlickerGap;
    }
}

void Scanline::fields(Fields& f) {
    f("moveSpeed", moveSpeed);
    f("topThreshold", topThreshold);
    f("bottomThreshold", bottomThreshold);
}

void Scanline::onEnable() {
    const Random::ForLooks numbers;
    tremble = static_cast<float>(Random::below(8, 20));
    rises = Random::uniform() >= 0.5f;
}

void Scanline::onStep() {
    const Random::ForLooks numbers;
    if (MeshRenderer* line = object().get<MeshRenderer>()) RVMeshUtil::ownMesh(*line).setAlpha(Random::uniform());

    SceneObject& holder = *object().parent();
    Vec3 place = holder.localPosition();
    if (place.y >= topThreshold) place.y = bottomThreshold;
    place.y += moveSpeed;
    holder.setLocalPosition(place);

    place = object().localPosition();
    if (rises ? place.y >= tremble : place.y <= -tremble) rises = !rises;
    place.y += rises ? tremble : -tremble;
    object().setLocalPosition(place);
}
