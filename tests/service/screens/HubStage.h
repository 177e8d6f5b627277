// The service's screens without a game below them, and a back end made of fakes (ServiceStage.h).
//
//     HubStage stage({.display = Display::Offscreen, .width = 1080, .height = 2400});
//     stage.hub->open<landingScreen>();
//     stage.draw("landing");  // look at pictures/landing.png in the build folder
#pragma once

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fmt/format.h>
#include <string_view>
#include <thread>

#include "engine/input/Input.h"
#include "engine/platform/TouchList.h"
#include "engine/render/Renderer.h"
#include "framework/ResetFramework.h"
#include "framework/SavedPicture.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_WebPicture.h"
#include "service/ServiceStage.h"
#include "service/screens/loadingScreen.h"
#include "service/screens/mainMenu.h"

class HubStage : public ServiceStage {
public:
    explicit HubStage(const EngineOptions& options = {.width = 1024, .height = 768}) : ServiceStage(options) {
        resetFramework();
        RVBitmapFontLoader::reset();
        for (const std::string_view font : {Palette::font_heading, Palette::font_subHeading, Palette::font_body})
            RVBitmapFontLoader::loadSheet("bitmapFonts/", font);
        Camera& ground = SceneObject::create("ground").add<Camera>();
        ground.background = mix(Palette::gcol_btnTextLabelDarkBlue, Palette::gcol_deepBlue, 0.5f);
        ground.layers = {};
        SceneObject& screens = SceneObject::create("screens");
        screens.add<ServiceOverlay>();
        hub = screens.add<mainMenu>();
        hub->screen<loadingScreen>().object().destroy();  // or it would start the game
        start();
    }

    void play(std::string_view touches) {  // their frames count from when what is new can be touched
        run(25);
        TouchList list(touches, "touches");
        for (int frame = 0; frame < 60; ++frame) {
            list.play(frame);
            run(1);
        }
    }
    void tap(const RVBaseObject& widget) {
        const Vec2 place(widget.uiScreen()->screenCamera()->toScreen(widget.object().position()));
        play(fmt::format("0 tap {}px {}px", place.x, place.y));
    }

    Image draw(std::string_view name) {
        finishDrawing();
        return savePicture(name);
    }
    // Texts and pictures from the net are made in the background, and frames don't wait for them.
    void finishDrawing() {
        const auto isWaiting = [](const auto& widgets) {
            return std::ranges::any_of(widgets, [](const auto* widget) { return widget->isBeingDrawn(); });
        };
        const SceneObject& all = ServiceOverlay::instance()->object();
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        run(40);  // everything has moved in
        while (isWaiting(all.getAllBelow<UIO_RichText>()) || isWaiting(all.getAllBelow<UIO_WebPicture>())) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            run(1);
            ASSERT_LT(std::chrono::steady_clock::now(), end) << "something is never drawn";
        }
    }

    Ref<mainMenu> hub;
};
