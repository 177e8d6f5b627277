/*
 * Runs animators on small controllers written as XML into a temporary folder, and then checks the
 * real ones in the content folder. A fixture test writes a controller, hangs an animator on a
 * puppet with one arm, steps time and scene together, and reads back the state and the arm's pose.
 * The resource folder, the scene and the known controllers are shared by the whole program, so the
 * fixture points the folder at its own files, and clears the scene and the controllers afterwards.
 */
#include "engine/animation/Animator.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/animation/AnimationController.h"
#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct AnimatorTest : testing::Test {
    AnimatorTest() : folder(std::filesystem::path(testing::TempDir()) / "animator_test") {
        std::filesystem::create_directories(folder / "animations");
        Resources::setFolder(folder);
        // Tests use the same names, such as 'one', for different contents, so nothing may be left
        // from an earlier one.
        AnimationController::forgetAll();
    }
    ~AnimatorTest() override {
        // The scene goes first, so that no animator is left when the controllers are forgotten.
        Scene::reset();
        AnimationController::forgetAll();
        std::filesystem::remove_all(folder);
    }

    // The opening tag is left unfinished: the content has to begin with '>', or with attributes
    // and then '>', as in " from='walker'>". The stream is a temporary, so the file is closed and
    // complete when the call returns.
    void write(const std::string& name, const std::string& content) {
        std::ofstream(folder / "animations" / (name + ".xml")) << "<animations" << content << "</animations>";
    }

    // An object with an arm at (10, 0, 0), and its animator.
    static Animator& puppet(std::string_view controller) {
        SceneObject& object = SceneObject::create("puppet");
        SceneObject::create("arm", &object).setLocalPosition({10, 0, 0});
        Animator& animator = object.add<Animator>();
        // The arm is already in its place here, because the controller poses it at once: with '5 0
        // 0' it stands at 15 before the first step.
        animator.setController(controller);
        return animator;
    }
    static SceneObject& armOf(Animator& animator) { return *animator.object().find("arm"); }

    static void run(float seconds, float frame = 0.05f) {
        // Half a frame is taken off the limit so that rounding in the sum can't add or lose a
        // step: 0.25 in frames of 0.05 gives five steps, as the sixth would begin near 0.25, above
        // the limit of 0.225.
        for (float time = 0.0f; time < seconds - 0.5f * frame; time += frame) {
            Time::advance(frame);
            Scene::step();
        }
    }

    std::filesystem::path folder;
};

}  // namespace

TEST_F(AnimatorTest, ClipsMoveNodesAwayFromTheirRest) {
    struct {
        const char* position;
        // Distances in x from the arm's rest, read after 0, 0.25, 0.5, 0.9 and 1.25 seconds. The
        // smooth way back in the second case is 0.8 through at 0.9: 2 * 0.2 * 0.2 = 0.08 of it is
        // left, and 8 * 0.08 = 0.64. A wave is a sine, 4 * sin(0.9 turns) = -2.351; two hops give
        // the same without the sign. With +0.25 the wave starts a quarter further on, at 1 + 4 =
        // 5.
        float atStart, atQuarter, atHalf, atNineTenths, inSecondRound;  // of a clip of 1 second
    } const cases[] = {
        {"5 0 0", 5, 5, 5, 5, 5},
        {"0.5: 8 0 0 linear", 0, 4, 8, 0.64f, 4},   // from rest, and smoothly back
        {"2 0 0, 0.5: 8 0 0 jump", 2, 2, 8, 8, 2},  // there and back at once
        {"wave 4 0 0", 0, 4, 0, -2.351f, 4},
        {"hop 4 0 0 x2", 0, 4, 0, 2.351f, 4},
        {"1 0 0, wave 4 0 0 +0.25", 5, 1, -3, 4.236f, 1},
    };
    for (const auto& [position, atStart, atQuarter, atHalf, atNineTenths, inSecondRound] : cases) {
        SCOPED_TRACE(position);
        // The same file gets other content in each round, so the controller read before must be
        // forgotten before the next animator asks for it.
        AnimationController::forgetAll();
        write("one",
              std::string("><clip name='c'><arm position='") + position + "'/></clip><state name='s' clip='c'/>");
        Animator& animator = puppet("one");
        const auto away = [&] { return armOf(animator).localPosition().x - 10.0f; };
        EXPECT_NEAR(away(), atStart, 1e-3f);
        run(0.25f);
        EXPECT_NEAR(away(), atQuarter, 1e-3f);
        run(0.25f);
        EXPECT_NEAR(away(), atHalf, 1e-3f);
        run(0.4f);
        EXPECT_NEAR(away(), atNineTenths, 1e-3f);
        run(0.35f);
        EXPECT_NEAR(away(), inSecondRound, 1e-3f);
        // The count goes on past 1 instead of wrapping: 0.25 + 0.25 + 0.4 + 0.35 seconds are 1.25
        // rounds.
        EXPECT_NEAR(animator.normalizedTime(), 1.25f, 1e-4f);
        animator.object().destroy();
    }
}

TEST_F(AnimatorTest, ATurnMayGoAllTheWayRound) {
    // Angles are blended as numbers. 0 and 360 are the same orientation, so the shortest turn
    // between them would not move the arm at all, while three of four seconds must give 270. A
    // single number as scale counts for all three axes.
    write("one",
          "><clip name='c' seconds='4'><arm rotation='0 0 0, 4: 0 360 0 linear' scale='0.5' active='true, 3: false'/>"
          "</clip><state name='s' clip='c'/>");
    Animator& animator = puppet("one");
    // Frames of 0.5 add up without rounding, so the steps land exactly on 3, where 'active' turns
    // false, and later on 4, where the clip starts over with true.
    run(3.0f, 0.5f);
    EXPECT_NEAR(armOf(animator).localEuler().y, 270.0f, 0.01f);
    EXPECT_EQ(armOf(animator).localScale(), Vec3(0.5f));
    EXPECT_FALSE(armOf(animator).isActive());
    run(1.0f, 0.5f);
    EXPECT_TRUE(armOf(animator).isActive());

    animator.setController("");  // back to rest
    EXPECT_EQ(armOf(animator).localEuler().y, 0.0f);
    EXPECT_EQ(armOf(animator).localScale(), Vec3(1.0f));
}

TEST_F(AnimatorTest, TheFirstRuleThatFitsDecides) {
    // The first state is where the animator begins, and rules are tried in the order of the file.
    // Flee stands before move because both fit a moving unit with low health; the rule for idle
    // has no condition and catches what is left.
    write(
        "unit",
        "><clip name='still'><arm position='0 0 0'/></clip><clip name='far'><arm position='8 0 0'/></clip>"
        "<state name='base.idle' clip='still'/><state name='base.move' clip='far'/><state name='base.flee' clip='far'/>"
        "<go to='base.flee' when='moving, health below 0.3'/><go to='base.move' when='moving' blend='0.2'/>"
        "<go to='base.idle' blend='0'/>");
    Animator& animator = puppet("unit");
    animator.setNumber("health", 1.0f);
    run(0.1f);
    EXPECT_EQ(animator.state(), "base.idle");
    // The rule for idle fits here, but it leads to the state that is already playing and so starts
    // nothing.
    EXPECT_FALSE(animator.isInTransition());
    EXPECT_EQ(animator.transitionProgress(), 0.0f);

    animator.setFlag("moving", true);
    run(0.15f);  // it begins in the first step and is half-way in the third
    // Until the blend is over, the animator still counts as being in the state that it leaves.
    EXPECT_TRUE(animator.isIn("base.idle") && animator.isInTransition());
    EXPECT_NEAR(animator.transitionProgress(), 0.5f, 1e-4f);
    // Half of 'still' at 0 and half of 'far' at 8 make 4, on top of the rest at 10.
    EXPECT_NEAR(armOf(animator).localPosition().x, 14.0f, 1e-3f);
    run(0.1f);
    EXPECT_TRUE(animator.isIn("base.move") && !animator.isInTransition());
    EXPECT_TRUE(animator.isIn(Animator::idOf("base.move")));

    animator.setNumber("health", 0.2f);
    run(0.3f);
    EXPECT_EQ(animator.state(), "base.flee");
    animator.setFlag("moving", false);
    // With a blend of 0 a single step is enough to arrive.
    run(0.05f);
    EXPECT_EQ(animator.state(), "base.idle");
}

TEST_F(AnimatorTest, StatesHoldAndTriggersAreUsedUp) {
    // Hold and after count rounds of the clip, not seconds: with a clip of 0.5 seconds, deploy
    // can't be left for 0.5 and fire gives way to idle after 1. When deploy ends, the rules for
    // fire and for idle both fit, and fire wins by standing first.
    write("gun",
          "><clip name='c' seconds='0.5' loop='false'><arm position='0.5: 5 0 0 linear'/></clip>"
          "<state name='deploy' clip='c' hold='1'/><state name='idle' clip='c'/><state name='fire' clip='c'/>"
          "<go to='fire' when='fire' blend='0'/><go to='idle' from='deploy' blend='0'/>"
          "<go to='idle' from='fire' after='2' blend='0'/>");
    Animator& animator = puppet("gun");
    // Set while deploy still holds, the trigger waits until a rule can use it; that use clears it,
    // as the flag shows below.
    animator.trigger("fire");
    run(0.4f);
    EXPECT_EQ(animator.state(), "deploy");
    run(0.2f);
    EXPECT_EQ(animator.state(), "fire");
    EXPECT_FALSE(animator.flag("fire"));
    run(0.6f);
    EXPECT_EQ(animator.state(), "fire");
    EXPECT_NEAR(armOf(animator).localPosition().x, 15.0f, 1e-4f);  // stays in its last pose

    animator.trigger("fire");  // once more from the beginning
    run(0.1f);
    // Two steps of 0.05 are at most 0.2 of this clip; without a new beginning the time would be
    // above 1.
    EXPECT_LT(animator.normalizedTime(), 0.3f);
    run(1.0f);
    EXPECT_EQ(animator.state(), "idle");
}

TEST_F(AnimatorTest, PlayStartsAtOnceWhateverTheRulesSay) {
    write("shark",
          "><clip name='c'><arm position='1: 5 0 0 linear'/></clip>"
          "<state name='base.idle' clip='c'/><state name='base.swim' clip='c' speed='2'/>");
    Animator& animator = puppet("shark");
    run(0.5f);
    animator.play("base.swim");
    EXPECT_TRUE(animator.isIn("base.swim"));
    // The first pose of the new state shows before any step: idle had moved the arm to 12.5 by
    // now.
    EXPECT_EQ(armOf(animator).localPosition().x, 10.0f);
    animator.speed = 0.5f;
    run(0.5f);
    // 0.5 seconds, times 2 from the state, times 0.5 from the animator.
    EXPECT_NEAR(animator.normalizedTime(), 0.5f, 1e-4f);
    animator.play(Animator::idOf("base.swim"));
    // Playing the current state again starts it over.
    EXPECT_EQ(animator.normalizedTime(), 0.0f);

    const LogCapture log;
    animator.play("base.fly");
    EXPECT_EQ(animator.state(), "base.swim");
    EXPECT_TRUE(log.has("animation 'shark' has no state 'base.fly'"));
}

TEST_F(AnimatorTest, OnlyMenusMoveWhileTheGameIsPaused) {
    write("one", "><clip name='c'/><state name='s' clip='c'/>");
    // A clip without seconds lasts 1 second, and its time counts even if it moves nothing.
    Animator &unit = puppet("one"), &popUp = puppet("one");
    popUp.onRealTime = true;
    TimeScaleFactor pause("pause");
    pause.set(0.0f);
    run(0.5f);
    EXPECT_EQ(unit.normalizedTime(), 0.0f);
    EXPECT_NEAR(popUp.normalizedTime(), 0.5f, 1e-4f);
}

TEST_F(AnimatorTest, WakingStartsAgainButKeepsTheFlags) {
    write("one", "><clip name='c'/><state name='a' clip='c'/><state name='b' clip='c'/><go to='b' when='armed'/>");
    Animator& animator = puppet("one");
    animator.setFlag("armed", true);
    animator.setFlag("nobody asks for this", true);
    run(0.5f);
    ASSERT_EQ(animator.state(), "b");
    animator.object().setActive(false);
    animator.object().setActive(true);
    // No step lies between waking and this check, so the rule for 'b' has not been tried again
    // yet.
    EXPECT_EQ(animator.state(), "a");
    EXPECT_TRUE(animator.flag("armed") && animator.flag("nobody asks for this"));
}

TEST_F(AnimatorTest, AnAnimatorWithoutAControllerIsQuiet) {
    const LogCapture log;
    Animator& animator = SceneObject::create("wartoise").add<Animator>();
    animator.setFlag("moving", true);
    // With a controller an unknown state is logged, but here there is none to look it up in, so
    // the call must stay silent.
    animator.play("base.swim");
    run(0.2f);
    EXPECT_EQ(animator.state(), "");
    EXPECT_EQ(animator.stateId(), -1);
    EXPECT_FALSE(animator.isIn("base.swim") || animator.isInTransition());
    EXPECT_THAT(log.messages(), IsEmpty());

    animator.setController("nowhere");
    run(0.2f);
    // Exactly one error, although the animator went on for four steps.
    EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre("there is no 'animations/nowhere'"));
}

TEST_F(AnimatorTest, AFileMayStartFromAnother) {
    write("walker",
          "><clip name='walk'><arm position='1 0 0'/></clip><clip name='rest'/>"
          "<state name='base.idle' clip='rest'/><state name='base.move' clip='walk'/>"
          "<go to='base.move' when='moving' blend='0'/><go to='base.idle'/>");
    // A clip with a known name replaces the inherited one, while states and rules are kept:
    // 'base.move' now plays this walk, which gives 10 + 3.
    write("limper", " from='walker'><clip name='walk'><arm position='3 0 0'/></clip>");
    Animator& animator = puppet("limper");
    animator.setFlag("moving", true);
    run(0.2f);
    EXPECT_EQ(animator.state(), "base.move");
    EXPECT_EQ(armOf(animator).localPosition().x, 13.0f);
}

TEST_F(AnimatorTest, MistakesAreReportedWithTheirPlace) {
    struct {
        const char* content;
        const char* message;
    } const cases[] = {
        {"<clip name='c'>\n<arm rotation='1 2'/></clip>",
         "animations/bad:2: rotation of 'arm' in clip 'c' is \"1 2\"; expected"},
        {"<clip name='c'><arm position='0.5: 1 1 1, 0.2: 0 0 0'/></clip>", "expected times that grow"},
        {"<clip name='c'><arm position='1 1 1 slowly'/></clip>", "expected linear, smooth"},
        {"<clip name='c'><arm position='wave 1'/><arm colour='1'/></clip>",
         "expected position, rotation, scale or active"},
        {"<clip name='c' seconds='0'/>", "expected a number above 0"},
        {"<state name='s' clip='c'/>", "clip is \"c\"; expected the name of a clip"},
        {"<go to='s'/>", "a state is \"s\"; expected one of this file's"},
        {"<clip name='c'/><state name='s' clip='c'/><go to='s' when='speed over 3'/>",
         "a condition is \"speed over 3\""},
        {"<clip name='c'/><state name='s' clip='c'/><go to='s' if='x'/>", "an attribute is \"if\"; expected to, from"},
    };
    for (const auto& [content, message] : cases) {
        const LogCapture log;
        AnimationController::forgetAll();
        write("bad", std::string(">") + content);
        Animator& animator = puppet("bad");
        run(0.1f);
        // This takes exactly one error, so a mistake may neither repeat in the second step nor
        // bring others with it. It also shows that 'wave 1' with a single number is accepted,
        // since that case may complain about the colour alone.
        EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre(HasSubstr(message)));
        animator.object().destroy();
        Scene::removeDead();
    }
}

// the game's own files

TEST(Animations, AreFreeOfMistakes) {
    Resources::setFolder(SOURCE_DIR "/content");
    // Capturing begins before the files are read, because that is when their mistakes are logged.
    const LogCapture log;
    const std::vector<std::string> files = Resources::list("animations");
    // With an empty list the loop below would pass without checking anything.
    EXPECT_FALSE(files.empty());
    // A listed path begins with its folder, while named() wants what follows the first slash.
    for (const std::string& file : files)
        EXPECT_FALSE(AnimationController::named(file.substr(file.find('/') + 1)).states.empty()) << file;
    EXPECT_THAT(log.texts(LogLevel::Error), IsEmpty());
}

// A hero only fires in the state that its weapon stands for.
TEST(Animations, HeroesReachTheStatesThatTheirRulesWaitFor) {
    Resources::setFolder(SOURCE_DIR "/content");
    struct {
        std::vector<const char*> flags;
        const char* state;
    } const cases[] = {
        {{}, "base.idle"},
        {{"moving"}, "base.run"},
        {{"shooting"}, "base.shoot"},
        {{"repair"}, "base.repair"},
        {{"hasPistol"}, "base.idlePistol"},
        {{"hasPistol", "moving"}, "base.runPistol"},
        {{"hasPistol", "shooting"}, "base.shootPistol"},
        {{"hasSniper", "moving"}, "base.run"},
        {{"hasSniper", "shooting"}, "base.shootSniper"},
        {{"hasMortar", "shooting"}, "base.shootMortar"},
        {{"hasTubeWeapon"}, "base.idle_tube"},
        {{"hasTubeWeapon", "moving"}, "base.run_tube"},
        {{"hasTubeWeapon", "shooting"}, "base.shoot_tube"},
        {{"hasTubeWeapon", "hasPistol", "shooting"}, "base.shootPistol"},
    };
    for (const auto& [flags, state] : cases) {
        Animator& animator = SceneObject::create("hero").add<Animator>();
        animator.setController("hero");
        for (const char* flag : flags) animator.setFlag(flag, true);
        // 30 frames are half a second, in which the hero has to finish its blends too, since none
        // may be running at the end.
        for (int frame = 0; frame < 30; ++frame) {
            Time::advance(1.0 / 60.0);
            Scene::step();
        }
        EXPECT_EQ(animator.state(), state);
        EXPECT_FALSE(animator.isInTransition());
    }
    Scene::reset();
}
