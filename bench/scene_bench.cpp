// What the scene costs beside doing the same by hand. Each pair stands in the same run; "bare" is the goal's measure.
#include <algorithm>
#include <benchmark/benchmark.h>
#include <memory>
#include <vector>

#include "bench/Allocations.h"
#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

namespace {

// Times common work of a scene: stepping components, following references, moving hierarchies and
// casting rays, each beside a loop that does the same with plain structs or pointers. Two heavier
// loads, thrown debris and animated units, stand alone. Objects are created before the timed loop,
// and since they belong to the one scene that all benchmarks share, whoever creates some ends with
// Scene::reset. Where a pair depends on chance, both sides start from the same seed and draw in
// the same order.
constexpr int componentCount = 10'000;

// Four kinds of component, as a battle has many, so that neither side can guess the next call.
template <int kind>
struct Mover : Component {
    float travelled = 0.0f;
    // The kind is a template argument, so each of the four is a class with its own override, and
    // the factor differs from one to the next.
    void onStep() override { travelled += Time::delta() * static_cast<float>(kind + 1); }
};

template <int kind>
void add(SceneObject& object) {
    object.add<Mover<kind>>();
}
// Template arguments must be known when compiling; this table lets a number known only at run time
// choose among the four.
constexpr void (*addMover[])(SceneObject&) = {add<0>, add<1>, add<2>, add<3>};

void stepComponents(benchmark::State& state) {
    for (int index = 0; index < componentCount; ++index) {
        SceneObject& object = SceneObject::create("mover");
        // The remainders go 0, 3, 2, 1 and round again, so two neighbours are never of the same
        // kind.
        addMover[index * 7 % 4](object);
    }
    // The first step after creation is taken outside the measurement.
    Scene::step();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) Scene::step();
    }
    Scene::reset();
}
BENCHMARK(stepComponents)->Unit(benchmark::kMicrosecond);

// The least that a list of mixed kinds needs: a virtual call, and an allocation for each object.
struct BareBase {
    virtual ~BareBase() = default;
    virtual void step(float delta) = 0;
};
template <int kind>
struct BareMover : BareBase {
    float travelled = 0.0f;
    void step(float delta) override { travelled += delta * static_cast<float>(kind + 1); }
};

template <int kind>
std::unique_ptr<BareBase> make() {
    return std::make_unique<BareMover<kind>>();
}
constexpr std::unique_ptr<BareBase> (*makeBareMover[])() = {make<0>, make<1>, make<2>, make<3>};

void stepComponentsBare(benchmark::State& state) {
    std::vector<std::unique_ptr<BareBase>> movers;
    for (int index = 0; index < componentCount; ++index) {
        movers.push_back(makeBareMover[index * 7 % 4]());
    }
    // The time is asked for again for each mover, just as each onStep does, so that this cost is
    // on both sides.
    for (auto _ : state)
        for (const auto& mover : movers) mover->step(Time::delta());
}
BENCHMARK(stepComponentsBare)->Unit(benchmark::kMicrosecond);

constexpr int referenceCount = 100'000;
constexpr int targetCount = 4'000;  // objects of a busy battle

struct Target : Component {
    // With 1 for each target the sum simply counts the references that still lead to one: 100,000
    // when none is lost.
    int health = 1;
};

// The pointers stay good only until Scene::reset, for the scene owns the components.
std::vector<Target*> someTargets() {
    std::vector<Target*> targets;
    for (int index = 0; index < targetCount; ++index) targets.push_back(&SceneObject::create("target").add<Target>());
    return targets;
}

// References point anywhere: a unit's target is seldom its neighbour in memory.
int scattered(int index) { return static_cast<int>(static_cast<unsigned>(index) * 2654435761u % targetCount); }

void followReferences(benchmark::State& state) {
    const std::vector<Target*> targets = someTargets();
    std::vector<Ref<Target>> references;
    // Indices 0, 1 and 2 lead to targets 0, 3761 and 226. The product is made in unsigned numbers,
    // where overflow wraps round; in signed ones it would be undefined.
    for (int index = 0; index < referenceCount; ++index) references.emplace_back(targets[scattered(index)]);
    for (auto _ : state) {
        int total = 0;
        // Test and access are timed together, as both belong to each use of a reference.
        for (const Ref<Target>& reference : references)
            if (reference) total += reference->health;
        // Without a use of the sum the compiler could drop the whole loop.
        benchmark::DoNotOptimize(total);
    }
    Scene::reset();
}
BENCHMARK(followReferences)->Unit(benchmark::kMicrosecond);

void followReferencesBare(benchmark::State& state) {
    const std::vector<Target*> targets = someTargets();
    std::vector<Target*> pointers;
    for (int index = 0; index < referenceCount; ++index) pointers.push_back(targets[scattered(index)]);
    for (auto _ : state) {
        int total = 0;
        // A plain pointer can be tested for null but can't tell whether its object still exists,
        // so this is the lowest price of the same loop.
        for (const Target* target : pointers)
            if (target) total += target->health;
        benchmark::DoNotOptimize(total);
    }
    Scene::reset();
}
BENCHMARK(followReferencesBare)->Unit(benchmark::kMicrosecond);

// Two thousand chains of a root and three descendants, 8,000 objects in all.
constexpr int hierarchyCount = 2'000;
constexpr int hierarchyDepth = 4;

void moveHierarchies(benchmark::State& state) {
    std::vector<SceneObject*> roots, leaves;
    for (int index = 0; index < hierarchyCount; ++index) {
        SceneObject* object = &SceneObject::create("root");
        roots.push_back(object);
        // Starts at 1 because the root is the first level. Each new child is the parent of the
        // next, so after the loop the pointer stands at the leaf.
        for (int depth = 1; depth < hierarchyDepth; ++depth) {
            object = &SceneObject::create("child", object);
            // Three times 10 up and 15 degrees about y: a leaf ends 30 above its root, turned by
            // 45 degrees.
            object->setLocalPosition({0, 10, 0});
            object->setLocalEuler({0, 15, 0});
        }
        leaves.push_back(object);
    }
    float x = 0.0f;
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) {
            // A new x in each round, so that no place worked out in the round before can serve
            // again.
            x += 1.0f;
            Vec3 sum;
            for (int index = 0; index < hierarchyCount; ++index) {
                // Only the root is moved and only the leaf is asked, so the change has to come
                // down through the whole chain.
                roots[index]->setLocalPosition({x, 0, 0});
                sum += leaves[index]->world().origin;
            }
            benchmark::DoNotOptimize(sum);
        }
    }
    Scene::reset();
}
BENCHMARK(moveHierarchies)->Unit(benchmark::kMicrosecond);

// Position, rotation and scale are what anybody's tree would hold; the place in the world is worked out when asked for.
struct BareNode {
    Vec3 position;
    Quat rotation;
    Vec3 scale{1.0f};
    BareNode* parent = nullptr;

    // Goes up to the root by recursion, so a leaf of this benchmark multiplies three times.
    // Nothing is kept, and each call works out the whole chain anew.
    Affine world() const {
        Mat3 basis = glm::mat3_cast(rotation);
        // Scaling the columns of the rotation is the same as scaling first and turning afterwards.
        basis[0] *= scale.x;
        basis[1] *= scale.y;
        basis[2] *= scale.z;
        const Affine local{basis, position};
        // The parent stands on the left: a point is first brought into the parent's space and from
        // there into the world.
        return parent ? parent->world() * local : local;
    }
};

void moveHierarchiesBare(benchmark::State& state) {
    // Full size from the start, because the nodes point at each other; a vector that grew would
    // move them and leave those pointers dangling.
    std::vector<BareNode> nodes(hierarchyCount * hierarchyDepth);
    for (int index = 0; index < hierarchyCount * hierarchyDepth; ++index) {
        // Nodes 0, 4, 8 and so on are the roots. They keep their null parent, which ends the
        // recursion in world().
        if (index % hierarchyDepth == 0) continue;
        // The parent is the node just before: 7 hangs from 6, 6 from 5, and 5 from the root 4.
        nodes[index] = {.position = {0, 10, 0}, .rotation = fromEuler({0, 15, 0}), .parent = &nodes[index - 1]};
    }
    float x = 0.0f;
    for (auto _ : state) {
        x += 1.0f;
        Vec3 sum;
        for (int index = 0; index < hierarchyCount; ++index) {
            nodes[index * hierarchyDepth].position = {x, 0, 0};
            // Chain 3 has its root at 12 and its leaf at 15.
            sum += nodes[index * hierarchyDepth + hierarchyDepth - 1].world().origin;
        }
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(moveHierarchiesBare)->Unit(benchmark::kMicrosecond);

constexpr int boxCount = 300;
constexpr int rayCount = 10'000;

// Trees and rocks of a wide map, and lines of sight across it.
Vec3 somewhere() { return {Random::between(-2000, 2000), 40.0f, Random::between(-2000, 2000)}; }

std::vector<Ray> sightLines() {
    std::vector<Ray> rays;
    for (int index = 0; index < rayCount; ++index) {
        const Vec3 from = somewhere();
        // Directions of unit length make the distances along a ray the same units as those of the
        // map, which the comparison with sightLength needs.
        rays.push_back({from, normalizedOrZero(somewhere() - from)});
    }
    return rays;
}
// A quarter of the map's width of 4000, so a box further along the line doesn't count as a hit.
constexpr float sightLength = 1000.0f;

// All boxes move before each round.
void castRays(benchmark::State& state) {
    // This seed and the order of the draws, a place and a turn for each box and then the rays, are
    // shared with castRaysBare. A draw added on one side only would give the two different maps.
    Random::seed(1);
    std::vector<SceneObject*> boxes;
    for (int index = 0; index < boxCount; ++index) {
        boxes.push_back(&SceneObject::create("box"));
        boxes.back()->setPosition(somewhere());
        boxes.back()->setEuler({0, Random::between(0, 360), 0});
        boxes.back()->add<BoxCollider>().setSize({60, 80, 60});
    }
    const std::vector<Ray> rays = sightLines();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) {
            // A hundredth of a unit changes hardly any hit, but the physics has to take in 300 new
            // places before it can answer.
            for (SceneObject* box : boxes) box->setPosition(box->position() + Vec3(0.01f, 0.0f, 0.0f));
            int hits = 0;
            for (const Ray& ray : rays) hits += Physics::castRay(ray, LayerMask::all(), sightLength).has_value();
            benchmark::DoNotOptimize(hits);
        }
    }
    Scene::reset();
}
BENCHMARK(castRays)->Unit(benchmark::kMicrosecond);

struct BareBox {
    // From the world into the box's own space, where a turned box lies straight about zero and the
    // test needs only its half size.
    Affine worldToBox;
    Vec3 half;
};

void castRaysBare(benchmark::State& state) {
    Random::seed(1);
    std::vector<BareBox> boxes;
    for (int index = 0; index < boxCount; ++index) {
        const Vec3 place = somewhere();
        const Affine world{glm::mat3_cast(fromEuler({0, Random::between(0, 360), 0})), place};
        // Half of the 60, 80 and 60 that the colliders in castRays get. The inverse is worked out
        // once, for these boxes don't move.
        boxes.push_back({world.inverse(), {30, 40, 30}});
    }
    const std::vector<Ray> rays = sightLines();
    for (auto _ : state) {
        int hits = 0;
        for (const Ray& ray : rays) {
            // Starts at the longest distance allowed, so only a nearer box can lower it, and a ray
            // counts as a hit only if one did.
            float nearest = sightLength;
            for (const BareBox& box : boxes) {
                const Vec3 origin = box.worldToBox.point(ray.origin);
                const Vec3 perUnit = 1.0f / box.worldToBox.direction(ray.direction);
                // Distances along the ray to the two planes of the box on each axis. From x -100
                // with direction 1 and half size 30 they are 70 and 130; with the opposite
                // direction they come in reverse order, which the minimum and maximum below put
                // right.
                const Vec3 one = (-box.half - origin) * perUnit, other = (box.half - origin) * perUnit;
                const Vec3 low = glm::min(one, other), high = glm::max(one, other);
                // The ray is inside only once it has passed the first plane on all three axes,
                // hence the largest entry, and it is outside as soon as it leaves on one, hence
                // the smallest exit.
                const float enter = std::max({low.x, low.y, low.z}), leave = std::min({high.x, high.y, high.z});
                // An entry after the exit means that the ray goes past the box. A negative entry
                // means that the box is behind the start or around it, and neither is a hit here.
                if (enter >= 0.0f && enter <= leave && enter < nearest) nearest = enter;
            }
            hits += nearest < sightLength;
        }
        benchmark::DoNotOptimize(hits);
    }
}
BENCHMARK(castRaysBare)->Unit(benchmark::kMicrosecond);

// The heaviest moment of a battle: a thousand pieces of debris in the air and on the ground, thrown anew every 5 s.
void throwDebris(benchmark::State& state) {
    constexpr int pieceCount = 1'000;
    constexpr int framesBetweenThrows = 300;
    Random::seed(1);
    Physics::letPass({"nonRenderShrap"}, {"nonRenderShrap"});
    SceneObject& ground = SceneObject::create("ground");
    // A box 200 high with its middle at -100 has its top at 0, and the pieces start 30 above it.
    ground.setPosition({0, -100, 0});
    ground.add<BoxCollider>().setSize({8192, 200, 5792});
    std::vector<RigidBody*> pieces;
    for (int index = 0; index < pieceCount; ++index) {
        SceneObject& piece = SceneObject::create("piece");
        piece.setLayer(Layer("nonRenderShrap"));
        piece.add<BoxCollider>().setSize({Random::between(4, 20), Random::between(4, 20), Random::between(4, 20)});
        pieces.push_back(&piece.add<RigidBody>());
    }
    int frame = 0;
    const auto runFrame = [&] {
        // Counts from 0, so the pieces are thrown in the very first frame and then in frames 300,
        // 600 and so on.
        if (frame++ % framesBetweenThrows == 0)
            for (RigidBody* piece : pieces) {
                piece->object().setPosition({Random::between(-300, 300), 30, Random::between(-300, 300)});
                piece->addForce(
                    {Random::between(-8000, 8000), Random::between(0, 20'000), Random::between(-8000, 8000)});
                piece->addTorque({Random::between(-1e6, 1e6), Random::between(-1e6, 1e6), Random::between(-1e6, 1e6)});
            }
        Time::advance(1.0 / 60.0);
        Physics::step();
    };
    // Two whole throws go by first, and the measurement begins at frame 600 with the next one.
    for (int warmUp = 0; warmUp < 2 * framesBetweenThrows; ++warmUp) runFrame();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) runFrame();
    }
    Scene::reset();
    Physics::reset();
}
// 1200 frames are exactly four throws, so flying and lying debris have the same share in each
// measurement. A number that is no multiple of 300 would shift it.
BENCHMARK(throwDebris)->Unit(benchmark::kMicrosecond)->Iterations(1200);

// Seven heroes and forty enemies on the run, each with eight moving nodes.
void animate(benchmark::State& state) {
    Resources::setFolder(SOURCE_DIR "/content");
    for (int index = 0; index < 47; ++index) {
        SceneObject& unit = SceneObject::create("unit");
        for (const char* part : {"legLeft", "legRight", "body"}) SceneObject::create(part, &unit);
        // The body must exist by now, since find looks for it under the unit; the order of these
        // loops matters.
        for (const char* part : {"armLeft", "armRight", "head"}) SceneObject::create(part, unit.find("body"));
        for (const char* part : {"shinLeft", "shinRight"}) SceneObject::create(part, unit.find("legLeft"));
        Animator& animator = unit.add<Animator>();
        // Indices 0 to 6 are the seven heroes, the other forty are bipeds.
        animator.setController(index < 7 ? "hero" : "biped");
        animator.setFlag("moving", true);
    }
    const auto runFrame = [] {
        Time::advance(1.0 / 60.0);
        Scene::step();
    };
    // The animators' first frame stays out of the measurement.
    runFrame();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) runFrame();
    }
    Scene::reset();
}
BENCHMARK(animate)->Unit(benchmark::kMicrosecond);

}  // namespace
