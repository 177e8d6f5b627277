#include "engine/render/Camera.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"

namespace {

class Cameras : public testing::Test {
protected:
    Cameras() {
        Renderer::setScreenSize(1000, 500);
        camera.object().setPosition({100, 50, -200});
        camera.object().setEuler({30, 45, 0});
    }
    ~Cameras() override { Scene::reset(); }

    Camera& camera = SceneObject::create("camera").add<Camera>();
};

void expectNear(Vec3 actual, Vec3 expected, float tolerance = 0.01f) {
    for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(actual[axis], expected[axis], tolerance) << "axis " << axis;
}

TEST_F(Cameras, ScreenAndWorldFindEachOther) {
    for (const bool orthographic : {false, true}) {
        camera.orthographic = orthographic;
        const Vec3 ahead = camera.object().position() + camera.object().forward() * 80.0f;
        expectNear(camera.toScreen(ahead), {500, 250, 80});
        for (const Vec3& place : {Vec3(10, 490, 5), Vec3(700, 20, 300)}) {
            const Vec3 world = camera.toWorld(place);
            expectNear(camera.toScreen(world), place, 0.05f);
            const Ray ray = camera.rayThrough(place);
            const Vec3 towards = world - ray.origin;
            expectNear(ray.direction * glm::length(towards), towards, 0.01f);
        }
    }
}

TEST_F(Cameras, TheDeviceSeesWhatTheScreenPositionsSay) {
    camera.nearPlane = 10.0f;
    camera.farPlane = 500.0f;
    for (const bool orthographic : {false, true}) {
        camera.orthographic = orthographic;
        for (const Vec3& place : {Vec3(0, 0, 10), Vec3(1000, 500, 500), Vec3(250, 400, 100)}) {
            const Vec4 seen = camera.projection() * camera.view() * Vec4(camera.toWorld(place), 1.0f);
            EXPECT_NEAR(seen.x / seen.w, place.x / 500.0f - 1.0f, 1e-3f);
            EXPECT_NEAR(seen.y / seen.w, place.y / 250.0f - 1.0f, 1e-3f);
            if (place.z == 100.0f) continue;
            EXPECT_NEAR(seen.z / seen.w, place.z == 10.0f ? -1.0f : 1.0f, 1e-3f) << "near and far";
        }
    }
}

TEST_F(Cameras, NonsenseGivesFiniteAnswers) {
    const float nan = std::numeric_limits<float>::quiet_NaN(), infinite = std::numeric_limits<float>::infinity();
    const auto isFinite = [](Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); };
    for (const float bad : {0.0f, -5.0f, nan, infinite}) {
        camera.fieldOfView = camera.orthographicSize = camera.nearPlane = camera.aspect = bad;
        for (const bool orthographic : {false, true}) {
            camera.orthographic = orthographic;
            EXPECT_TRUE(isFinite(camera.toScreen(camera.object().position()))) << bad;
            EXPECT_TRUE(isFinite(camera.toWorld({nan, infinite, nan}))) << bad;
            EXPECT_NEAR(glm::length(camera.rayThrough({nan, 3}).direction), 1.0f, 1e-3f) << bad;
        }
    }
}

}  // namespace
