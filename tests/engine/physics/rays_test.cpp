#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"

namespace {

struct RayTest : testing::Test {
    ~RayTest() override {
        Scene::reset();
        Physics::reset();
    }

    static BoxCollider& box(const char* name, Vec3 position, Vec3 size, const char* layer = "solidColliders") {
        SceneObject& object = SceneObject::create(name);
        object.setLayer(Layer(layer));
        object.setPosition(position);
        BoxCollider& collider = object.add<BoxCollider>();
        collider.setSize(size);
        return collider;
    }

    // what a ray along +z from the given place meets; empty: nothing
    static std::string ahead(Vec3 from, LayerMask layers = LayerMask::all(), float length = 1000.0f) {
        const std::optional<RayHit> hit = Physics::castRay({from, {0, 0, 1}}, layers, length);
        return hit ? hit->object().name() : "";
    }
};

}  // namespace

TEST_F(RayTest, TheNearestBoxOfTheAskedLayersIsHit) {
    box("far", {0, 0, 50}, {10, 10, 10});
    box("near", {0, 0, 20}, {10, 10, 10});
    box("button", {0, 0, 5}, {1, 1, 1}, "RVUI");

    const std::optional<RayHit> hit = Physics::castRay({{1, 2, 0}, {0, 0, 1}}, {"solidColliders", "cantWalk"});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->object().name(), "near");
    EXPECT_FLOAT_EQ(hit->distance, 15.0f);
    EXPECT_EQ(hit->point, Vec3(1, 2, 15));
    EXPECT_EQ(hit->normal, Vec3(0, 0, -1));

    EXPECT_EQ(ahead({}, {"RVUI"}), "button");
    EXPECT_EQ(ahead({}, {"cantWalk"}), "");
    EXPECT_EQ(ahead({}, {"solidColliders"}, 14.9f), "");
    EXPECT_EQ(ahead({6, 0, 0}), "");
}

TEST_F(RayTest, ARayDoesNotSeeTheBoxItStartsIn) {
    box("wall", {0, 0, 0}, {10, 10, 10});
    EXPECT_EQ(ahead({}), "");
    box("behind it", {0, 0, 8}, {10, 10, 10});
    EXPECT_EQ(ahead({}), "behind it");
    EXPECT_EQ(ahead({0, 0, -5}), "wall");  // from its very surface
}

TEST_F(RayTest, BoxesFollowTheirObjectsAtOnce) {
    BoxCollider& collider = box("crate", {0, 0, 20}, {2, 2, 2});
    SceneObject& object = collider.object();
    ASSERT_EQ(ahead({}), "crate");

    SceneObject& cart = SceneObject::create("cart");
    object.setParent(&cart);
    cart.setPosition({100, 0, 0});
    EXPECT_EQ(ahead({}), "");
    EXPECT_EQ(ahead({100, 0, 0}), "crate");
    cart.setPosition({});

    object.setEuler({0, 45, 0});  // its corner looks at us now, a little wider and nearer
    EXPECT_NEAR(Physics::castRay({{}, {0, 0, 1}}, LayerMask::all())->distance, 20.0f - std::sqrt(2.0f), 1e-4f);
    EXPECT_EQ(ahead({1.3f, 0, 0}), "crate");
    EXPECT_EQ(ahead({1.5f, 0, 0}), "");

    object.setLocalScale({3, 1, 1});
    EXPECT_EQ(ahead({1.5f, 0, 0}), "crate");
    collider.setCenter({0, 10, 0});
    EXPECT_EQ(ahead({}), "");
    EXPECT_EQ(ahead({0, 10, 0}), "crate");
}

TEST_F(RayTest, WhatIsOffAsleepDeadOrOnAnotherLayerIsPassedByAtOnce) {
    SceneObject& parent = SceneObject::create("parent");
    BoxCollider& collider = box("crate", {0, 0, 20}, {2, 2, 2});
    SceneObject& object = collider.object();
    object.setParent(&parent);
    box("curtain", {0, 0, 40}, {2, 2, 2});
    ASSERT_EQ(ahead({}), "crate");

    collider.setEnabled(false);
    EXPECT_EQ(ahead({}), "curtain");
    collider.setEnabled(true);
    parent.setActive(false);
    EXPECT_EQ(ahead({}), "curtain");
    parent.setActive(true);
    object.setLayer(Layer("shrap"));
    EXPECT_EQ(ahead({}, {"solidColliders"}), "curtain");
    EXPECT_EQ(ahead({}, {"shrap"}), "crate");
    object.setLayer(Layer("solidColliders"));
    ASSERT_EQ(ahead({}), "crate");

    const std::optional<RayHit> hit = Physics::castRay({{}, {0, 0, 1}}, LayerMask::all());
    parent.destroy();  // not removed yet
    EXPECT_EQ(ahead({}), "curtain");
    EXPECT_FALSE(hit->collider);
    Scene::removeDead();
    EXPECT_EQ(ahead({}), "curtain");
}

TEST_F(RayTest, OddScalesAreSafe) {
    constexpr float nothing = std::numeric_limits<float>::quiet_NaN();
    struct {
        Vec3 scale;
        bool isHit;
    } const cases[] = {
        {{-2, 1, -3}, true},  // mirrored
        {{1, 1, 0}, true},    // a sheet of paper facing the ray
        {{0, 1, 1}, false},   // the same from its edge
        {{0, 1, 0}, false},   // a line
        {{0, 0, 0}, false},  {{nothing, 1, 1}, false},
    };
    for (const auto& [scale, isHit] : cases) {
        SCOPED_TRACE(testing::Message() << scale.x << " " << scale.y << " " << scale.z);
        BoxCollider& collider = box("crate", {0, 0, 20}, {2, 2, 2});
        collider.object().setLocalScale(scale);
        EXPECT_EQ(ahead({0.5f, 0.5f, 0}), isHit ? "crate" : "");
        collider.object().destroy();
    }
}

// Many boxes in every posture, against the plain way: step along the ray and ask each box whether it holds the point.
TEST_F(RayTest, AgreesWithWalkingAlongTheRay) {
    Random::seed(7);
    const auto anywhere = [](float reach) {
        return Vec3(Random::between(-reach, reach), Random::between(-reach, reach), Random::between(-reach, reach));
    };
    std::vector<BoxCollider*> boxes;
    for (int index = 0; index < 60; ++index) {
        boxes.push_back(&box("box", anywhere(50), Vec3(12) + anywhere(8)));
        boxes.back()->object().setEuler(anywhere(180));
        if (index % 3 == 0) boxes[index / 2]->object().destroy();  // holes in the list
    }
    Scene::removeDead();

    int hits = 0;
    for (int index = 0; index < 200; ++index) {
        const Vec3 from = anywhere(80);
        const Ray ray{from, normalizedOrZero(anywhere(20) - from)};
        const std::optional<RayHit> hit = Physics::castRay(ray, LayerMask::all(), 150.0f);
        constexpr float stride = 0.05f;
        float walked = 150.0f;
        for (const SceneObject* object : Scene::root().children()) {
            const Affine toBox = object->world().inverse();
            const Vec3 start = toBox.point(ray.origin), along = toBox.direction(ray.direction);
            const Vec3 half = object->get<BoxCollider>()->size() * 0.5f;
            const auto isInside = [&](float distance) {
                return glm::all(glm::lessThan(glm::abs(start + along * distance), half));
            };
            if (isInside(0.0f)) continue;
            for (float distance = 0.0f; distance < walked; distance += stride)
                if (isInside(distance)) walked = distance;
        }
        if (hit) {
            ++hits;
            EXPECT_NEAR(hit->distance, walked, 0.5f) << index;  // a corner may lie between two strides
        } else {
            EXPECT_EQ(walked, 150.0f) << index;
        }
    }
    EXPECT_GT(hits, 60);
}
