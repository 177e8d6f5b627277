/*
 * Looks straight down on a grey ground and reads its brightness at chosen points, to see where
 * shadows and lamplight fall at each quality level. The fixture lays the ground and the camera;
 * each test adds its own light before it reads.
 */
#include "engine/render/Light.h"

#include "Stage.h"

namespace {

class Lights : public Stage {
protected:
    void SetUp() override {
        Camera& camera = addCamera();
        camera.object().setPosition({0, 100, 0});
        camera.object().setEuler({90, 0, 0});
        MeshRenderer& ground = lay(60.0f, 0.0f);
        ground.material = Material::create("ground", "Custom/Ground");
        ground.receivesShadows = true;
    }
    void TearDown() override {
        // The quality is set on the class, not on an object of the test, so it would otherwise
        // stay lowered for the tests that follow.
        Renderer::setQuality(3);
        Stage::TearDown();
    }

    static MeshRenderer& lay(float size, float height) {
        auto mesh = square(size);
        mesh->setColor({0.5f, 0.5f, 0.5f, 1.0f});
        MeshRenderer& renderer =
            show(std::move(mesh), Material::create("roof", "spriteAtlasTransparent"), {0, height, 0});
        renderer.object().setEuler({90, 0, 0});
        return renderer;
    }
    static int brightnessAt(int x, int y) { return seenAt(x, y)[1]; }
};

TEST_F(Lights, TheSunsShadowFallsBesideWhatThrowsIt) {
    Light& sun = SceneObject::create("sun").add<Light>();
    sun.object().setEuler({45, 90, 0});  // towards +x
    sun.castsShadow = true;
    // At 45 degrees a roof 20 high throws its shadow 20 to the side, so its centre lies at x = 20.
    MeshRenderer& roof = lay(10.0f, 20.0f);
    roof.castsShadows = true;

    for (const int quality : {2, 3}) {
        Renderer::setQuality(quality);
        EXPECT_EQ(brightnessAt(-20, 0), 128) << quality;
        EXPECT_LT(brightnessAt(20, 0), 80) << quality;
    }
    Renderer::setQuality(1);
    EXPECT_EQ(brightnessAt(20, 0), 128) << "no shadows at this quality";
}

TEST_F(Lights, LampsReachAsFarAsTheirRange) {
    Light& lamp = SceneObject::create("lamp").add<Light>();
    lamp.kind = LightKind::Point;
    lamp.range = 15.0f;
    // The ground below is 5 away, within the range of 15; at x = 20 the distance is about 20.6.
    lamp.object().setPosition({0, 5, 0});
    EXPECT_GT(brightnessAt(0, 0), 150);
    EXPECT_EQ(brightnessAt(20, 0), 128);
    Renderer::setQuality(0);
    EXPECT_EQ(brightnessAt(0, 0), 128);
}

}  // namespace
