// Somebody with one finger who reads what the game says and does it: a pupil of the first mission.
#pragma once

#include <gtest/gtest.h>
#include <string_view>

#include "battle/effects/MapMarkers.h"
#include "battle/map/GE_GameMap.h"
#include "engine/input/Input.h"
#include "framework/FingerTap.h"
#include "framework/screens/UI_MenuSystem.h"

template <class Game>  // a HudBattle or a PlayedGame
class Pupil {
public:
    explicit Pupil(Game& playedGame) : game(playedGame) {}

    // False if it doesn't come within a minute.
    bool waitToSee(std::string_view what) {
        for (int tenths = 0; tenths < 1800; ++tenths, game.run(6))
            if (game.find(what)) return true;
        return false;
    }
    bool tap(std::string_view what) { return waitToSee(what) && game.tap(what); }

    // The ground that a sign stands on, once it has come into view.
    bool follow(std::string_view sign) {
        if (!waitToSee(sign)) return false;
        game.run(90);
        const SceneObject* post = game.find(sign);
        while (post && !post->template get<UIO_HUDMapMarker>()) post = post->parent();
        if (!post) return false;
        const Vec2 foot = onScreen({post->position().x, 0.0f, post->position().z});
        if (const SceneObject* message = game.find("gameSprite_gHudMsgPanel")) {
            const Vec3 upperEdge = message->position() + Vec3(0, message->get<RVBaseObject>()->h2(), 0);
            EXPECT_GT(foot.y, UI_MenuSystem::instance()->uiCam->toScreen(upperEdge).y)
                << sign << " points at a message";
        }
        tapLikeAFinger(game, foot);
        return true;
    }

    void learn() {
        ASSERT_NO_FATAL_FAILURE(learnToLead());
        ASSERT_TRUE(follow("BUILD A GATLING TOWER HERE"));
        ASSERT_TRUE(tap("gameSprite_gTowerBtnGatlingLVL1"));
        ASSERT_TRUE(waitToSee("TAP ABILITY TO READY IT"));
        ASSERT_TRUE(tap("customObj_ability"));
        ASSERT_TRUE(follow("TARGET THE ABILITY ON THIS TOWER"));
    }

    void learnToLead() {
        ASSERT_TRUE(follow("TAP UNIT TO SELECT"));
        ASSERT_TRUE(follow("MOVE UNIT TO THIS LOCATION"));
        ASSERT_TRUE(waitToSee("gameSprite_gPanDragHint"));
        for (const float side : {1.0f, -1.0f, 1.0f, -1.0f}) drag({680, 380}, {680 + side * 400, 380});
        ASSERT_TRUE(follow("STAND NEAR TOWER TO REPAIR IT"));
        ASSERT_TRUE(tap("CLOSE")) << "no new tower";
    }

private:
    static Vec2 onScreen(Vec3 place) { return Vec2(GE_GameMap::instance()->mapCamera().toScreen(place)); }

    void drag(Vec2 from, Vec2 to) {
        Input::reportTouch(0, from, TouchPhase::Began);
        game.run(2);
        Input::reportTouch(0, to, TouchPhase::Moved);
        game.run(2);
        Input::reportTouch(0, to, TouchPhase::Ended);
        game.run(2);
    }

    Game& game;
};
