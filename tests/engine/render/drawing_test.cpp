#include <functional>

#include "Stage.h"
#include "engine/render/DeviceTexture.h"
#include "engine/render/Light.h"

namespace {

using Drawing = Stage;
using Pixel = std::array<int, 4>;

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
constexpr Pixel redSeen{255, 0, 0, 255}, greenSeen{0, 255, 0, 255}, blueSeen{0, 0, 255, 255}, blackSeen{0, 0, 0, 255};

TEST_F(Drawing, TransparentThingsGoByQueueThenFarToNearThenAsCreated) {
    addCamera();
    MeshRenderer& first = addSquare(red, {0, 0, 0});
    MeshRenderer& second = addSquare(green, {0, 0, 0});
    EXPECT_EQ(seenAt(0, 0), greenSeen);
    first.object().setPosition({0, 0, -1});
    EXPECT_EQ(seenAt(0, 0), redSeen) << "the nearer one covers the other";
    second.material->setQueue(4000);
    EXPECT_EQ(seenAt(0, 0), greenSeen) << "text covers sprites that are nearer";
}

TEST_F(Drawing, OnlyWhatWritesDepthHidesText) {
    addCamera();
    addSquare(green, {0, 0, 0}).material->setQueue(4000);
    addSquare(red, {0, 0, -5}, "Unlit/TransparentWithDepthBuffer");
    EXPECT_EQ(seenAt(0, 0), redSeen);
}

TEST_F(Drawing, ColoursBlendAsTheirShaderSays) {
    addCamera();
    addSquare({0.2f, 0.4f, 0.6f, 1.0f}, {0, 0, 5}, "spriteAtlasTransparent", 60.0f);
    const struct {
        std::string_view shader;
        Color color;
        Pixel seen;
    } cases[] = {
        {"Custom/RVBasic_VColor_TexAlphaMask", {1.0f, 1.0f, 0.0f, 0.5f}, {153, 179, 77, 255}},
        {"Custom/simpleADD", {1.0f, 0.2f, 0.0f, 0.5f}, {179, 128, 153, 255}},
        {"Custom/ColorGeometryADD", {0.2f, 0.2f, 0.2f, 0.0f}, {102, 153, 204, 255}},
        {"Unlit/Texture", {1.0f, 0.0f, 0.0f, 0.5f}, {255, 255, 255, 255}},
        {"Custom/MaskOccluder", {1.0f, 0.0f, 0.0f, 1.0f}, {0, 0, 0, 255}},  // hides what is behind it
    };
    for (const auto& [shader, color, expected] : cases) {
        MeshRenderer& square = addSquare(color, {0, 0, 0}, shader);
        const Pixel seen = seenAt(0, 0);
        for (size_t channel = 0; channel < 4; ++channel) EXPECT_NEAR(seen[channel], expected[channel], 1) << shader;
        square.object().destroy();
        Scene::removeDead();
    }
}

// A red flash, smoke that covers half, and a flash before it: one batch, though each lies before the other.
TEST_F(Drawing, LightAndSmokeOfOneSheetAreDrawnAtOnce) {
    const auto sheet = Material::create("effects", "Custom/Effects");
    const Image pixels{.width = 2, .height = 1, .pixels = {200, 0, 0, 0, 0, 0, 100, 255}};
    sheet->setTexture("_MainTex", Texture::fromImage("effects", pixels));
    sheet->texture()->setFilter(TextureFilter::Point);
    const auto add = [&](float u, float alpha, float depth) {
        auto mesh = square(16.0f);
        mesh->setUVs(std::array<Vec2, 4>{Vec2(u), Vec2(u), Vec2(u), Vec2(u)});
        mesh->setColor({1, 1, 1, alpha});
        show(mesh, sheet, {0, 0, depth});
    };
    constexpr float flash = 0.25f, smoke = 0.75f;
    addCamera();
    add(flash, 1.0f, 5);
    add(smoke, 0.5f, 0);
    add(flash, 0.5f, -5);
    Renderer::drawFrame();
    EXPECT_EQ(Renderer::counts().drawCalls, 1);
    EXPECT_EQ(seenAt(0, 0), (Pixel{200, 0, 50, 255}));
}

TEST_F(Drawing, AMaskHidesRowsAndLeavesTheBackground) {
    addCamera();
    Camera& maskCamera = addCamera();
    maskCamera.order = 1;
    maskCamera.clear = CameraClear::DepthOnly;
    maskCamera.layers = {"rows"};
    Scene::find<Camera>()->layers = {"default"};
    addSquare(blue, {0, 0, 50}, "spriteAtlasTransparent", 60.0f);
    addSquare(red, {0, 0, 0}).object().setLayer(Layer("rows"));
    addSquare(green, {8, 0, -5}, "Custom/MaskOccluder").object().setLayer(Layer("rows"));
    const Image image = Renderer::capture();
    EXPECT_EQ(at(image, -4, 0), redSeen);
    EXPECT_EQ(at(image, 4, 0), blueSeen);
}

TEST_F(Drawing, PicturesStandUprightInEveryForm) {
    addCamera();
    // Upper left red, upper right green, lower left blue, lower right black.
    const Image picture{
        .width = 2, .height = 2, .pixels = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 0, 0, 0, 255}};
    const auto material = Material::create("picture", "spriteAtlasTransparent");
    material->setTexture("_MainTex", Texture::fromImage("picture", picture));
    material->texture()->setFilter(TextureFilter::Point);

    auto large = square(32.0f);  // too large to be moved by the processor
    std::vector<uint16_t> triangles;
    for (int i = 0; i < 20; ++i) triangles.insert(triangles.end(), quadTriangles.begin(), quadTriangles.end());
    std::vector<Vec3> corners(large->vertices().begin(), large->vertices().end());
    corners.resize(100);
    large->setVertices(corners);
    large->setTriangles(triangles);

    for (const auto& mesh : {square(32.0f), large}) {
        MeshRenderer& renderer = show(mesh, material, {0, 0, 0});
        Image image = Renderer::capture();
        EXPECT_EQ(at(image, -8, 8), redSeen);
        EXPECT_EQ(at(image, 8, 8), greenSeen);
        EXPECT_EQ(at(image, -8, -8), blueSeen);
        EXPECT_EQ(at(image, 8, -8), blackSeen);
        renderer.object().setLocalScale({-1, 1, 1});
        image = Renderer::capture();
        EXPECT_EQ(at(image, -8, 8), greenSeen) << "a negative scale mirrors";
        renderer.object().destroy();
        Scene::removeDead();
    }
}

// What stays as it was is not looked at again, so each way of changing a thing has to be noticed.
TEST_F(Drawing, EveryChangeShowsInTheNextFrame) {
    addCamera().layers = {"default"};
    SceneObject& parent = SceneObject::create("parent");
    const std::pair<std::string_view, std::function<void(MeshRenderer&)>> changes[] = {
        {"moved",
         [](MeshRenderer& it) {
             it.object().setPosition({20, 0, 0});
         }},
        {"moved with its parent",
         [&](MeshRenderer&) {
             parent.setPosition({20, 0, 0});
         }},
        {"hidden", [](MeshRenderer& it) { it.setEnabled(false); }},
        {"asleep", [&](MeshRenderer&) { parent.setActive(false); }},
        {"destroyed, but still in memory", [](MeshRenderer& it) { it.object().destroy(); }},
        {"another layer", [](MeshRenderer& it) { it.object().setLayer(Layer("elsewhere")); }},
        {"another colour",
         [](MeshRenderer& it) {
             it.mesh->setColor({0, 0, 0, 1});
         }},
        {"another shape", [](MeshRenderer& it) { it.mesh->setVertices(std::vector<Vec3>(4)); }},
        {"another mesh", [](MeshRenderer& it) { it.mesh = Mesh::create(); }},
        {"another mesh, where the old one was in memory",
         [](MeshRenderer& it) {
             it.mesh = nullptr;
             it.mesh = square(16.0f);
             it.mesh->setColor({0, 0, 0, 1});
         }},
        {"no mesh", [](MeshRenderer& it) { it.mesh = nullptr; }},
        {"no material", [](MeshRenderer& it) { it.material = nullptr; }},
        {"another tint",
         [](MeshRenderer& it) {
             it.ownMaterial().setColor("_Color", {0, 0, 0, 1});
         }},
        {"another shader", [](MeshRenderer& it) { it.material->setShader("Custom/MaskOccluder"); }},
    };
    for (const auto& [name, change] : changes) {
        parent.setActive(true);
        parent.setPosition({0, 0, 0});
        MeshRenderer& square = addSquare(red, {0, 0, 0});
        square.object().setParent(&parent);
        ASSERT_EQ(seenAt(0, 0), redSeen) << name;
        Renderer::drawFrame();
        EXPECT_FALSE(Renderer::drawFrame()) << "nothing changed";
        change(square);
        EXPECT_TRUE(Renderer::drawFrame()) << name;
        EXPECT_EQ(seenAt(0, 0), blackSeen) << name;
        square.object().destroy();
        Scene::removeDead();
    }
}

TEST_F(Drawing, AFrameThatEqualsTheLastIsNotDrawn) {
    Camera& camera = addCamera();
    MeshRenderer& square = addSquare(red, {0, 0, 0});
    MeshRenderer& model = addSquare(red, {0, 0, 0}, "Custom/Model---Unlit");
    const auto picture = Texture::fromImage("picture", {.width = 1, .height = 1, .pixels = {255, 255, 255, 255}});
    square.material->setTexture("_MainTex", picture);
    Light& sun = SceneObject::create("sun").add<Light>();
    const std::pair<std::string_view, std::function<void()>> changes[] = {
        {"the first", [] {}},
        {"a picture's pixels",
         [&] {
             picture->write({.width = 1, .height = 1, .pixels = {0, 0, 0, 255}});
         }},
        {"a model's colour", [&] { model.mesh->setColor(green); }},
        {"light", [&] { sun.intensity = 0.2f; }},
        {"the background", [&] { camera.background = blue; }},
        {"the camera's place",
         [&] {
             camera.object().setPosition({1, 0, -100});
         }},
        {"the screen's size", [] { Renderer::setScreenSize(width * 2, height * 2); }},
        {"what is drawn on demand, which may be shown somewhere", [&] { camera.render(); }},
    };
    for (const auto& [name, change] : changes) {
        change();
        EXPECT_TRUE(Renderer::drawFrame()) << name;
        EXPECT_FALSE(Renderer::drawFrame()) << name;
        EXPECT_EQ(Renderer::counts().drawCalls, 0) << name;
    }
    EXPECT_TRUE(Renderer::drawFrame(true)) << "when the system lost it";
    Renderer::setScreenSize(width, height);
}

TEST_F(Drawing, AGlobalValueReachesEveryMaterialWithoutOneOfItsOwn) {
    addCamera();
    MeshRenderer& square = addSquare(red, {0, 0, 0}, "Custom/Model---Unlit");
    square.mesh->setNormals(std::vector<Vec3>(4, glm::normalize(Vec3(-0.45f, 0.75f, -0.48f))));  // towards the light
    const int shiny = seenAt(0, 0)[1];
    Material::setGlobal("_HIGH_QUALITY_MODE", 0.0f);
    const int plain = seenAt(0, 0)[1];
    EXPECT_GT(shiny, plain + 5);
    square.material->setNumber("_HIGH_QUALITY_MODE", 1.0f);
    EXPECT_EQ(seenAt(0, 0)[1], shiny);
    Material::setGlobal("_HIGH_QUALITY_MODE", 1.0f);
}

TEST_F(Drawing, SpritesShowWhenTheLastModelHasGone) {
    addCamera();
    MeshRenderer& model = addSquare(red, {0, 0, 0}, "Custom/Model---Unlit");
    Renderer::capture();
    model.object().destroy();
    Scene::removeDead();
    addSquare(green, {0, 0, 0});
    EXPECT_EQ(seenAt(0, 0), greenSeen);
}

TEST_F(Drawing, AModelMayLoseCornersThatItsTrianglesStillName) {
    addCamera();
    MeshRenderer& model = addSquare(red, {0, 0, 0}, "Custom/Model---Unlit");
    model.mesh->setVertices(std::vector<Vec3>(1));
    EXPECT_EQ(seenAt(-4, 4), blackSeen);
}

TEST_F(Drawing, ACrowdComesAndGoesAroundWhatStays) {
    addCamera();
    SceneObject& crowd = SceneObject::create("crowd");
    MeshRenderer& old = addSquare(red, {-16, 0, 0});
    const auto mesh = square(2.0f);
    for (int index = 0; index < 6000; ++index) show(mesh, old.material, {16, 0, 5}).object().setParent(&crowd);
    MeshRenderer& young = addSquare(green, {0, 0, 0});
    for (const bool isThere : {true, false, true, false}) {
        crowd.setActive(isThere);
        const Image image = Renderer::capture();
        EXPECT_EQ(at(image, -16, 0), redSeen);
        EXPECT_EQ(at(image, 0, 0), greenSeen);
        EXPECT_EQ(at(image, 16, 0), isThere ? (Pixel{255, 255, 255, 255}) : blackSeen);
    }
    old.object().setPosition({0, 0, 0});
    EXPECT_EQ(seenAt(0, 0), greenSeen) << "the younger one still comes later";
    young.object().destroy();
    EXPECT_EQ(seenAt(0, 0), redSeen);
}

TEST_F(Drawing, RowsOfAListShareTheirDrawCallsUnlessTheyTouch) {
    addCamera();
    const auto frames = Material::create("frames", "spriteAtlasTransparent");
    const auto icons = frames->clone("icons");
    icons->setTexture("_MainTex",
                      Texture::fromImage("white", {.width = 1, .height = 1, .pixels = {255, 255, 255, 255}}));
    const auto add = [&](const std::shared_ptr<Material>& material, Color color, Vec3 place) {
        auto mesh = square(1.0f);
        mesh->setColor(color);
        return &show(std::move(mesh), material, place);
    };
    for (int row = -20; row < 20; ++row) {
        add(frames, red, {0.5f, row + 0.5f, 0});
        add(icons, green, {0.5f, row + 0.5f, 0});
    }
    Renderer::drawFrame();
    EXPECT_EQ(Renderer::counts().drawCalls, 2);
    EXPECT_EQ(Renderer::counts().quads, 80);
    EXPECT_EQ(seenAt(0, 5), greenSeen);

    add(frames, blue, {0, 5, 0})->object().setLocalScale(6.0f);
    EXPECT_EQ(seenAt(0, 5), blueSeen) << "it covers icons, so it has to come after them";
}

TEST_F(Drawing, TargetsCollectWhatCamerasDrawOnDemand) {
    Camera& camera = addCamera();
    camera.target = Texture::target("ground", 64, 48);
    camera.clear = CameraClear::Nothing;
    camera.object().setActive(false);
    EXPECT_EQ(at(camera.target->read(), 0, 0), (Pixel{0, 0, 0, 0}));

    MeshRenderer& decal = addSquare(red, {0, 16, 0});
    camera.render();
    decal.object().setPosition({0, -16, 20});
    decal.mesh->setColor(blue);
    camera.render();
    const Image collected = camera.target->read();
    EXPECT_EQ(at(collected, 0, 16), redSeen);
    EXPECT_EQ(at(collected, 0, -16), blueSeen) << "the depth of what was drawn before doesn't count";

    camera.target->write({.width = 64, .height = 48, .pixels = std::vector<uint8_t>(64 * 48 * 4, 255)});
    EXPECT_EQ(at(camera.target->read(), 0, 16), (Pixel{255, 255, 255, 255}));
    camera.target->write(collected);
    EXPECT_EQ(camera.target->read().pixels, collected.pixels);
}

TEST_F(Drawing, APictureThatWasLetGoIsReadAgain) {
    addCamera();
    const std::filesystem::path file = testing::TempDir() + "green.png";
    const Image green{.width = 1, .height = 1, .pixels = {0, 255, 0, 255}};
    ASSERT_TRUE(writePng(file, green));
    const auto picture = std::make_shared<DeviceTexture>("green", file, green);
    addSquare({1, 1, 1, 1}, {0, 0, 0}).material->setTexture("_MainTex", picture);
    EXPECT_EQ(seenAt(0, 0), greenSeen);
    Renderer::letGo(*picture);
    EXPECT_EQ(seenAt(0, 0), greenSeen);
    std::filesystem::remove(file);
}

TEST_F(Drawing, WhatIsMissingIsNamedAndLoud) {
    addCamera();
    expectedErrors = {"there is no material 'brazz'", "material 'brass' asks for the unknown shader 'Custom/shiney'"};
    for (const auto& material : {Material::named("brazz"), Material::create("brass", "Custom/shiney")}) {
        MeshRenderer& renderer = show(square(16.0f), material, {0, 0, 0});
        EXPECT_GT(seenAt(-6, 6)[0], 200);
        renderer.object().destroy();
        Scene::removeDead();
    }
    EXPECT_EQ(Texture::load("textures/none"), nullptr);
}

TEST_F(Drawing, AllShadersAreFineForTheDevice) {
    addCamera();
    int count = 0;
    for (const std::string& path : Resources::list("shaders")) {
        const std::optional<XmlElement> file = Resources::xml(path);
        for (const XmlElement* element : file->all("shader")) {
            show(square(16.0f), Material::create("look", element->attribute("name", "")), {0, 0, 0});
            ++count;
        }
    }
    Renderer::capture();
    EXPECT_GT(count, 15);  // and no error, see TearDown
}

}  // namespace
