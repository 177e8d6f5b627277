#include "engine/models/ShapeModel.h"

#include <functional>
#include <map>

#include "engine/models/ModelReader.h"
#include "engine/scene/Fields.h"

namespace {

uint64_t mixed(uint64_t hash, std::string_view text) {
    return (hash ^ std::hash<std::string_view>()(text)) * 0x9e3779b97f4a7c15ull;
}

uint64_t fingerprint(const XmlElement& element, uint64_t hash = 0) {
    hash = mixed(hash, element.name);
    for (const auto& [name, value] : element.attributes) hash = mixed(mixed(hash, name), value);
    for (const XmlElement& child : element.children) hash = fingerprint(child, hash);
    return mixed(hash, "/");
}

}  // namespace

ShapeModel::ShapeModel() { castsShadows = receivesShadows = true; }

void ShapeModel::fields(Fields& f) {
    MeshRenderer::fields(f);
    std::string repaint, coat;
    bool isWrapped = false;
    f("repaint", repaint);
    f("wrapped", isWrapped);
    for (const std::string_view name : {"paint", "color", "shine", "glow"})
        f(name, coat);  // as on any shape: see below
    const XmlElement& shapes = f.takeChildren();
    if (!material) material = Material::named("model");

    static std::map<uint64_t, std::weak_ptr<Mesh>> built;
    std::weak_ptr<Mesh>& known = built[fingerprint(shapes)];
    mesh = known.lock();
    if (mesh) return;
    mesh = ModelReader(std::string(f.fileName()), repaint).read(shapes, isWrapped);
    known = mesh;
}
