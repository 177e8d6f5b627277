#include <gmock/gmock.h>

#include "engine/platform/Device.h"
#include "engine/render/Renderer.h"
#include "frontend/PlayedGame.h"
#include "frontend/start/UIO_ResolutionList.h"
#include "frontend/start/UI_Screen_MainMenu.h"

namespace {

struct DisplaySettingsTest : testing::Test {
    DisplaySettingsTest() {
        game.waitFor("mainMenu");
        open();
    }
    void open() {
        dynamic_cast<UI_Screen_MainMenu*>(UI_MenuSystem::instance()->getCurrentScreen())->openDisplaySettings();
        game.run(90);
    }
    PlayedGame game;
};

TEST_F(DisplaySettingsTest, ConfirmAppliesWhatIsChosen) {
    game.tap("LOW");
    game.tap("1920x1080");
    EXPECT_EQ(Device::height(), 768);
    game.tap("CONFIRM");
    ASSERT_TRUE(game.waitFor("mainMenu"));
    EXPECT_EQ(Renderer::quality(), 1);
    EXPECT_EQ(GE_Settings::LightingQuality, 1);
    EXPECT_EQ(Device::height(), 1080);
    EXPECT_FLOAT_EQ(UI_MenuSystem::UIScale(), 1080 / 768.0f);
    EXPECT_FALSE(game.sees("DISPLAY SETTINGS"));
    game.tap("START GAME");  // lies where it is seen
    EXPECT_TRUE(game.waitFor("saveSlot"));
}

TEST_F(DisplaySettingsTest, CancelAndBackKeepEverything) {
    for (const bool usesBackKey : {false, true}) {
        game.tap("BASIC");
        game.tap("1024x768");
        usesBackKey ? game.pressBack() : void(game.tap("CANCEL"));
        game.run(30);
        EXPECT_FALSE(game.sees("DISPLAY SETTINGS"));
        EXPECT_EQ(Renderer::quality(), 3);
        EXPECT_EQ(Device::width(), 1365);
        EXPECT_FALSE(UI_MenuSystem::instance()->uiCam_maskLayers->isAwake());
        open();
    }
    open();  // the same button closes them
    EXPECT_FALSE(game.sees("DISPLAY SETTINGS"));
}

TEST_F(DisplaySettingsTest, ALongListOfResolutionsScrolls) {
    const struct {
        int count;
        float length;  // to scroll
    } cases[] = {{0, 0.0f}, {12, 0.0f}, {13, 60.0f}, {16, 127.0f}};
    for (const auto& [count, length] : cases) {
        std::vector<Resolution> offered = {{800, 600}};  // too small
        for (int index = 0; index < count; ++index) offered.push_back({2000 + index, 1000});
        auto* screen = UI_MenuSystem::instance()->getCurrentScreen();
        auto* list = screen->createCustomObject<UIO_ResolutionList>("list");
        list->object().setPosition({0.0f, 0.0f, -900.0f});  // before the open settings
        list->build(650.0f, 290.0f, offered, {1365, 768});
        const SceneObject& buttons = *list->object().find("customObj_resolutions");
        EXPECT_EQ(std::ssize(buttons.children()), count);

        const auto turnWheel = [&](float steps) {
            Input::reportPointer({683, 384});
            Input::reportWheel(steps);
            game.run(120);
        };
        turnWheel(-4.0f);
        EXPECT_FLOAT_EQ(buttons.localPosition().y, length) << count;
        turnWheel(4.0f);
        EXPECT_FLOAT_EQ(buttons.localPosition().y, 0.0f);
        list->destruct();
    }
}

}  // namespace
