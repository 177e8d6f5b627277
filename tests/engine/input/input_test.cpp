/*
 * Reports events to Input as a device would and checks what a frame then sees. Reports wait until
 * beginFrame(), which hands out at most one phase for each finger, so quick events spread over
 * several frames instead of vanishing. The state is static and shared by the tests, so the fixture
 * resets it after each one.
 */
#include "engine/input/Input.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

class InputTest : public testing::Test {
protected:
    ~InputTest() override { Input::reset(); }

    // The phases come in the order of Input::touches(), which the tests rely on to tell fingers
    // apart.
    static std::vector<TouchPhase> phases() {
        std::vector<TouchPhase> all;
        for (const Touch& touch : Input::touches()) all.push_back(touch.phase);
        return all;
    }
};

TEST_F(InputTest, NothingThatHappensBetweenTwoFramesIsLost) {
    Input::reportTouch(0, {10, 10}, TouchPhase::Began);
    Input::reportTouch(0, {14, 10}, TouchPhase::Moved);
    Input::reportTouch(0, {20, 13}, TouchPhase::Moved);
    Input::reportTouch(0, {20, 13}, TouchPhase::Ended);
    Input::reportTouch(0, {90, 90}, TouchPhase::Began);  // a second tap, just as quick

    Input::beginFrame();
    EXPECT_THAT(phases(), ElementsAre(TouchPhase::Began));
    EXPECT_EQ(Input::touches()[0].position, Vec2(10, 10));
    Input::beginFrame();
    EXPECT_THAT(phases(), ElementsAre(TouchPhase::Moved));
    // Both moves are joined into one: from 10,10 by way of 14,10 to 20,13 makes 10,3.
    EXPECT_EQ(Input::touches()[0].movement, Vec2(10, 3));
    // The end waited a frame behind the move, and the second tap waits one more behind the end,
    // though all five reports came before the first frame.
    Input::beginFrame();
    EXPECT_THAT(phases(), ElementsAre(TouchPhase::Ended));
    Input::beginFrame();
    EXPECT_THAT(phases(), ElementsAre(TouchPhase::Began));
    EXPECT_EQ(Input::touches()[0].position, Vec2(90, 90));
    Input::beginFrame();
    EXPECT_THAT(phases(), ElementsAre(TouchPhase::Stationary));
}

TEST_F(InputTest, FingersKeepTheOrderInWhichTheyCameDown) {
    // The higher number comes down first, so an order by number would fail here.
    Input::reportTouch(4, {1, 1}, TouchPhase::Began);
    Input::reportTouch(2, {2, 2}, TouchPhase::Began);
    Input::beginFrame();
    Input::reportTouch(4, {1, 1}, TouchPhase::Ended);
    Input::reportTouch(2, {2, 5}, TouchPhase::Moved);
    Input::beginFrame();
    EXPECT_THAT(phases(), ElementsAre(TouchPhase::Ended, TouchPhase::Moved));
    // The ended touch was listed for one frame and is gone in this one.
    Input::beginFrame();
    ASSERT_EQ(Input::touches().size(), 1u);
    EXPECT_EQ(Input::touches()[0].finger, 2);
}

TEST_F(InputTest, AKeyTappedBetweenTwoFramesIsSeen) {
    Input::reportKey(Key::Back, true);
    Input::reportKey(Key::Back, false);
    Input::beginFrame();
    // The release was reported before the frame began, yet the press must still count for this one
    // frame.
    EXPECT_TRUE(Input::wasPressed(Key::Back));
    Input::beginFrame();
    EXPECT_FALSE(Input::isHeld(Key::Back));
    EXPECT_FALSE(Input::wasPressed(Key::Back));
}

TEST_F(InputTest, WhatIsTypedReachesNothingElse) {
    Input::reportKey(Key::A, true);  // has only just gone down
    // Typing starts before a frame has seen the A, so the game must not get it.
    Input::setTyping(true);
    Input::reportKey(Key::Control, true);
    Input::reportKey(Key::V, true);
    Input::reportKeyAgain(Key::Left);
    Input::reportText("é");
    Input::beginFrame();
    // Keys reported while typing go to typed() and are never held for the game.
    for (const Key key : {Key::A, Key::Control, Key::V, Key::Left}) EXPECT_FALSE(Input::isHeld(key));
    ASSERT_EQ(Input::typed().size(), 4u);
    // V went down while Control was held, and the entry remembers that.
    EXPECT_TRUE(Input::typed()[1].withControl);
    EXPECT_EQ(Input::typed()[2].key, Key::Left);
    EXPECT_EQ(Input::typed()[3].text, "é");

    // The key that ends it goes up afterwards, and says nothing to the game either.
    Input::reportKey(Key::Back, true);
    Input::beginFrame();
    Input::setTyping(false);
    Input::reportKey(Key::Back, false);
    // Typing is over, so this text is thrown away.
    Input::reportText("x");
    Input::beginFrame();
    EXPECT_FALSE(Input::wasPressed(Key::Back));
    EXPECT_TRUE(Input::typed().empty());
    // A fresh press reaches the game again, so the key swallowed above has not stayed blocked.
    Input::reportKey(Key::Back, true);
    Input::beginFrame();
    EXPECT_TRUE(Input::wasPressed(Key::Back));
}

TEST_F(InputTest, LosingTheFocusLetsGoOfEverything) {
    Input::reportTouch(0, {10, 10}, TouchPhase::Began);
    Input::reportKey(Key::Shift, true);
    Input::beginFrame();
    Input::reportTouch(0, {90, 10}, TouchPhase::Moved);
    // The finger's last move is still waiting at this point; the frame shows the cancellation and
    // not the move.
    Input::letGo();
    Input::beginFrame();
    EXPECT_THAT(phases(), ElementsAre(TouchPhase::Cancelled));
    EXPECT_FALSE(Input::isHeld(Key::Shift));

    Input::reportTouch(0, {95, 10}, TouchPhase::Moved);  // the finger is still down, but its touch is over
    Input::beginFrame();
    EXPECT_TRUE(Input::touches().empty());
}

}  // namespace
