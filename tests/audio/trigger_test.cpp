/*
 * Builds objects with trigger components from small templates and checks what is heard when those
 * objects start, wake, sleep, go or are clicked. make() writes a template and returns a copy of
 * it; the tests then change the object, let time pass and ask the stage. Enable events act inside
 * make(), while Start events need a frame, so several tests run for 0.1 s before they listen.
 */
#include "SoundStage.h"
#include "audio/MusicPlayer.h"
#include "audio/SoundEmitterPath.h"
#include "engine/audio/AudioListener.h"

namespace {

// As a screen does it when the control on the object was clicked.
void click(const SceneObject& control) {
    for (ControlListener* listener : control.getAll<ControlListener>()) listener->onClicked();
}

struct Triggers : SoundStage {
    SceneObject& make(std::string_view components) {
        // A new number for each call gives every object a template file of its own within a test.
        const std::string path = fmt::format("templates/{}", ++count);
        write(path + ".xml", fmt::format("<object>{}</object>", components));
        return Template::named(path).copy();
    }

    int count = 0;
};

TEST_F(Triggers, PlayWhenTheirObjectStartsWakesOrGoes) {
    SceneObject& object = make(R"(<SoundCueTrigger sound="a" playEvent="Disable"/>
                                  <SoundCueTrigger sound="b" playEvent="Enable" stopEvent="Disable"/>
                                  <SoundCueTrigger sound="c" playEvent="Start"/>
                                  <SoundCueTrigger sound="long" playEvent="Destroy"/>
                                  <SoundCueTrigger sound="b" playEvent="Destroy" startDelay="0.1"/>)");
    EXPECT_EQ(heard(), "b");
    run(0.1f);
    EXPECT_EQ(heard(), "b c");
    object.setActive(false);
    // Disabling plays "a" and stops "b". "c" has no stop event and goes on although its object is
    // inactive.
    EXPECT_EQ(heard(), "a c");
    run(1.0f);
    object.destroy();
    // After 0.3 s the delay of 0.1 s is long over, so the delayed "b" was dropped together with
    // its object. "long" needs no delay and outlives the object.
    run(0.3f);
    EXPECT_EQ(heard(), "long") << "what would have to wait is never heard";
}

TEST_F(Triggers, PlayAndStopByClicks) {
    SceneObject& object = make(R"(<SoundCueTrigger sound="a" playEvent="ButtonClick" ignoreFirst="true"/>
                                  <SoundCueTrigger sound="long" playEvent="Start" stopEvent="ButtonClick"/>
                                  <SoundCueTrigger sound="b" playEvent="ButtonClick" startDelay="0.5"/>)");
    run(0.1f);
    EXPECT_EQ(heard(), "long");
    // The first click stops "long" and starts the delay of "b", while "a" ignores it. From the
    // second click on "a" plays as well.
    click(object);
    EXPECT_EQ(heard(), "");
    run(0.6f);
    EXPECT_EQ(heard(), "b");
    run(1.0f);
    click(object);
    EXPECT_EQ(heard(), "a");
    object.setActive(false);  // before the second is over
    // "a" lasts 0.5 s and is over by now. "b" would have begun after 0.5 s, but disabling the
    // object cancelled its wait.
    run(0.6f);
    EXPECT_EQ(heard(), "");
}

TEST_F(Triggers, CanStopWhatWasAskedForTwice) {
    describe(R"(<clip name="hum" clip="long" loop="true"/><cue name="engine"><element sound="hum"/></cue>)");
    auto& trigger = *make(R"(<SoundCueTrigger sound="engine"/>)").get<SoundCueTrigger>();
    trigger.Play();
    trigger.Play();
    EXPECT_EQ(heard(), "long");
    // The clip loops, so a play that Stop() missed would go on sounding.
    trigger.Stop();
    EXPECT_EQ(heard(), "");
}

TEST_F(Triggers, RepeatInIntervals) {
    make(R"(<SoundCueTrigger sound="a" playEvent="Update" updatePlayInterval="1 1.4"/>)");
    int plays = 0;
    bool wasHeard = false;
    for (int frame = 0; frame < 600; ++frame) {
        engine.runFrame();
        const bool isHeard = !heard().empty();
        // Counts only the change from silence to sound. This works because a play of 0.5 s ends
        // well before the shortest interval of 1 s.
        plays += isHeard && !wasHeard;
        wasHeard = isHeard;
    }
    // At 60 frames a second this is ten seconds: the longest interval of 1.4 s fits in seven
    // times, the mean of 1.2 s eight times.
    EXPECT_GE(plays, 7);
    EXPECT_LE(plays, 9);
}

TEST_F(Triggers, FollowTheirEmitter) {
    describe(R"(<cue name="near" spatialBlend="1" maxDistance="100"><element sound="long"/></cue>
                <cue name="everywhere"><element sound="a"/></cue>)");
    SceneObject& object = make(R"(<SoundCueTrigger sound="near" playEvent="Start" soundPositionSource="bird"/>
                                  <SoundCueTrigger sound="everywhere" playEvent="Start"/>
                                  <object name="bird" position="0 50 0"/>)");
    run(0.1f);
    object.find("bird")->setPosition({0, 70, 0});
    object.setPosition({5, 0, 0});
    run(0.1f);
    // The bird was moved to height 70 first and then carried along by its parent, 5 to the side.
    // The cue without spatial blend stays at the origin.
    EXPECT_EQ(sources().at(0)->object().position(), Vec3(5, 70, 0));
    EXPECT_EQ(sources().at(1)->object().position(), Vec3(0));
}

TEST_F(Triggers, PlayWhatABankIsAskedFor) {
    SceneObject& object = make(R"(<SoundCueTriggerBank sounds="a, b" playEvent="Enable"/>)");
    auto& bank = *object.get<SoundCueTriggerBank>();
    bank.Play("b");
    // The bank was enabled in make() without a choice and played nothing, so "b" comes from this
    // call alone.
    EXPECT_EQ(heard(), "b");
    bank.Play("c");
    EXPECT_EQ(heard(), "b");
    run(1.0f);
    object.setActive(false);
    // Enabling plays the last choice. "c" is not in the bank and cleared it, though it left the
    // running "b" alone.
    object.setActive(true);
    EXPECT_EQ(heard(), "") << "an unknown name takes back the choice";
    bank.Play("a");
    bank.Stop();
    EXPECT_EQ(heard(), "");
}

TEST_F(Triggers, StartMusic) {
    describe(R"(<music name="tune" clip="long"/><music name="jingle" clip="a"/>
                <playlist name="list" fadeOutTime="0" tracks="jingle, tune"/>)");
    // The music triggers need a player in the scene before they act.
    SceneObject::create("music").add<MusicPlayer>();
    SceneObject& tune = make(R"(<MusicCueTrigger music="tune" playEvent="Enable" stopEvent="Disable"/>)");
    EXPECT_EQ(heard(), "long");
    tune.setActive(false);
    EXPECT_EQ(heard(), "");
    make(R"(<MusicPlaylistTrigger playlist="list" playEvent="Start"/>)");
    run(0.1f);
    EXPECT_EQ(heard(), "a");
    // "a" ends at 0.5 s and the list has no fade out, so at 0.6 s the second track plays alone.
    run(0.5f);
    EXPECT_EQ(heard(), "long");
}

TEST_F(Triggers, SoundFromTheNearestPointOfAPath) {
    SceneObject& ears = SceneObject::create("ears");
    ears.add<AudioListener>();
    SceneObject& river = make(R"(<SoundEmitterPath waypoints="0 0 0, 10 0 0, 10 0 10"/>
                                 <object name="water"><SoundCueTrigger sound="long"/></object>)");
    const struct {
        Vec3 ears, water;
    } cases[] = {{{4, 0, 3}, {4, 0, 0}}, {{12, 0, 4}, {10, 0, 4}}, {{-5, 2, 0}, {0, 0, 0}}};
    // The first place is nearest to the first leg, the second to the other leg, and the third lies
    // before the path and is held at its first waypoint. The path is open: a leg back from the
    // last waypoint to the first would pass within 0.71 of (4, 0, 3) and win over the 3 of the
    // first leg.
    for (const auto& place : cases) {
        ears.setPosition(place.ears);
        run(0.1f);
        EXPECT_EQ(river.find("water")->position(), place.water);
    }
}

}  // namespace
