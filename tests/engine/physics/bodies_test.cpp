#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>

#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

using testing::ElementsAre;

namespace {

// A wide ground whose surface lies at height 0, and things that fall on it.
struct BodyTest : testing::Test {
    BodyTest() {
        ground = &box("ground", {0, -50, 0}, {2000, 100, 2000});
        ground->setLayer(Layer("groundPlane"));
    }
    ~BodyTest() override {
        Scene::reset();
        Physics::reset();
    }

    static SceneObject& box(const char* name, Vec3 position, Vec3 size) {
        SceneObject& object = SceneObject::create(name);
        object.setPosition(position);
        object.add<BoxCollider>().setSize(size);
        return object;
    }
    static RigidBody& falling(const char* name, Vec3 position) {
        return box(name, position, Vec3(10)).add<RigidBody>();
    }

    // one frame after the other, in the order of the engine's
    static void run(float seconds, float frame = 1.0f / 60.0f) {
        for (float time = 0.0f; time < seconds - 0.5f * frame; time += frame) {
            Time::advance(frame);
            Scene::step();
            Physics::step();
            Scene::removeDead();
        }
    }

    SceneObject* ground;
};

struct Turntable : Component {
    void onStep() override { object().setEuler({0, object().euler().y + 1.0f, 0}); }
};

}  // namespace

TEST_F(BodyTest, AThrowLandsWhereTheForceSendsIt) {
    RigidBody& grenade = falling("grenade", {0, 6, 0});
    grenade.mass = 3.0f;
    std::vector<float> landings;
    grenade.onContact = [&](SceneObject&) { landings.push_back(grenade.object().position().x); };
    grenade.addForce(Vec3(12'150, 16'200, 0) * grenade.mass);  // 243 and 324 units per second after one step
    run(3.0f);
    ASSERT_FALSE(landings.empty());
    EXPECT_NEAR(landings.front(), 243.0f * 2.0f * 324.0f / 390.0f, 10.0f);
    EXPECT_NEAR(grenade.object().position().y, 5.0f, 0.2f);  // at rest on the ground by now
    EXPECT_EQ(grenade.velocity(), Vec3());
}

TEST_F(BodyTest, MassDragAndGravityAreAsSet) {
    RigidBody& floating = falling("floating", {0, 500, 0});
    floating.usesGravity = false;
    floating.drag = 1.0f;
    floating.setVelocity({100, 0, 0});
    run(1.0f, 0.02f);
    EXPECT_NEAR(floating.velocity().x, 36.4f, 0.1f);  // 0.98 to the 50th
    EXPECT_EQ(floating.object().position().y, 500.0f);

    floating.usesGravity = true;
    run(0.5f, 0.02f);
    EXPECT_LT(floating.object().position().y, 470.0f);
}

TEST_F(BodyTest, EachTouchIsToldOnceAndNamesTheOther) {
    RigidBody& loot = falling("loot", {0, 20, 0});
    loot.bounce = 0.0f;
    std::vector<std::string> touched;
    loot.onContact = [&](SceneObject& other) { touched.push_back(other.name()); };
    run(4.0f);
    EXPECT_THAT(touched, ElementsAre("ground"));

    SceneObject& hero = box("hero", {100, 5, 0}, {20, 60, 20});  // moved by the game, without a body
    run(0.1f);
    hero.setPosition({8, 5, 0});
    run(0.1f);
    EXPECT_THAT(touched, ElementsAre("ground", "hero"));
}

TEST_F(BodyTest, HandlersMayDestroyEitherSideOfATouch) {
    int touches = 0;
    RigidBody& bomb = falling("bomb", {0, 6, 0});
    RigidBody& other = falling("other", {4, 6, 0});  // they overlap
    for (RigidBody* body : {&bomb, &other})
        body->onContact = [&touches, body](SceneObject& touched) {
            ++touches;
            touched.destroy();
            body->object().destroy();
            body->onContact = nullptr;
        };
    run(0.5f);
    EXPECT_EQ(touches, 1);  // whoever came first took both along
    EXPECT_EQ(Scene::root().childCount(), 1);
}

TEST_F(BodyTest, PlacingTheObjectTakesTheBodyAlongWithItsSpeed) {
    RigidBody& body = falling("body", {0, 300, 0});
    body.usesGravity = false;
    body.setVelocity({60, 0, 0});
    run(0.5f);
    body.object().setPosition({0, 300, 500});
    EXPECT_EQ(body.object().position(), Vec3(0, 300, 500));
    run(1.0f);
    EXPECT_NEAR(body.object().position().x, 60.0f, 1.5f);
    EXPECT_NEAR(body.object().position().z, 500.0f, 1e-3f);

    // Somebody who only turns the object each frame takes nothing off its way.
    body.object().add<Turntable>();
    const float before = body.object().position().x;
    run(2.0f);
    EXPECT_NEAR(body.object().position().x - before, 120.0f, 1.5f);
    EXPECT_NEAR(body.object().euler().y, 120.0f, 1.0f);
}

TEST_F(BodyTest, WhatLiesOnAWallFallsWhenTheWallGoes) {
    SceneObject& wall = box("wall", {0, 50, 0}, {40, 100, 40});
    RigidBody& gib = falling("gib", {0, 110, 0});
    RigidBody& onTop = falling("on top", {0, 125, 0});
    run(5.0f);
    ASSERT_NEAR(gib.object().position().y, 105.0f, 0.2f);
    ASSERT_NEAR(onTop.object().position().y, 115.0f, 0.4f);
    wall.destroy();
    run(0.2f);
    EXPECT_LT(gib.object().position().y, 102.0f);
    EXPECT_LT(onTop.object().position().y, 112.0f);
}

TEST_F(BodyTest, WhatLiesStillIsHitAndPushed) {
    RigidBody& still = falling("still", {0, 6, 0});
    run(2.0f);
    ASSERT_EQ(still.velocity(), Vec3());
    RigidBody& ball = falling("ball", {-60, 6, 0});
    std::vector<std::string> touched;
    ball.onContact = [&](SceneObject& other) { touched.push_back(other.name()); };
    ball.setVelocity({400, 0, 0});
    run(0.3f);
    EXPECT_THAT(touched, testing::Contains("still"));
    EXPECT_GT(still.object().position().x, 10.0f);
}

TEST_F(BodyTest, LayersMayLetEachOtherPass) {
    Physics::letPass({"projectileFreeClip"}, LayerMask::all());
    RigidBody& grenade = falling("grenade", {0, 30, 0});
    grenade.object().setLayer(Layer("projectileFreeClip"));
    run(0.5f);
    EXPECT_LT(grenade.object().position().y, -10.0f);

    grenade.object().setPosition({0, 30, 0});
    grenade.object().setLayer(Layer("projectiles"));
    run(2.0f);
    EXPECT_NEAR(grenade.object().position().y, 5.0f, 0.2f);
}

TEST_F(BodyTest, CollidersBelowMakeOneShapeThatMayGrow) {
    // A hammer: the body's object is its grip, and the head hangs on a child.
    RigidBody& grip = box("grip", {0, 40, 0}, {60, 4, 4}).add<RigidBody>();
    SceneObject& head = SceneObject::create("head", &grip.object());
    head.setLocalPosition({30, 0, 0});
    BoxCollider& headBox = head.add<BoxCollider>();
    headBox.setSize({10, 10, 20});
    run(4.0f);
    EXPECT_NEAR(head.position().y, 5.0f, 0.5f);
    EXPECT_LT(grip.object().position().y, 4.5f);  // the other end of the grip lies on the ground

    headBox.setSize({10, 30, 40});
    run(4.0f);
    EXPECT_GT(head.position().y, 9.0f);
}

TEST_F(BodyTest, OnlyCollidersThatAreOnAndBelowBelongToABody) {
    SceneObject& crate = box("crate", {0, 10, 0}, Vec3(10));
    BoxCollider& stilts = crate.add<BoxCollider>();
    stilts.setSize({10, 200, 10});
    stilts.setEnabled(false);
    RigidBody& body = crate.add<RigidBody>();
    run(1.0f);
    EXPECT_NEAR(crate.position().y, 5.0f, 0.2f);
    stilts.destroy();
    body.mass = 2.0f;
    run(1.0f);

    SceneObject& lid = box("lid", {0, 5, 0}, {10, 40, 10});
    lid.setParent(&crate);
    run(2.0f);
    EXPECT_NEAR(crate.position().y, 20.0f, 0.5f);
    lid.setParent(nullptr);
    lid.setPosition({500, 0, 0});
    run(2.0f);
    EXPECT_NEAR(crate.position().y, 5.0f, 0.2f);
}

TEST_F(BodyTest, APooledBodyStartsAfresh) {
    RigidBody& gib = falling("gib", {0, 500, 0});
    run(0.5f);
    ASSERT_LT(gib.velocity().y, -100.0f);
    gib.object().setActive(false);
    run(0.5f);
    gib.object().setActive(true);
    gib.object().setPosition({0, 500, 0});
    EXPECT_EQ(gib.velocity(), Vec3());
    run(0.1f);
    EXPECT_NEAR(gib.object().position().y, 498.0f, 1.5f);
}

TEST_F(BodyTest, OddValuesAreSafe) {
    RigidBody& flat = falling("flat", {0, 50, 0});
    flat.object().setLocalScale({-1, 0, 2});
    RigidBody& nowhere = falling("nowhere", {50, 50, 0});
    nowhere.object().setLocalScale(0.0f);
    RigidBody& weightless = falling("weightless", {100, 50, 0});
    weightless.mass = 0.0f;
    RigidBody& mad = falling("mad", {150, 50, 0});
    mad.addForce(Vec3(std::numeric_limits<float>::quiet_NaN()));
    mad.addTorque(Vec3(1e30f));
    run(3.0f);
    EXPECT_NEAR(flat.object().position().y, 0.0f, 0.2f);
    EXPECT_LT(nowhere.object().position().y, -100.0f);  // it has no shape to land on
    EXPECT_NEAR(weightless.object().position().y, 5.0f, 0.2f);
    EXPECT_NEAR(mad.object().position().y, 5.0f, 0.2f);
}

// The same throw at normal speed and in fast-forward, and once more from the start: equal to the last digit.
TEST_F(BodyTest, TheSameGameGivesTheSamePlaces) {
    const auto heap = [](float frame) {
        std::vector<RigidBody*> bodies;
        for (int index = 0; index < 30; ++index) {
            bodies.push_back(&falling("gib", {index % 3 * 7, 10 + index * 9, index % 5 * 3}));
            bodies.back()->addForce({index * 500, 0, 4000});
            bodies.back()->addTorque({0, 1e5f * static_cast<float>(index), 1e5f});
        }
        run(6.0f, frame);
        std::vector<float> places;
        for (const RigidBody* body : bodies) {
            const Vec3 place = body->object().position();
            places.insert(places.end(), {place.x, place.y, place.z, body->object().rotation().w});
            body->object().destroy();
        }
        return places;
    };
    const std::vector<float> normal = heap(0.02f);
    Scene::removeDead();
    Physics::reset();
    EXPECT_EQ(heap(0.08f), normal);
}
