// The menus without the game around them: its sheets and fonts, the menu system with its cameras, and the screens that
// a test brings. To be played headless, and to be looked at:
//
//     struct Widgets : RVUIScreenBase {
//         void createScreenArrangement() override { createSpriteNamed("gHealthIcon"); }
//     };
//
//     MenuStage stage({.display = Display::Offscreen, .width = 1920, .height = 1080},
//                     {MenuStage::entry<Widgets>("widgets")});
//     stage.open("widgets");
//     stage.draw("widgets");  // look at pictures/widgets.png in the build folder
#pragma once

#include <gmock/gmock.h>
#include <string>
#include <string_view>
#include <vector>

#include "engine/frame/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "framework/FingerTap.h"
#include "framework/FinishDrawing.h"
#include "framework/ResetFramework.h"
#include "framework/SavedPicture.h"
#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/RVTime.h"

// Members are made in the order of their declaration: first the engine, then the menus and the
// driver as objects in its scene, and only then does the constructor fill in sheets, fonts,
// screens and cameras. The references own nothing.
class MenuStage {
public:
    // Ties a key to a function that adds a screen of this type to the root. Nothing is built here;
    // the menu system gets the function along with the key.
    template <class Screen>
    static ScreenEntry entry(std::string key) {
        return {std::move(key), [](RVCoreSystem& root, std::string_view name) -> RVUIScreenBase* {
                    return root.addUIScreen<Screen>(name);
                }};
    }

    MenuStage(EngineOptions options, std::vector<ScreenEntry> screens) : engine(withContent(options)) {
        // The loaders and the framework keep their state outside this class, so what an earlier
        // stage left there is cleared before anything is loaded.
        resetFramework();
        RVDeviceData::init();
        RVAtlasLoader::reset();
        RVBitmapFontLoader::reset();
        for (const std::string_view sheet : {"ui_01", "ui_shared"})
            RVAtlasLoader::loadSheet("spritesheets/", sheet, true, "Custom/RVBasic_VColor_TexAlphaMask");
        RVAtlasLoader::loadSheet("spritesheets/", "ui_depth", true, "Unlit/TransparentWithDepthBuffer");
        for (const std::string_view font : {Palette::font_heading, Palette::font_subHeading, Palette::font_body})
            RVBitmapFontLoader::loadSheet("bitmapFonts/", font);

        gameHooks().screens = std::move(screens);
        menus.object().setLayer(Layer("RVUI"));
        menus.uiCam = addCamera("RVUI", 10);
        menus.uiCam_maskLayers = addCamera("RVUIMask", 11);
        // Comes last, when the screens, the layer and both cameras are in place.
        menus.init();
    }

    // Fails a test that asked for a sprite which no loaded sheet has, even if all its other checks
    // went well.
    ~MenuStage() { EXPECT_THAT(RVAtlasLoader::missingSprites(), testing::IsEmpty()); }

    void run(int frames) {
        while (frames-- > 0) engine.runFrame();
    }
    // The key has to be one of the screens given to the stage: after an unknown one there is no
    // current screen to return.
    RVUIScreenBase& open(std::string_view key) {  // and waits until everything has moved in
        menus.openUIScreen(key);
        run(120);
        return *menus.getCurrentScreen();
    }

    Image draw(std::string_view name) {
        finishDrawing();
        return savePicture(name);
    }
    // Layouts count from the middle of the picture, upwards, with 768 units to its height, while
    // pixels count from the top left. In a picture of 1920 x 1080 the place {100, 64} is pixel
    // 1100, 450. Nothing checks the range, so the place must lie inside the picture.
    static Color colorAt(const Image& picture, Vec2 place) {  // in the units of the layouts
        const Vec2 pixel = Vec2(picture.width, picture.height) * 0.5f +
                           Vec2(place.x, -place.y) * static_cast<float>(picture.height) / 768.0f;
        const size_t first =
            (static_cast<size_t>(pixel.y) * static_cast<size_t>(picture.width) + static_cast<size_t>(pixel.x)) * 4;
        return Color::fromBytes(picture.pixels[first], picture.pixels[first + 1], picture.pixels[first + 2]);
    }

    void finishDrawing() { ::finishDrawing(engine, menus.object()); }

    Engine engine;
    UI_MenuSystem& menus = SceneObject::create("menus").add<UI_MenuSystem>();

private:
    // What the game's driver does each frame.
    struct Driver : Component {
        static constexpr int stepOrder = -1;
        // Passes on the time of the frame in seconds and in sixtieths of a second, so a step of
        // 1/60 s makes deltaP 1. Then it lets the menus handle the input.
        void onStep() override {
            RVTime::deltaTime = RVTime::deltaTimeUI = Time::delta();
            RVTime::deltaP = RVTime::deltaPUI = Time::delta() * 60.0f;
            UI_MenuSystem::instance()->handleUserInput();
        }
    };

    static EngineOptions withContent(EngineOptions options) {
        // A density of 0 stands for one that the test didn't choose. The content folder and the
        // fixed step are set whatever the caller gave.
        if (options.density == 0.0f) options.density = phoneDensity;
        options.contentFolder = CONTENT_DIR;
        options.fixedStep = true;
        return options;
    }

    Camera& addCamera(std::string_view layer, int order) {
        Camera& camera = SceneObject::create("camera", &menus.object()).add<Camera>();
        camera.orthographic = true;
        // The camera of order 10 wipes the colours. The mask camera clears only the depth, or it
        // would wipe the picture beneath it too.
        camera.clear = order == 10 ? CameraClear::Color : CameraClear::DepthOnly;
        camera.layers = Layer(layer);
        camera.order = order;
        return camera;
    }

    Driver& driver = SceneObject::create("driver").add<Driver>();
};
