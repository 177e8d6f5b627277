#include "engine/scene/Scene.h"

#include <fmt/format.h>
#include <memory>
#include <optional>

#include "engine/scene/StepList.h"
#include "engine/scene/TakeOut.h"
#include "engine/scene/Template.h"

namespace {

struct State {
    std::vector<SceneObject*> deadObjects;
    std::vector<Component*> deadComponents;
    std::vector<std::unique_ptr<SceneObject>> takenObjects;  // out of the tree, to be freed; kept for their memory
    std::vector<std::unique_ptr<Component>> takenComponents;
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
    object.survivesLoads = true;
}

void Scene::onLoaded(std::function<void(int)> listener) { state().listeners.push_back(std::move(listener)); }

void Scene::loadPending() {
    if (!state().pending) return;
    const int number = *std::exchange(state().pending, std::nullopt);
    clear(false);
    state().active = number;
    Template::named(fmt::format("scenes/{}", number)).copy();
    for (const auto& listener : std::vector(state().listeners)) listener(number);
}

void Scene::clear(bool keptToo) {
    // Twice: what dies may leave something behind, which belongs to the old scene as well.
    for (int round = 0; round < 2; ++round) {
        for (SceneObject* object : root().children())
            if (keptToo || !object->survivesLoads) object->destroy();
        removeDead();
    }
}

void Scene::step() { StepList::instance().run(); }

void Scene::bury(SceneObject& dead) {
    state().deadObjects.push_back(&dead);
    dead.collectComponents(state().deadComponents);
}
void Scene::bury(Component& dead) { state().deadComponents.push_back(&dead); }

void Scene::removeDead() {
    State& now = state();
    while (!now.deadObjects.empty() || !now.deadComponents.empty()) {
        // First the hooks, while everything that dies is still in memory. They may destroy more, which joins the lists.
        for (size_t index = 0; index < now.deadComponents.size(); ++index) now.deadComponents[index]->runDestroy();
        StepList::instance().settle();

        // Out of the tree before it goes; what lies below another dead object goes with that one.
        const auto isDead = [](const auto& own) { return !own->isAlive(); };
        for (const SceneObject* object : now.deadObjects) {
            if (!object->above || !object->above->isAlive()) continue;
            size_t taken = now.takenObjects.size();
            takeOut(object->above->below, isDead, now.takenObjects);
            for (; taken < now.takenObjects.size(); ++taken) now.takenObjects[taken]->above = nullptr;
        }
        for (const Component* component : now.deadComponents)
            if (component->owner->isAlive()) takeOut(component->owner->components, isDead, now.takenComponents);
        now.deadObjects.clear();
        now.deadComponents.clear();
        now.takenObjects.clear();
        now.takenComponents.clear();
    }
}

void Scene::reset() {
    clear(true);
    state() = {};
}
