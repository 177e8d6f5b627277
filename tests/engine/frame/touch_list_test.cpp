/*
 * Plays written lists of touches, keys and other device events through an Engine and compares what
 * the game sees with what the list says. A TouchList reads its whole text when constructed, and
 * throws there on a mistake; play(frame) then reports the events due in that frame. It has to be
 * called before runFrame(), which makes the reports visible through Input.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/frame/Engine.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/platform/TouchList.h"

using testing::ElementsAre;

namespace {

// What the game saw, frame by frame, as "frame: finger phase x,y".
std::vector<std::string> play(std::string_view text, int width, int height, int frames) {
    // The phase is used as an index, so these words must stand in the order of the TouchPhase
    // values. "stays" is never printed, because stationary touches are left out below.
    constexpr const char* phases[] = {"began", "moved", "stays", "ended", "cancelled"};
    Engine engine({.width = width, .height = height, .fixedStep = true});
    TouchList list(text, "list");
    std::vector<std::string> seen;
    for (int frame = 1; frame <= frames; ++frame) {
        list.play(frame);
        engine.runFrame();
        for (const Touch& touch : Input::touches())
            if (touch.phase != TouchPhase::Stationary)
                seen.push_back(fmt::format("{}: {} {} {},{}", frame, touch.finger,
                                           phases[static_cast<int>(touch.phase)], touch.position.x, touch.position.y));
    }
    return seen;
}

TEST(TouchList, PlacesFitEveryScreen) {
    // Distances count from the named edge and grow with the screen: right-64 is 1024 - 64 = 960 on
    // the first screen, but 2048 - 128 = 1920 on the second, which is twice as large.
    const std::string_view list = "1 tap right-64 top-32  # the pause button";
    EXPECT_EQ(play(list, 1024, 768, 1).front(), "1: 0 began 960,736");
    EXPECT_EQ(play(list, 2048, 1536, 1).front(), "1: 0 began 1920,1472");
    EXPECT_EQ(play(list, 768, 1024, 1).front(), "1: 0 began 704,992");
    // Plain numbers count from the centre, so -12 is 500 - 12 = 488, while px gives pixels from
    // the corner. +3 counts from the line before: 2 + 3 = frame 5.
    EXPECT_THAT(play("1 press 0 -12 0\n2 release 0\n+3 press 0 300px 10px", 1000, 768, 6),
                ElementsAre("1: 0 began 488,384", "2: 0 ended 488,384", "5: 0 began 300,10"));
}

TEST(TouchList, FingertipsRollAndTremble) {
    constexpr float millimetre = 10.0f;
    // An inch has 25.4 millimetres, so this density makes one millimetre 10 pixels.
    Engine engine({.width = 1000, .height = 768, .density = 25.4f * millimetre, .fixedStep = true});
    for (const Vec2& place : {Vec2(300, 300), Vec2(301, 300), Vec2(500, 20)}) {
        TouchList list(fmt::format("0 tap {}px {}px for 30", place.x, place.y), "list");
        for (int frame = 0; frame <= 30; ++frame) {
            list.play(frame);
            engine.runFrame();
            ASSERT_EQ(Input::touches().size(), 1u);
            // In frame 0 the finger has only just come down and can't have moved yet.
            if (frame == 0) continue;
            const Touch& touch = Input::touches()[0];
            EXPECT_NE(touch.movement, Vec2());
            EXPECT_LT(touch.strayed, 2.1f * millimetre);
        }
        EXPECT_EQ(Input::touches()[0].phase, TouchPhase::Ended);
        // With the limit above, the finger ends between 19 and 21 pixels from where it was put
        // down: far enough to test that a tap tolerates a rolling fingertip, but bounded.
        EXPECT_GT(glm::distance(Input::touches()[0].position, place), 1.9f * millimetre);
        // An ended touch is still listed for its last frame; this one clears it, so that the next
        // place starts with no finger down.
        engine.runFrame();
    }
}

TEST(TouchList, FingersMoveOnTheirOwn) {
    // "over 2" starts in its own frame: half the way, 10,5, in frame 2 and the rest in frame 3.
    // Finger 2 rests meanwhile and is not printed.
    EXPECT_THAT(play("1 press 1 0px 0px\n"
                     "1 press 2 9px 9px\n"
                     "2 move 1 20px 10px over 2\n"
                     "4 release 1\n"
                     "4 release 2\n",
                     1024, 768, 5),
                ElementsAre("1: 1 began 0,0", "1: 2 began 9,9", "2: 1 moved 10,5", "3: 1 moved 20,10",
                            "4: 1 ended 20,10", "4: 2 ended 9,9"));
    // A drag spends one frame on coming down, two on moving and one more on letting go.
    EXPECT_THAT(play("1 drag 0px 0px to 20px 0px over 2", 1024, 768, 5),
                ElementsAre("1: 0 began 0,0", "2: 0 moved 10,0", "3: 0 moved 20,0", "4: 0 ended 20,0"));
}

TEST(TouchList, DrivesTheRestOfTheDevice) {
    Engine engine({.fixedStep = true});
    TouchList list(
        "1 key back\n"
        "1 key 9\n"
        "1 wheel -2\n"
        "1 point 5px 6px\n"
        "1 resize 800 600\n"
        "2 quit",
        "list");
    // The five lines of frame 1 all take effect in the same frame.
    list.play(1);
    EXPECT_TRUE(engine.runFrame());
    EXPECT_TRUE(Input::wasPressed(Key::Back));
    EXPECT_TRUE(Input::wasPressed(Key::Digit9));
    EXPECT_EQ(Input::wheel(), -2.0f);
    EXPECT_EQ(Input::pointer(), Vec2(5, 6));
    EXPECT_EQ(Device::width(), 800);
    list.play(2);
    // quit shows as a false from runFrame, which is how the main loop learns to stop.
    EXPECT_FALSE(engine.runFrame());
}

TEST(TouchList, TypesALetterAFrame) {
    Engine engine({.fixedStep = true});
    // A # after a space starts a comment, while the one inside "é#1" belongs to the text.
    TouchList list("1 type a b  # and no more\n+1 type é#1", "list");
    // Text that arrives while typing is off is dropped.
    Input::setTyping(true);
    std::string typed;
    // Eight frames leave room for the six letters at no more than one a frame.
    for (int frame = 1; frame <= 8; ++frame) {
        list.play(frame);
        engine.runFrame();
        EXPECT_LE(Input::typed().size(), 1u);
        for (const Typed& each : Input::typed()) typed += each.text;
    }
    EXPECT_EQ(typed, "a bé#1");
}

TEST(TouchList, LinksWaitForWhoListens) {
    Engine engine({.link = "game://first", .fixedStep = true});
    std::vector<std::string> heard;
    // The first link came with the start of the engine, before anyone listened, and has to be kept
    // until now.
    Device::onLink([&](const std::string& address) { heard.push_back(address); });
    TouchList("1 link https://example.com/?a=b#c  # as from an e-mail", "list").play(1);
    EXPECT_THAT(heard, ElementsAre("game://first", "https://example.com/?a=b#c"));
}

TEST(TouchList, MistakesNameTheirLine) {
    const std::pair<std::string_view, std::string_view> mistakes[] = {
        {"tap 0 0", "list:1: expected a frame, such as 120 or +10, found 'tap'"},
        {"\n# start\n5 tab 0 0", "list:3: expected tap, drag, press"},
        {"5 tap 0", "list:1: expected a place such as -120, bottom+40, top-40 or 300px, found the end"},
        {"5 tap lefty 0", "list:1: expected a place such as -120, left+40, right-40 or 300px, found 'lefty'"},
        {"5 release 1", "list:1: expected the number of a finger that was pressed, found '1'"},
        {"5 drag 0 0 to 9 9 over 50000000", "list:1: expected a number of frames, at most 100000, found '50000000'"},
        {"5 key escape", "list:1: expected a key such as back"},
        {"5 type  # nothing", "list:1: expected a text, found the end"},
        {"5 tap 0 0 0", "list:1: expected the end of the line, found '0'"},
    };
    for (const auto& [text, message] : mistakes) {
        try {
            TouchList list(text, "list");
            ADD_FAILURE() << text << " was accepted";
        } catch (const std::runtime_error& error) {
            // Only the beginning is compared, since some messages go on to list further choices.
            EXPECT_THAT(error.what(), testing::StartsWith(std::string(message)));
        }
    }
}

}  // namespace
