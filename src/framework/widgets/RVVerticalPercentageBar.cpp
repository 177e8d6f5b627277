/*
 * Shows a share as two parts that together always fill the same height. init() measures one part,
 * and setPercentage() scales and shifts both by that measure, so init() has to come first.
 */
#include "framework/widgets/RVVerticalPercentageBar.h"

#include "engine/scene/Fields.h"
#include "framework/sprites/RVMeshUtil.h"

namespace {

void place(SceneObject& part, float height, float y) {
    part.setLocalScale({1.0f, height, 1.0f});
    part.setLocalPosition({0.0f, y, 0.0f});
}

void colorPart(const Ref<SceneObject>& part, const Color& color) {
    const MeshRenderer* renderer = part ? part->get<MeshRenderer>() : nullptr;
    // Parts that are missing or whose mesh carries no colours are left as they are.
    if (renderer && renderer->mesh && renderer->mesh->hasColors()) RVMeshUtil::setMeshColorOnGameObject(*part, color);
}

}  // namespace

void RVVerticalPercentageBar::init() {
    const MeshRenderer* renderer = barBottom ? barBottom->get<MeshRenderer>() : nullptr;
    if (!renderer) return;
    const Vec3 size = renderer->bounds().size();
    _baseWidth = size.x;
    _baseHeight = size.y;
}

// The share has to lie between 0 and 1, as nothing clamps it. At a height of 100 and a share of
// 0.25, barBottom is scaled to 25 and moved up to 37.5, barTop to 75 and down to -12.5: they meet
// at 25.
void RVVerticalPercentageBar::setPercentage(float share) {
    if (!barBottom || !barTop) return;
    place(*barBottom, share, (1.0f - share) * _baseHeight * 0.5f);
    place(*barTop, 1.0f - share, share * _baseHeight * -0.5f);
}

void RVVerticalPercentageBar::setTopColor(const Color& color) { colorPart(barTop, color); }
void RVVerticalPercentageBar::setBottomColor(const Color& color) { colorPart(barBottom, color); }

void RVVerticalPercentageBar::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("barTop", barTop);
    f("barBottom", barBottom);
    f("topColor", topColor);
    f("bottomColor", bottomColor);
}
