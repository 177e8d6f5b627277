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

    // Until everybody has landed and nobody speaks.
    void beginCalmly(std::string_view map, int levelNumber = 0) {
        GE_GameData::setTechLevel(20, true);  // no tip about a new tower
        begin(map, levelNumber);
        runSeconds(20.0f);
        screen().clearMSGTimers();
        runSeconds(0.5f);
    }

    // A finger on a drawn thing; tap() is false if there is no such text, and no object of that name.
    void press(const SceneObject& target) { touch(placeOf(target), TouchPhase::Began); }
    void release(const SceneObject& target) { touch(placeOf(target), TouchPhase::Ended); }
    void tap(const SceneObject& target) { tapLikeAFinger(*this, placeOf(target)); }
    bool tap(std::string_view what) {
        run(24);  // the player looks first: a new panel can't be touched yet
        const SceneObject* target = find(what);
        if (target) tap(*target);
        return target;
    }
    void tapMap(Vec3 place) { tapLikeAFinger(*this, Vec2(map().mapCamera().toScreen(place))); }
    void tapOnMap(const GE_BaseUnit& unit) { tapMap(unit.hitPosition()); }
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
    void choose(GE_BaseUnit& unit) {
        units().deselectUnits();
        units().selectUnit(unit, true);
        run(2);
    }

    UI_Screen_Gameplay& screen() { return *UI_Screen_Gameplay::instance(); }

private:
    static Vec2 placeOf(const SceneObject& target) {
        const RVSpriteString* text = target.get<RVSpriteString>();
        const Vec3 middle =
            text ? Vec3((text->borderLeft() + text->borderRight()) * 0.5f, text->y(), 0.0f) : target.position();
        return Vec2(UI_MenuSystem::instance()->uiCam->toScreen(middle));
    }
    void touch(Vec2 pixel, TouchPhase phase) {
        Input::reportTouch(0, pixel, phase);
        run(2);
    }
};
