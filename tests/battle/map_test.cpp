#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "hud/HudBattle.h"

namespace {

struct BattleMapInPlay : testing::Test {
    BattleMapInPlay() {
        GE_GameData::setTechLevel(5, true);  // no tower is news
        battle.begin("secondContact", 1);
        battle.runSeconds(1.0f);
    }
    Vec3 seenAt(Vec2 pixel) {
        Vec3 ground;
        battle.map().getGroundCoordinateFromScreenInput(Vec3(pixel, 0.0f), ground);
        return ground;
    }
    void touch(int finger, Vec2 pixel, TouchPhase phase) {
        Input::reportTouch(finger, pixel, phase);
        battle.run(1);
    }

    HudBattle battle;
};

TEST_F(BattleMapInPlay, ZoomsAroundTheFingersAndStaysWhereTheyLeaveIt) {
    const Vec2 left(500.0f, 300.0f), right(900.0f, 500.0f), middle = (left + right) * 0.5f;
    const Vec3 before = seenAt(middle);
    touch(0, left, TouchPhase::Began);
    touch(1, right, TouchPhase::Began);
    for (int step = 1; step <= 20; ++step) {
        const Vec2 way = Vec2(5.0f, 3.0f) * static_cast<float>(step);
        Input::reportTouch(0, left - way, TouchPhase::Moved);
        touch(1, right + way, TouchPhase::Moved);
    }
    battle.runSeconds(1.0f);
    EXPECT_GT(battle.map().zoom(), 0.7f);
    EXPECT_LT(glm::distance(seenAt(middle), before), 120.0f);

    const Vec3 zoomed = seenAt(middle);
    touch(0, left, TouchPhase::Ended);
    touch(1, right + Vec2(101.0f, 60.0f), TouchPhase::Moved);
    battle.runSeconds(1.0f);
    EXPECT_LT(glm::distance(seenAt(middle), zoomed), 5.0f);
}

}  // namespace

TEST(Ground, ComesBackWhenTheDeviceHasLostIt) {
    Battle battle(Display::Offscreen, 640, 360);
    battle.begin("secondContact", 1);
    battle.runSeconds(1.0f);
    Texture& tile = *Scene::findAll<GE_LevelArrangement>().front()->groundList.front()->material->texture();
    const Image before = tile.read();
    Image lost = before;
    std::ranges::fill(lost.pixels, uint8_t{0});

    for (int absences = 0; absences < 2; ++absences) {  // the second begins before the ground is back
        Window::changeFocus(false);
        battle.run(3);
        tile.write(lost);
        Window::changeFocus(true);
        battle.run(3);
    }
    battle.run(20);
    EXPECT_EQ(tile.read().pixels, before.pixels);
}
