// A battle with the screen over it, played by finger.
#pragma once

#include <string_view>

#include "battle/Battle.h"
#include "framework/screens/UI_MenuSystem.h"
#include "hud/screen/UI_Screen_Gameplay.h"

class HudBattle : public Battle {
public:
    explicit HudBattle(Display display = Display::Headless, int width = 1365, int height = 768)
        : Battle(display, width, height) {
        BruntkeepAssets::UnloadMissionTextures();  // the title needs the menus'
        UI_MenuSystem::instance()->object().setActive(true);
        run(5);
    }

    void begin(std::string_view map, int levelNumber = 0, std::string_view type = "normal") {
        BruntkeepAssets::LoadMissionTextures();
        Battle::begin(map, levelNumber, type);
        run(5);
    }
    UI_Screen_Gameplay& screen() { return *UI_Screen_Gameplay::instance(); }
};
