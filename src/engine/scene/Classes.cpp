/*
 * Keeps a table from class names to the functions that make such components, and attaches
 * components to objects through it.
 */
#include "engine/scene/Classes.h"

#include <map>
#include <string>

#include "engine/log/Log.h"

namespace {

using Maker = Component& (*)(SceneObject&);

std::map<std::string, Maker, std::less<>>& makers() {
    static std::map<std::string, Maker, std::less<>> all;
    return all;
}

}  // namespace

void Classes::addMaker(std::string_view name, Maker maker) { makers().insert_or_assign(std::string(name), maker); }

bool Classes::exists(std::string_view name) { return makers().contains(name); }

Component* Classes::addQuietlyTo(SceneObject& object, std::string_view name) {
    const auto found = makers().find(name);
    if (found != makers().end()) return &found->second(object);
    logError("'{}' asks for the unknown class '{}'", object.name(), name);
    return nullptr;
}

Component* Classes::addTo(SceneObject& object, std::string_view name) {
    Component* component = addQuietlyTo(object, name);
    if (!component) return nullptr;
    // Must come before refreshAwake, which wakes only what is created: the other way round,
    // onEnable would not be called here. A component that destroys itself in onCreate stays
    // asleep.
    component->runCreate();
    component->refreshAwake();
    return component;
}
