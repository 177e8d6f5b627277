// A battle with the screen over it, played by finger.
#pragma once

#include <string_view>

#include "battle/Battle.h"
#include "engine/input/Input.h"
#include "framework/screens/RVSpriteString.h"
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
        if (!GE_Main::instance()->missionInProgress()) BruntkeepAssets::LoadMissionTextures();
        Battle::begin(map, levelNumber, type);
        run(5);
    }

    // A finger on a drawn thing; tap() is false if there is no such text, and no object of that name.
    void press(const SceneObject& target) { touch(target, TouchPhase::Began); }
    void release(const SceneObject& target) { touch(target, TouchPhase::Ended); }
    bool tap(std::string_view what) {
        run(24);  // the player looks first: a new panel can't be touched yet
        const Ref<SceneObject> target = find(what);
        if (!target) return false;
        press(*target);
        if (target) release(*target);
        return true;
    }
    void tapMap(Vec3 place) {
        touch(Vec2(map().mapCamera().toScreen(place)), TouchPhase::Began);
        touch(Vec2(map().mapCamera().toScreen(place)), TouchPhase::Ended);
    }
    void drag(Vec2 from, Vec2 to) {
        touch(from, TouchPhase::Began);
        for (int step = 1; step <= 10; ++step)
            touch(from + (to - from) * (static_cast<float>(step) / 10.0f), TouchPhase::Moved);
        touch(to, TouchPhase::Ended);
    }
    static SceneObject* find(std::string_view what) {
        for (const RVSpriteString* text : Scene::findAll<RVSpriteString>())
            if (text->currentString() == what && text->visible()) return &text->object();
        return Scene::root().find(what);
    }
    void tapOnMap(const GE_BaseUnit& unit) {
        const Vec2 place(map().mapCamera().toScreen(unit.hitPosition()));
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            Input::reportTouch(0, place, phase);
            run(2);
        }
    }
    void choose(GE_BaseUnit& unit) {
        units().deselectUnits();
        units().selectUnit(unit, true);
        run(2);
    }

    UI_Screen_Gameplay& screen() { return *UI_Screen_Gameplay::instance(); }

private:
    void touch(const SceneObject& target, TouchPhase phase) {
        const RVSpriteString* text = target.get<RVSpriteString>();
        const Vec3 middle =
            text ? Vec3((text->borderLeft() + text->borderRight()) * 0.5f, text->y(), 0.0f) : target.position();
        touch(Vec2(UI_MenuSystem::instance()->uiCam->toScreen(middle)), phase);
    }
    void touch(Vec2 pixel, TouchPhase phase) {
        Input::reportTouch(0, pixel, phase);
        run(2);
    }
};
