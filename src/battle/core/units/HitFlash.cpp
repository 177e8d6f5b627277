/*
 * Makes a unit blink by swapping materials on its renderers. link() gathers the renderers that
 * have a lit twin and remembers both materials; start() shows the lit ones, and step() counts
 * down, puts the usual ones back and begins a rest during which start() does nothing. A material
 * passed in wins over both, so a caller that uses one has to pass it to step() as well.
 */
#include "battle/core/units/HitFlash.h"

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

// Only models with the plain shader have a lit twin; the catalogue makes it once for all.
std::shared_ptr<Material> litTwin(const std::shared_ptr<Material>& base) {
    if (!base->shaderName().ends_with("---Unlit")) return nullptr;
    BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto known = assets.hitMaterialLookup.find(base->name() + "_hit");
    return known != assets.hitMaterialLookup.end() ? known->second : assets.addHitMaterialToLookup(base);
}

}  // namespace

void HitFlash::link(SceneObject& root, const std::shared_ptr<Material>& inPlace) {
    linked.clear();
    for (MeshRenderer* renderer : root.getAllBelow<MeshRenderer>(Search::InactiveToo)) {
        if (inPlace) renderer->material = inPlace;
        if (!renderer->material) {
            logError("base material is missing on {}", renderer->object().name());
            continue;
        }
        // Renderers without a lit twin are left out, so show() doesn't touch them.
        if (const auto hit = litTwin(renderer->material)) linked.push_back({*renderer, renderer->material, hit});
    }
}

void HitFlash::show(const std::shared_ptr<Material>& inPlace, bool lit) {
    for (const GE_DMGNode& node : linked)
        if (node.mr) node.mr->material = inPlace ? inPlace : lit ? node.mat_hit : node.mat_base;
}

void HitFlash::start(const std::shared_ptr<Material>& inPlace) {
    if (showing || framesOfRest > 0.0f || linked.empty()) return;
    framesLeft = 2.0f;
    showing = true;
    show(inPlace, true);
}

void HitFlash::step(float frames, const std::shared_ptr<Material>& inPlace) {
    framesOfRest -= frames;
    // framesLeft runs only while showing. From 2, steps of one frame give 1, 0, -1, so the third
    // step ends the flash.
    if (!showing || (framesLeft -= frames) >= 0.0f) return;
    showing = false;
    framesOfRest = 18.0f;  // who is under constant fire flashes three times a second, and keeps his colours
    show(inPlace, false);
}
