#include "engine/render/MeshRenderer.h"

#include <algorithm>

#include "engine/render/AwakeRenderers.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

namespace {

uint32_t renderersMade = 0;

// Pools switch hundreds of objects on and off each frame, so this neither searches nor sorts what stays.
struct Lists {
    std::vector<AwakeRenderers::Entry> settled;  // by serial; those that fell asleep leave an empty entry
    std::vector<AwakeRenderers::Entry> arriving;
    std::vector<AwakeRenderers::Entry> merged;  // kept for its memory
    bool hasGaps = false;
};

Lists& lists() {
    static Lists all;
    return all;
}

}  // namespace

MeshRenderer::MeshRenderer() : serial(++renderersMade) {}

Material& MeshRenderer::ownMaterial() {
    if (!material) material = Material::named("none");
    if (copiedMaterial != material.get()) {
        material = material->clone(material->name());
        copiedMaterial = material.get();
    }
    return *material;
}

Bounds MeshRenderer::bounds() const { return mesh ? transformed(mesh->bounds(), object().world()) : Bounds(); }

void MeshRenderer::onEnable() { AwakeRenderers::add(*this); }
void MeshRenderer::onDisable() { AwakeRenderers::remove(*this); }

void MeshRenderer::fields(Fields& f) {
    f("material", material);
    f("castsShadows", castsShadows);
    f("receivesShadows", receivesShadows);
}


void AwakeRenderers::add(MeshRenderer& renderer) { lists().arriving.push_back({renderer.serial, &renderer}); }

void AwakeRenderers::remove(MeshRenderer& renderer) {
    Lists& all = lists();
    const auto place = std::ranges::lower_bound(all.settled, renderer.serial, {}, &Entry::serial);
    if (place != all.settled.end() && place->renderer == &renderer) {
        place->renderer = nullptr;
        all.hasGaps = true;
    } else {
        std::erase_if(all.arriving, [&](const Entry& entry) { return entry.renderer == &renderer; });
    }
}

std::span<const AwakeRenderers::Entry> AwakeRenderers::all() {
    Lists& all = lists();
    if (all.hasGaps) std::erase_if(all.settled, [](const Entry& entry) { return !entry.renderer; });
    all.hasGaps = false;
    if (!all.arriving.empty()) {
        std::ranges::sort(all.arriving, {}, &Entry::serial);
        all.merged.resize(all.settled.size() + all.arriving.size());
        std::ranges::merge(all.settled, all.arriving, all.merged.begin(), {}, &Entry::serial, &Entry::serial);
        all.settled.swap(all.merged);
        all.arriving.clear();
    }
    return all.settled;
}
