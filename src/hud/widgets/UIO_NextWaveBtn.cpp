/*
 * Blinks by changing the alpha of the vertex colours. init() keeps a copy of each mesh's colours,
 * and every change starts from that copy, so the paling never adds up. onStep() picks the state
 * from a running count, and the setters touch the meshes only when the state changes.
 */
#include "hud/widgets/UIO_NextWaveBtn.h"

#include "engine/scene/Fields.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"

void UIO_NextWaveBtn::init() {
    RVBaseObject::init();
    for (const Ref<MeshRenderer>& part : dynamicColorMeshes) {
        // Each part must have its mesh by now. The copies keep the order of the parts, since
        // showAlpha() matches them by index.
        const auto colors = part->mesh->colors();
        originalColors.emplace_back(colors.begin(), colors.end());
    }
}

void UIO_NextWaveBtn::setEnabledState() {
    if (std::exchange(isMuted, false)) showAlpha(1.0f);
}

void UIO_NextWaveBtn::setDisabledState() {
    if (!std::exchange(isMuted, true)) showAlpha(0.8f);
}

void UIO_NextWaveBtn::showAlpha(float share) {
    for (size_t index = 0; index < originalColors.size(); ++index) {
        std::vector<Color> colors = originalColors[index];
        for (Color& color : colors) color.a *= share;
        if (dynamicColorMeshes[index]) RVMeshUtil::ownMesh(*dynamicColorMeshes[index]).setColors(colors);
    }
}

void UIO_NextWaveBtn::onStep() {
    constexpr int period = 16, bright = 9;  // 60 a second
    RVBaseObject::onStep();
    frames += RVTime::deltaP;
    // At a count of 20 the remainder is 4 and the body is bright; at 26 it is 10 and the body is
    // pale.
    static_cast<int>(frames) % period < bright ? setEnabledState() : setDisabledState();
}

void UIO_NextWaveBtn::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("dynamicColorMeshes", dynamicColorMeshes);
}
