// A small screen without a window, a camera before it, and coloured squares to put up. A unit is a pixel, and the
// centre is at 0, 0.
#pragma once

#include <array>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"

class Stage : public testing::Test {
protected:
    static constexpr int width = 64, height = 48;

    static void SetUpTestSuite() {
        Resources::setFolder(SOURCE_DIR "/content");  // shaders and materials need no baking
        ASSERT_TRUE(Renderer::startWithoutWindow());
        Renderer::setScreenSize(width, height);
    }
    static void TearDownTestSuite() { Renderer::stop(); }

    void TearDown() override {
        Scene::reset();
        EXPECT_THAT(log.texts(LogLevel::Error), testing::ElementsAreArray(expectedErrors));
    }

    Camera& addCamera() {
        Camera& made = SceneObject::create("camera").add<Camera>();
        made.orthographic = true;
        made.orthographicSize = height / 2;
        made.object().setPosition({0, 0, -100});
        return made;
    }

    static std::shared_ptr<Mesh> square(float size) {
        const float half = size / 2;
        auto mesh = Mesh::create();
        mesh->setVertices(
            std::array{Vec3(-half, half, 0), Vec3(half, half, 0), Vec3(-half, -half, 0), Vec3(half, -half, 0)});
        mesh->setUVs(std::array{Vec2(0, 1), Vec2(1, 1), Vec2(0, 0), Vec2(1, 0)});
        mesh->setNormals(std::vector<Vec3>(4, Vec3(0, 0, -1)));
        mesh->setTriangles(quadTriangles);
        return mesh;
    }

    static MeshRenderer& show(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Vec3 place) {
        MeshRenderer& renderer = SceneObject::create("thing").add<MeshRenderer>();
        renderer.mesh = std::move(mesh);
        renderer.material = std::move(material);
        renderer.object().setPosition(place);
        return renderer;
    }

    static MeshRenderer& addSquare(Color color, Vec3 place, std::string_view shader = "spriteAtlasTransparent",
                                   float size = 16.0f) {
        auto mesh = square(size);
        mesh->setColor(color);
        return show(std::move(mesh), Material::create(std::string(shader), shader), place);
    }

    using Pixel = std::array<int, 4>;
    static Pixel at(const Image& image, int x, int y) {  // from the centre, y upwards
        const size_t place = static_cast<size_t>((image.height / 2 - 1 - y) * image.width + image.width / 2 + x) * 4;
        Pixel pixel{};
        std::copy_n(image.pixels.begin() + static_cast<std::ptrdiff_t>(place), 4, pixel.begin());
        return pixel;
    }
    static Pixel seenAt(int x, int y) { return at(Renderer::capture(), x, y); }

    LogCapture log;
    std::vector<std::string> expectedErrors;
};
