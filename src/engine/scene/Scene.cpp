#include "engine/scene/Scene.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "engine/scene/StepList.h"
#include "engine/scene/Template.h"

namespace {

struct State {
    std::vector<SceneObject*> deadObjects;
    std::vector<Component*> deadComponents;
    std::vector<Ref<SceneObject>> kept;
    std::vector<std::function<void(int)>> listeners;
    std::optional<int> pending;
    int active = -1;
};

State& state() {
    static State current;
    return current;
}

}  // namespace

SceneObject& Scene::root() {
    static const std::unique_ptr<SceneObject> object = [] {
        std::unique_ptr<SceneObject> made(new SceneObject("scene"));
        made->awake = true;
        return made;
    }();
    return *object;
}

void Scene::load(int number) { state().pending = number; }
int Scene::active() { return state().active; }

void Scene::keep(SceneObject& object) {
    object.setParent(nullptr);
    state().kept.emplace_back(object);
}

void Scene::onLoaded(std::function<void(int)> listener) { state().listeners.push_back(std::move(listener)); }

void Scene::loadPending() {
    if (!state().pending) return;
    const int number = *std::exchange(state().pending, std::nullopt);
    for (SceneObject* object : root().children())
        if (std::ranges::find(state().kept, object) == state().kept.end()) object->destroy();
    removeDead();
    state().active = number;
    Template::named(fmt::format("scenes/{}", number)).copy();
    for (const auto& listener : std::vector(state().listeners)) listener(number);
}

void Scene::step() { StepList::instance().run(); }

void Scene::bury(SceneObject& dead) { state().deadObjects.push_back(&dead); }
void Scene::bury(Component& dead) { state().deadComponents.push_back(&dead); }

void Scene::removeDead() {
    State& now = state();
    while (!now.deadObjects.empty() || !now.deadComponents.empty()) {
        // The hooks come first, while everything that dies is still in memory; they may destroy more.
        std::vector<Component*> components = std::exchange(now.deadComponents, {});
        std::vector<SceneObject*> objects = std::exchange(now.deadObjects, {});
        for (size_t index = 0; index < components.size(); ++index) components[index]->runDestroy();
        std::vector<Component*> inner;
        for (SceneObject* object : objects) {
            inner.clear();
            object->collectComponents(inner);
            for (Component* component : inner) component->runDestroy();
        }
        StepList::instance().settle();

        // What lies below another dead object goes with that one.
        std::erase_if(components, [](const Component* component) { return !component->object().isAlive(); });
        std::erase_if(objects, [](const SceneObject* object) { return !object->above->isAlive(); });
        for (const Component* component : components)
            std::erase_if(component->object().components, [&](const auto& own) { return own.get() == component; });
        for (const SceneObject* object : objects)
            std::erase_if(object->above->below, [&](const auto& own) { return own.get() == object; });
    }
}

void Scene::reset() {
    for (SceneObject* object : root().children()) object->destroy();
    removeDead();
    state() = {};
}
