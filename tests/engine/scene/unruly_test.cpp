// Components that do anything to the scene, and in any of their hooks. A run with the address sanitizer tells most.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "engine/math/Random.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Classes.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace {

// Bounds the list of references, not the objects themselves: one entry may stand for a whole
// family. Without a limit, hooks that make objects with hooks could grow the scene without end.
constexpr size_t mostObjects = 200;

// Each hook checks that it is allowed to run now, then does something random to the scene, which
// may set off further hooks before it returns.
struct Unruly : Component {
    static inline std::vector<Ref<SceneObject>> objects;
    static inline int living = 0;  // created, not yet destroyed
    static inline int depth = 0;   // hooks within hooks

    bool wasCreated = false, isOn = false, hasStarted = false;

    void onCreate() override {
        // exchange() sets the flag and returns its old value, so a second run of the hook fails
        // here.
        EXPECT_FALSE(std::exchange(wasCreated, true));
        ++living;
        act();
    }
    void onEnable() override {
        EXPECT_TRUE(wasCreated);
        EXPECT_FALSE(std::exchange(isOn, true));
        act();
    }
    void onStart() override {
        EXPECT_FALSE(std::exchange(hasStarted, true));
        act();
    }
    void onStep() override {
        EXPECT_TRUE(isOn && hasStarted);
        act();
    }
    void onDisable() override {
        EXPECT_TRUE(std::exchange(isOn, false));
        act();
    }
    void onDestroy() override {
        EXPECT_FALSE(isOn);
        // Counted down before act(), which may create new components that count themselves.
        --living;
        act();
    }

    static void make(SceneObject* parent) {
        if (objects.size() >= mostObjects) return;
        if (Random::below(2)) {
            objects.emplace_back(Template::named("family").copy(parent));
        } else {
            SceneObject& object = SceneObject::create("single", parent);
            objects.emplace_back(object);
            object.add<Unruly>();
        }
    }

    void act() {
        // Calls nest when an action runs hooks at once. Depths 0 to 3 act and deeper ones return,
        // so at most four actions are nested.
        if (depth > 3) return;
        ++depth;
        // The reference may be to a dead object and then gives null; the target below falls back
        // to the component's own object.
        SceneObject* other = objects.empty() ? nullptr : objects[Random::below(std::ssize(objects))].get();
        SceneObject& target = other && Random::below(2) ? *other : object();
        // Five of the fourteen numbers, 9 to 13, reach the default and make objects, which
        // balances the destruction.
        switch (Random::below(14)) {
            case 0: target.destroy(); break;
            case 1: object().setParent(other); break;
            case 2: target.setActive(Random::below(2)); break;
            case 3: setEnabled(Random::below(2)); break;
            case 4: destroy(); break;
            case 5: renew(); break;
            case 6: setStepping(Random::below(2)); break;
            case 7:
            case 8: target.add<Unruly>(); break;
            default: make(&target);
        }
        --depth;
    }
};

}  // namespace

TEST(UnrulyScene, StaysInOrderWhateverItsHooksDo) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "unruly_test";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "family.xml") << R"(<object> <Unruly/>
        <object name="child"> <Unruly/> </object> <object name="sleeper" active="false"> <Unruly/> </object> </object>)";
    Resources::setFolder(folder);
    Classes::add<Unruly>("Unruly");

    for (uint64_t seed = 1; seed <= 40; ++seed) {
        SCOPED_TRACE(seed);
        // A fixed seed repeats the same run, so a failure can be replayed from the number in the
        // trace.
        Random::seed(seed);
        Unruly::objects.clear();
        for (int frame = 0; frame < 60; ++frame) {
            // References to dead objects equal null. Left in, they would use up the places below
            // mostObjects.
            std::erase(Unruly::objects, nullptr);
            while (Unruly::objects.size() < 10) Unruly::make(nullptr);
            Scene::step();
            Scene::removeDead();
        }
        // Beyond the limit in act(), so hooks run by the reset only count and check. Otherwise
        // onDestroy could create new objects and the count of living might not reach 0.
        Unruly::depth = 10;  // now they behave
        Scene::reset();
        EXPECT_EQ(Unruly::living, 0);
        EXPECT_EQ(Scene::root().childCount(), 0);
        Unruly::depth = 0;
        if (HasFailure()) break;
    }
    std::filesystem::remove_all(folder);
}
