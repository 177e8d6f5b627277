/*
 * Turns the shapes written in a component into a mesh, or finds the one that equal shapes already
 * gave. Reading the fields gathers the repaints from this model and those above, makes a
 * fingerprint of them and the shapes, and calls ModelReader only if no living mesh has it. Once
 * the object is created, repaints that met no paint are reported.
 */
#include "engine/models/ShapeModel.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <functional>
#include <map>
#include <ranges>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

namespace {

uint64_t mixed(uint64_t hash, std::string_view text) {
    return (hash ^ std::hash<std::string_view>()(text)) * 0x9e3779b97f4a7c15ull;
}

// File and line are left out, so equal shapes from different places match. The closing mark tells
// a box inside a group from one after it.
uint64_t fingerprint(const XmlElement& element, uint64_t hash) {
    hash = mixed(hash, element.name);
    for (const auto& [name, value] : element.attributes) hash = mixed(mixed(hash, name), value);
    for (const XmlElement& child : element.children) hash = fingerprint(child, hash);
    return mixed(hash, "/");
}

// The mesh goes when its last holder does. The entry stays, so models can point to its paints.
struct BuiltModel {
    std::weak_ptr<Mesh> mesh;
    std::set<std::string> paintsUsed;
};

}  // namespace

ShapeModel::ShapeModel() { castsShadows = receivesShadows = true; }

void ShapeModel::fields(Fields& f) {
    MeshRenderer::fields(f);
    std::string coat;
    bool isWrapped = false;
    f("wrapped", isWrapped);
    // The values are dropped: repaint is read from each source, the rest by ModelReader::read.
    for (const std::string_view name : {"repaint", "paint", "color", "shine", "glow"}) f(name, coat);  // read below
    const std::vector<Fields::Source>& sources = f.takeChildren();
    if (!material) material = Material::named("model");
    if (UnseenModels::isOn()) return;

    for (const auto& [element, file] : sources)
        if (const auto text = element->attribute("repaint"))
            readRepaint(*text, fmt::format("{}:{}", file, element->line));
    // Comes after the repaints are read, as a model without shapes may still repaint those below.
    if (std::ranges::all_of(sources, [](const auto& source) { return source.element->children.empty(); })) return;

    static std::map<uint64_t, BuiltModel> built;
    // Counts only models above whose fields have been read by now.
    const Repaint repaint = repaintFrom(f.copyRoot());
    uint64_t hash = isWrapped;
    for (const auto& [paint, other] : repaint) hash = mixed(mixed(hash, paint), other);
    for (const auto& [element, file] : sources) hash = fingerprint(*element, hash);
    BuiltModel& known = built[hash];
    // Null for a new entry and for one whose mesh is gone; both are built.
    mesh = known.mesh.lock();
    if (!mesh) {
        ModelReader reader(repaint);
        known.mesh = mesh = reader.read(sources, isWrapped);
        known.paintsUsed = reader.paintsUsed();
    }
    paintsUsed = &known.paintsUsed;
    Resources::keep(mesh);
}

void ShapeModel::readRepaint(std::string_view text, const std::string& place) {
    while (!text.empty()) {
        std::string_view pair = takeUpTo(',', text);
        // The order matters: each call takes its piece off the front of the pair.
        const std::string paint(takeUpTo('=', pair)), other(takeUpTo('=', pair));
        if (ModelReader::hasPaint(other))
            exchanges.push_back({paint, other, place});
        else
            logError("{}: repaint: \"{}\" becomes \"{}\", which is no paint", place, paint, other);
    }
}

// The object must be top or lie below it. The walk includes top. If this model says brass=copper
// and one above brass=gold, brass becomes copper.
Repaint ShapeModel::repaintFrom(const SceneObject& top) const {
    Repaint repaint;  // keeps what comes first: the nearest object and the last variant win
    const auto add = [&](const ShapeModel* model) {
        if (!model) return;
        for (const Exchange& exchange : model->exchanges | std::views::reverse)
            repaint.emplace(exchange.paint, exchange.other);
    };
    add(this);
    for (const SceneObject* above = &object(); above != &top; add(above->get<ShapeModel>())) above = above->parent();
    return repaint;
}

// Waits until the objects below exist, since a repaint may be meant for them alone. Inactive ones
// count too.
void ShapeModel::onCreate() {
    if (exchanges.empty()) return;
    std::set<std::string> used;
    for (const ShapeModel* model : object().getAllBelow<ShapeModel>(Search::InactiveToo))
        if (model->paintsUsed) used.insert(model->paintsUsed->begin(), model->paintsUsed->end());
    for (const auto& [paint, other, place] : exchanges)
        if (!used.contains(paint))
            logError("{}: repaint: the model has no \"{}\"; it has {}", place, paint, fmt::join(used, ", "));
}
