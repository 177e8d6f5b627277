#include <gtest/gtest.h>

#include "battle/effects/MapMarkers.h"
#include "battle/map/GE_GameMap.h"
#include "frontend/PlayedGame.h"
#include "gamedata/GE_GameData.h"

namespace {

// A new player who does what the signs on the map say.
struct FirstDay : PlayedGame {
    using PlayedGame::PlayedGame;

    bool waitToSee(std::string_view text) {
        for (int second = 0; second < 180; ++second, run(60))
            if (sees(text)) return run(60);
        return false;
    }
    void touch(Vec2 from, Vec2 to) {
        Input::reportTouch(0, from, TouchPhase::Began);
        run(2);
        if (from != to) Input::reportTouch(0, to, TouchPhase::Moved);
        run(2);
        Input::reportTouch(0, to, TouchPhase::Ended);
        run(2);
    }
    // He touches the ground that a sign stands on.
    bool follow(std::string_view sign) {
        if (!waitToSee(sign)) return false;
        const SceneObject* post = find(sign);
        while (post && !post->get<UIO_HUDMapMarker>()) post = post->parent();
        if (!post) return false;
        const Vec3 place = post->position();
        const Vec2 seen(GE_GameMap::instance()->mapCamera().toScreen({place.x, 0.0f, place.z}));
        touch(seen, seen);
        return true;
    }
};

TEST(FirstMission, IsPlayedByTouchesFromTheTitleToTheChoiceOfTheNext) {
    FirstDay game;
    game.waitFor("mainMenu");
    game.tap("START GAME");
    game.waitFor("saveSlot");
    game.tap("customObj_frameA");
    ASSERT_TRUE(game.waitToSee("SHUFFLE NAME")) << "nobody is hired";
    game.run(60);
    game.tap("CONTINUE");

    ASSERT_TRUE(game.follow("TAP UNIT TO SELECT"));
    ASSERT_TRUE(game.follow("MOVE UNIT TO THIS LOCATION"));
    ASSERT_TRUE(game.waitToSee("gameSprite_gPanDragHint"));
    for (const float side : {1.0f, -1.0f, 1.0f, -1.0f}) game.touch({680, 380}, {680 + side * 400, 380});
    ASSERT_TRUE(game.follow("STAND NEAR TOWER TO REPAIR IT"));
    ASSERT_TRUE(game.waitToSee("CLOSE")) << "no new tower";
    game.tap("CLOSE");
    ASSERT_TRUE(game.follow("BUILD A GATLING TOWER HERE"));
    game.run(60);
    EXPECT_TRUE(game.tap("gameSprite_gTowerBtnGatlingLVL1"));
    ASSERT_TRUE(game.waitToSee("TAP ABILITY TO READY IT"));
    game.tap("customObj_ability");
    ASSERT_TRUE(game.follow("TARGET THE ABILITY ON THIS TOWER"));

    ASSERT_TRUE(game.waitToSee("gameSprite_gBringIt"));
    game.tap("gameSprite_gBringIt");
    ASSERT_TRUE(game.waitToSee("MISSION COMPLETE"));
    game.tap("CONTINUE");
    ASSERT_TRUE(game.waitToSee("LEVEL UP"));
    game.tap("CONTINUE");
    EXPECT_TRUE(game.waitFor("levelSelect"));
    EXPECT_GT(GE_GameData::getNumHeroCoins(), 0);
}

}  // namespace
