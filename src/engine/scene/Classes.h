// Component classes by name, for templates and for code that picks a class at run time. Each part of the game lists its
// classes in one place and registers them at start-up.
#pragma once

#include <memory>
#include <string_view>

#include "engine/scene/SceneObject.h"

class Classes {
public:
    template <class Kind>
    static void add(std::string_view name) {
        addMaker(name, [](SceneObject& object) -> Component& {
            return object.attachQuietly(std::make_unique<Kind>(), Component::traitsOf<Kind>());
        });
    }

    static bool exists(std::string_view name);
    static Component* addTo(SceneObject& object, std::string_view name);         // complete, its hooks called
    static Component* addQuietlyTo(SceneObject& object, std::string_view name);  // for templates, which call the hooks

private:
    using Maker = Component& (*)(SceneObject&);
    static void addMaker(std::string_view name, Maker maker);
};
