/*
 * Plays touches and wheel turns on a scrolling list, frame by frame, and watches two things: the
 * offset of the list and how many rows were clicked. The fixture builds the list on a MenuStage,
 * and slide() brings a finger down, moves it and lifts it again. Tests with several gestures carry
 * on with the offset and the clicks of the earlier ones.
 */
#include <gmock/gmock.h>

#include "framework/MenuStage.h"
#include "framework/widgets/Questions.h"
#include "framework/widgets/UIO_VerticalItemList.h"

namespace {

// Twenty rows of 100 in a window of 400.
struct ListTest : testing::Test {
    ListTest() {
        RVUIScreenBase& screen = stage.open("screen");
        list = screen.createCustomObject<UIO_VerticalItemList>("list");
        list->object().setPosition({0.0f, 0.0f, -300.0f});
        list->build(400.0f, 400.0f);
        for (int index = 0; index < 20; ++index) {
            auto* row = screen.createCustomObject<UIO_ListItem>("row");
            row->buildPanel(fmt::format("row {}", index), 400.0f, 100.0f, Palette::gcol_btnBlue);
            list->addItem(*row);
            // All rows add to the same counter, so it tells that a row was tapped but not which.
            list->scroll.addButton(*row, [this] { ++clicks; });
        }
        stage.run(2);
    }
    // A finger that moves so many units in each frame, from the second row on.
    void slide(const std::vector<float>& steps) {
        // Steps are in layout units and touches in pixels, so the scale makes a step equally long
        // on a screen of any size.
        const float scale = UI_MenuSystem::UIScale();
        Vec2 place = Vec2(stage.menus.uiCam->toScreen({0.0f, 50.0f, 0.0f}));
        Input::reportTouch(0, place, TouchPhase::Began);
        stage.run(1);
        for (const float step : steps) {
            place.y += step * scale;
            Input::reportTouch(0, place, TouchPhase::Moved);
            stage.run(1);
        }
        Input::reportTouch(0, place, TouchPhase::Ended);
        stage.run(1);
    }
    MenuStage stage{{}, {MenuStage::entry<RVUIScreenBase>("screen")}};
    UIO_VerticalItemList* list = nullptr;
    int clicks = 0;
};

TEST_F(ListTest, ATremblingFingerTaps) {
    // The steps add up to 0, and on the way the finger is at most 21 units from where it came
    // down.
    slide({8, -9, 12, 6, -15, 9, 10, -12, -8, 14, 5, -20});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(list->scroll.offset(), 0.0f);
}

TEST_F(ListTest, ASlidingFingerScrollsAndTapsNothing) {
    // The finger goes 90 units, and the first 30 are spent on getting the list loose, which leaves
    // 60. The frames without movement let its speed die down, so the list doesn't glide on after
    // the finger has left.
    slide({30, 20, 20, 20, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    stage.run(30);
    EXPECT_NEAR(list->scroll.offset(), 60.0f, 2.0f) << "it sticks to the finger once it moves";
    // The finger ends where it began, but having slid once it can't click any more.
    slide({-30, 30, 0, 0, 0, 0, 0, 0});
    EXPECT_EQ(clicks, 0) << "also when it comes back";
}

TEST_F(ListTest, AFlungListGlidesAndNeverRestsBeyondItsEnds) {
    slide({30, 30, 30, 30});
    const float released = list->scroll.offset();
    stage.run(120);
    EXPECT_GT(list->scroll.offset(), released + 200.0f);
    EXPECT_EQ(clicks, 0);
    for (int push = 0; push < 8; ++push) slide({60, 60, 60, 60}), stage.run(20);
    stage.run(120);
    EXPECT_FLOAT_EQ(list->scroll.offset(), list->scroll.length());
    // Twenty rows of 100 with gaps of 8, without a gap after the last, less the window of 400:
    // 1752.
    EXPECT_NEAR(list->scroll.length(), 20 * 108 - 8 - 400, 0.1f);
    for (int push = 0; push < 8; ++push) slide({-60, -60, -60, -60}), stage.run(20);
    stage.run(120);
    EXPECT_FLOAT_EQ(list->scroll.offset(), 0.0f);
}

TEST_F(ListTest, OnlyAListFlungByAFingerStopsAtATouch) {
    constexpr int doubleTap = 24;  // frames
    slide({30, 30, 30, 30});
    // A touch without movement. It catches the gliding list and is used up by that, so no row is
    // clicked.
    slide({});
    EXPECT_EQ(clicks, 0);
    EXPECT_NEAR(list->scroll.offset(), 100.0f, 40.0f) << "and rests there";

    // Waits so that the next touch isn't taken for the second half of a double tap.
    stage.run(doubleTap);
    list->scroll.glideTo(900.0f);
    stage.run(5);
    slide({});
    EXPECT_EQ(clicks, 1);

    stage.run(doubleTap);
    Input::reportPointer(Vec2(stage.menus.uiCam->toScreen({0.0f, 0.0f, 0.0f})));
    Input::reportWheel(-1.0f);
    stage.run(5);
    slide({});
    EXPECT_EQ(clicks, 2);
}

TEST_F(ListTest, TheWheelTurnsNothingBehindAPanel) {
    // The pointer is put over the middle of the list before the wheel turns, and 200 frames let
    // the movement come to rest before the offset is read.
    const auto turnWheel = [&] {
        Input::reportPointer(Vec2(stage.menus.uiCam->toScreen({0.0f, 0.0f, 0.0f})));
        Input::reportWheel(-1.0f);
        stage.run(200);
        return list->scroll.offset();
    };
    const float turned = turnWheel();
    EXPECT_GT(turned, 100.0f);
    Questions questions(*stage.menus.getCurrentScreen());
    questions.ask({.header = "NOTICE", .message = "Read this first."});
    stage.run(30);
    EXPECT_NEAR(turnWheel(), turned, 1.0f);
    questions.cancel();
    EXPECT_GT(turnWheel(), turned + 100.0f);
}

TEST_F(ListTest, RowsOutsideTheWindowAreOutOfReach) {
    const float scale = UI_MenuSystem::UIScale();
    const Vec2 below = Vec2(stage.menus.uiCam->toScreen({0.0f, -230.0f, 0.0f}));
    Input::reportTouch(0, below, TouchPhase::Began);
    stage.run(2);
    // Lifted one unit further on, which is far too little for a slide, so the touch remains a tap.
    Input::reportTouch(0, below + Vec2(scale), TouchPhase::Ended);
    stage.run(2);
    EXPECT_EQ(clicks, 0);
}

}  // namespace
