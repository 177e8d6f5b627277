/*
 * Ties a mesh and a material to a scene object, and is listed with Drawables between onEnable and
 * onDisable.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/render/Drawables.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

namespace {

uint32_t renderersMade = 0;

}  // namespace

MeshRenderer::MeshRenderer() : serial(++renderersMade) {}

Material& MeshRenderer::ownMaterial() {
    if (!material) material = Material::named("none");
    // Compared by address: once another material is assigned, the next call copies that one.
    if (copiedMaterial != material.get()) {
        material = material->clone(material->name());
        copiedMaterial = material.get();
    }
    return *material;
}

Bounds MeshRenderer::bounds() const { return mesh ? transformed(mesh->bounds(), object().world()) : Bounds(); }

void MeshRenderer::onEnable() { Drawables::instance().add(*this); }
void MeshRenderer::onDisable() { Drawables::instance().remove(*this); }

void MeshRenderer::fields(Fields& f) {
    f("material", material);
    f("castsShadows", castsShadows);
    f("receivesShadows", receivesShadows);
    // Goes through an int in both directions; on the way back, only the low 16 bits are kept.
    int ownQueue = queue;
    f("queue", ownQueue);
    queue = static_cast<uint16_t>(ownQueue);
}
