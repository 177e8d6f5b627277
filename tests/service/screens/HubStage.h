// The service's screens without a game below them, and a back end made of fakes (ServiceStage.h).
//
//     HubStage stage({.display = Display::Offscreen, .width = 1080, .height = 2400});
//     stage.hub->open<landingScreen>();
//     stage.draw("landing");  // look at pictures/landing.png in the build folder
#pragma once

#include <fmt/format.h>
#include <string_view>

#include "engine/input/Input.h"
#include "engine/platform/TouchList.h"
#include "framework/FinishDrawing.h"
#include "framework/ResetFramework.h"
#include "framework/SavedPicture.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVDeviceData.h"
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
        run(40);  // everything has moved in
        finishDrawing(engine, ServiceOverlay::instance()->object());
        return savePicture(name);
    }

    Ref<mainMenu> hub;
};
