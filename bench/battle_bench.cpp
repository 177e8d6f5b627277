// A frame of a full battle, up to the calls to the graphics device: forty animated units walk through debris, past
// twelve turrets and through smoke. Each part is measured alone as well.
#include <array>
#include <benchmark/benchmark.h>
#include <cmath>
#include <vector>

#include "bench/Allocations.h"
#include "engine/animation/Animator.h"
#include "engine/frame/Engine.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/DrawList.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/time/Time.h"

namespace {

constexpr float fieldSize = 700.0f;  // what a wide screen shows, in each direction

Vec3 somewhere(float height) {
    return {Random::between(-fieldSize, fieldSize), height, Random::between(-fieldSize, fieldSize)};
}

std::shared_ptr<Mesh> spriteMesh(float size) {
    const float half = size / 2;
    auto mesh = Mesh::create();
    mesh->setVertices(
        std::array{Vec3(-half, half, 0), Vec3(half, half, 0), Vec3(-half, -half, 0), Vec3(half, -half, 0)});
    mesh->setUVs(std::array{Vec2(0, 1), Vec2(1, 1), Vec2(0, 0), Vec2(1, 0)});
    mesh->setTriangles(quadTriangles);
    mesh->setColor({1, 1, 1, 1});
    return mesh;
}

// Runs in a circle, through whatever lies there, and looks where the others are.
struct Walker : Component {
    static inline std::vector<Walker*> all;

    Vec3 center;
    float angle = 0.0f;
    SceneObject* muzzle = nullptr;
    MeshRenderer* healthBar = nullptr;
    float nearest = 0.0f;

    void onStep() override {
        angle += Time::delta() * 0.6f;
        const Vec3 outwards(std::cos(angle), 0.0f, std::sin(angle));
        object().setPosition(center + outwards * 150.0f);
        object().setRotation(lookRotation({-outwards.z, 0.0f, outwards.x}, {0, 1, 0}));
        nearest = 1e9f;
        const Vec3 from = muzzle->position();
        for (const Walker* other : all)
            if (other != this) nearest = std::min(nearest, glm::distance(from, other->object().position()));
        healthBar->object().setPosition(object().position() + Vec3(0, 90, 0));
    }
};

// Rises, fades, and begins anew.
struct Puff : Component {
    MeshRenderer* renderer = nullptr;
    Vec3 start;
    float age = 0.0f;

    void onStep() override {
        age += Time::delta();
        if (age > 1.0f) age -= 1.0f;
        object().setPosition(start + Vec3(0.0f, age * 60.0f, 0.0f));
        renderer->mesh->setAlpha(1.0f - age);
    }
};

struct Load {
    int units = 0, towers = 0, effects = 0, pieces = 0;
};
constexpr Load wholeBattle{.units = 40, .towers = 12, .effects = 2'000, .pieces = 1'000};

class Battle {
public:
    explicit Battle(const Load& load) {
        Random::seed(1);
        Walker::all.clear();
        view.eye = {0, 900, -900};
        view.forward = glm::normalize(-view.eye);
        view.up = glm::normalize(Vec3(0, 1, 1));
        view.toDevice = glm::perspectiveFovLH(1.0f, 1365.0f, 768.0f, 1.0f, 5000.0f) *
                        glm::lookAtLH(view.eye, Vec3(0.0f), Vec3(0, 1, 0));
        // Debris touches nothing but the ground.
        Physics::letPass({"debris"}, {"debris", "units"});
        addGround();
        for (int index = 0; index < load.units; ++index) addUnit();
        for (int index = 0; index < load.towers; ++index)
            Template::named("templates/demo/turret").copy().setPosition(somewhere(0));
        for (int index = 0; index < load.effects; ++index) addEffect();
        for (int index = 0; index < load.pieces; ++index) addPiece();
    }

    void runFrame() {
        throwSome();
        engine.runFrame();
        Drawables::instance().refresh();
        drawn.prepare(view);
    }

    double drawCalls() const { return static_cast<double>(drawn.batches().size()); }

private:
    void addGround() {
        SceneObject& ground = SceneObject::create("ground");
        ground.setPosition({0, -100, 0});
        ground.setLayer(Layer("groundPlane"));
        ground.add<BoxCollider>().setSize({8192, 200, 5792});
    }

    void addUnit() {
        SceneObject& unit = Template::named("templates/demo/hero").copy();
        unit.setLayer(Layer("units"));
        BoxCollider& box = unit.add<BoxCollider>();
        box.setCenter({0, 20, 0});
        box.setSize({20, 40, 20});
        unit.get<Animator>()->setFlag("moving", true);
        Walker& walker = unit.add<Walker>();
        walker.center = somewhere(0);
        walker.angle = Random::between(0, 6);
        walker.muzzle = unit.find("weapon");
        walker.healthBar = &SceneObject::create("health bar").add<MeshRenderer>();
        walker.healthBar->mesh = spriteMesh(20);
        walker.healthBar->material = barSheet;
        Walker::all.push_back(&walker);
    }

    void addEffect() {
        Puff& puff = SceneObject::create("effect").add<Puff>();
        puff.start = somewhere(Random::between(0, 60));
        puff.age = Random::between(0, 1);
        puff.renderer = &puff.object().add<MeshRenderer>();
        puff.renderer->mesh = spriteMesh(Random::between(10, 60));
        puff.renderer->material = effectSheet;
    }

    void addPiece() {
        SceneObject& piece = SceneObject::create("piece");
        piece.setLayer(Layer("debris"));
        piece.add<BoxCollider>().setSize({Random::between(4, 20), Random::between(4, 20), Random::between(4, 20)});
        MeshRenderer& renderer = piece.add<MeshRenderer>();
        renderer.mesh = pieceMesh;
        renderer.material = Material::named("model");
        pieces.push_back(&piece.add<RigidBody>());
    }

    // Each piece once in five seconds.
    void throwSome() {
        for (size_t thrown = 0; thrown < pieces.size() / 300; ++thrown) {
            RigidBody& piece = *pieces[next++ % pieces.size()];
            piece.object().setPosition(somewhere(30));
            piece.addForce({Random::between(-8000, 8000), Random::between(0, 20'000), Random::between(-8000, 8000)});
            piece.addTorque({Random::between(-1e6, 1e6), Random::between(-1e6, 1e6), Random::between(-1e6, 1e6)});
        }
    }

    Engine engine{{.contentFolder = CONTENT_DIR, .fixedStep = true}};
    std::shared_ptr<Material> effectSheet = Material::create("effects", "Custom/Effects");
    std::shared_ptr<Material> barSheet = Material::create("bars", "spriteAtlasTransparent");
    std::shared_ptr<Mesh> pieceMesh = spriteMesh(10);
    std::vector<RigidBody*> pieces;
    size_t next = 0;
    View view;
    DrawList drawn;
};

void frame(benchmark::State& state, const Load& load) {
    Battle battle(load);
    constexpr int longEnough = 600;  // until as many pieces lie as fly
    for (int index = 0; index < longEnough; ++index) battle.runFrame();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) battle.runFrame();
    }
    state.counters["draw calls"] = battle.drawCalls();
}
BENCHMARK_CAPTURE(frame, battle, wholeBattle)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, units, Load{.units = wholeBattle.units})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, towers, Load{.towers = wholeBattle.towers})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, effects, Load{.effects = wholeBattle.effects})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, debris, Load{.pieces = wholeBattle.pieces})->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, unitsInDebris, Load{.units = wholeBattle.units, .pieces = wholeBattle.pieces})
    ->Unit(benchmark::kMicrosecond);

}  // namespace
