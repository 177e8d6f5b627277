/*
 * Reads the emitter descriptions under "particles" at the first lookup by name and keeps them in
 * one map for later lookups. Each element fills an EmitterKind through its own fields(), and what
 * it got wrong is logged without stopping the rest. The pointers given out lead into that map, so
 * forgetAll() ends them, and the next lookup reads the files anew.
 */
#include "engine/particles/EmitterKind.h"

#include <map>
#include <optional>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Scene.h"

namespace {

using Kinds = std::map<std::string, EmitterKind, std::less<>>;

// Empty until the first reading, which is not the same as a map without kinds: that one is not
// read again at each lookup.
std::optional<Kinds>& loaded() {
    static std::optional<Kinds> kinds;
    return kinds;
}

Kinds readAll() {
    Kinds all;
    for (const std::string& path : Resources::list("particles")) {
        const std::optional<XmlElement> root = Resources::xml(path);
        if (!root) continue;
        for (const XmlElement& element : root->children) {
            if (element.name != "emitter")
                logError("{}:{}: expected <emitter>, not <{}>", path, element.line, element.name);
            EmitterKind kind;
            Fields given(element, path, Scene::root(), Scene::root());
            kind.fields(given);
            given.reportUnknown("an emitter");
            // ParticleEmitter takes count - 1 of each list, so none may be empty. Such a kind
            // falls back to the defaults and keeps only its name and material.
            if (kind.sizes.empty() || kind.colors.empty() || kind.alphas.empty()) {
                logError("{}:{}: emitter '{}' needs at least one of sizes, colors and alphas", path, element.line,
                         kind.name);
                kind = EmitterKind{.name = kind.name, .material = kind.material};
            }
            // Of two with one name, the one read later stays.
            if (all.contains(kind.name)) logError("{}:{}: there are two emitters '{}'", path, element.line, kind.name);
            all.insert_or_assign(kind.name, std::move(kind));
        }
    }
    return all;
}

}  // namespace

void EmitterKind::fields(Fields& f) {
    f("name", name);
    f("material", material);
    f("burst", burst);
    f("rate", rate);
    f("seconds", seconds);
    f("radius", radius);
    f("speed", speed);
    f("spread", spread);
    f("gravity", gravity);
    f("drag", drag);
    f("follows", follows);
    f("life", life);
    f("size", size);
    f("angle", angle);
    f("spin", spin);
    f("flat", flat);
    f("stretch", stretch);
    f("sizes", sizes);
    f("colors", colors);
    f("alphas", alphas);
}

const EmitterKind* EmitterKind::named(std::string_view name) {
    if (!loaded()) loaded() = readAll();
    const auto found = loaded()->find(name);
    if (found != loaded()->end()) return &found->second;
    logError("there is no emitter '{}'", name);
    return nullptr;
}

void EmitterKind::forgetAll() { loaded().reset(); }
