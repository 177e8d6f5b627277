/*
 * Tries what a cue's description promises by listening to the sources. A test writes its cues as
 * XML, plays them by name and lets time pass with run(), in frames of a sixtieth of a second; then
 * it compares the names, volumes and states of the playing sources. Play gives back a context
 * through which a sound is stopped or asked whether it still plays, or null if the play was
 * refused.
 */
#include <map>

#include "SoundStage.h"
#include "audio/SingleAudioSource.h"
#include "engine/time/Time.h"

namespace {

using Cues = SoundStage;

// The weights are 1, 2 and 0, the first being the default, so of 600 plays 200 and 400 are
// expected. Chance strays by about 11.5, and 45 is nearly four times that. No frame runs between
// the plays: minRepeatTime must be 0, and each step is stopped so that heard() names one clip
// only.
TEST_F(Cues, ChooseByWeight) {
    describe(R"(<cue name="step" minRepeatTime="0">
                  <element sound="a"/><element sound="b" weighting="2"/><element sound="c" weighting="0"/>
                </cue>)");
    std::map<std::string, int> picks;
    for (int count = 0; count < 600; ++count) {
        const auto step = play("step");
        ++picks[heard()];
        step->StopPlayback();
    }
    EXPECT_NEAR(picks["a"], 200, 45);
    EXPECT_NEAR(picks["b"], 400, 45);
    EXPECT_EQ(picks["c"], 0);
}

// With two of three clips barred, the third play has no choice left, nor has any after it.
// Whatever order the first three fall into, say b a c, then repeats for good.
TEST_F(Cues, RepeatNoneOfTheirLatestPicks) {
    describe(R"(<cue name="step" randomHistoryLength="2">
                  <element sound="a"/><element sound="b"/><element sound="c"/>
                </cue>)");
    const std::string first = sequence("step", 3);
    for (const char* name : {"a", "b", "c"}) EXPECT_THAT(first, testing::HasSubstr(name));
    EXPECT_EQ(sequence("step", 3), first);
    EXPECT_EQ(sequence("step", 3), first);
}

TEST_F(Cues, PlayInSequence) {
    describe(R"(<cue name="round" playbackType="Sequential"><element sound="a"/><element sound="b"/></cue>
                <cue name="up" playbackType="SequentialRepeatLast"><element sound="a"/><element sound="b"/></cue>
                <cue name="anew" playbackType="Sequential" sequenceResetDelay="2">
                  <element sound="a"/><element sound="b"/><element sound="c"/>
                </cue>
                <cue name="all" playbackType="PlayAll"><element sound="a"/><element sound="b"/></cue>)");
    EXPECT_EQ(sequence("round", 5), "a b a b a ");
    EXPECT_EQ(sequence("up", 4), "a b b b ");
    EXPECT_EQ(sequence("anew", 2), "a b ");
    // sequence() has already waited 0.6 s after its last play, so 2.2 s have gone by, more than
    // the delay of 2. The cue starts over with a, where c would have been next.
    run(1.6f);
    EXPECT_EQ(sequence("anew", 2), "a b ");
    play("all");
    EXPECT_EQ(heard(), "a b");
}

TEST_F(Cues, HoldBackWhatComesTooOften) {
    describe(R"(<cue name="click"><element sound="a"/></cue>
                <cue name="silent" minRepeatTime="1"><element sound="a" chanceToPlay="0"/></cue>
                <cue name="two" minRepeatTime="0" throttle="2"><element sound="long"/></cue>
                <cue name="latest" minRepeatTime="0" throttle="2" throttleType="KillOldest"><element sound="long"/></cue>)");
    EXPECT_TRUE(play("click"));
    run(0.05f);
    EXPECT_FALSE(play("click"));
    // The first play is now 0.15 s old. The default pause thus lies somewhere above 0.05 s and not
    // above 0.15 s.
    run(0.1f);
    EXPECT_TRUE(play("click"));

    // A context that does not play is not the same as null: the cue was let through and chance
    // kept it silent. It still starts the pause of one second, so a play half a second later is
    // refused.
    const auto silent = play("silent");
    ASSERT_TRUE(silent) << "a play of which nothing is heard";
    EXPECT_FALSE(silent->IsPlaying());
    run(0.5f);
    EXPECT_FALSE(play("silent")) << "counts all the same";

    // By default a full throttle turns the newcomer away, and stopping one play makes room. With
    // KillOldest the newcomer gets in and the oldest play stops for it.
    const auto first = play("two"), second = play("two");
    EXPECT_FALSE(play("two"));
    first->StopPlayback();
    EXPECT_TRUE(play("two"));

    const auto oldest = play("latest"), older = play("latest"), latest = play("latest");
    EXPECT_FALSE(oldest->IsPlaying());
    EXPECT_TRUE(older->IsPlaying() && latest->IsPlaying());
}

TEST_F(Cues, GoOnUntilTheyAreStopped) {
    describe(R"(<clip name="hum" clip="b" loop="true"/>
                <cue name="rain" playbackType="PlayAll" playbackMode="Continuous">
                  <element sound="a" delay="0.5"/><element sound="hum"/>
                </cue>)");
    const auto rain = play("rain");
    EXPECT_EQ(sources().size(), 2u);
    // A source that waits out its delay counts as playing already, as the two sources above show.
    // Only a position beyond 0 tells that the clip has begun.
    const auto isDripping = [&] {
        for (const AudioSource* source : sources())
            if (source->clip()->name() == "a" && source->position() > 0.0) return true;
        return false;
    };
    // A round lasts one second and looks at 0.3 s, within the delay, and at 0.8 s, within the
    // clip. The last 0.2 s complete it, so the next round begins in step.
    for (int round = 0; round < 4; ++round) {  // half a second of silence, half of sound
        run(0.3f);
        EXPECT_FALSE(isDripping()) << round;
        run(0.5f);
        EXPECT_TRUE(isDripping()) << round;
        run(0.2f);
    }
    rain->StopPlayback();
    EXPECT_FALSE(rain->IsPlaying());
    run(3.0f);
    EXPECT_EQ(heard(), "");
}

TEST_F(Cues, HandTheirPropertiesDown) {
    describe(R"(<group name="interface" volume="0.5"/>
                <cue name="inner" volume="0.5" pitch="2" priority="7"><element sound="a"/></cue>
                <cue name="outer" volume="0.5 1" pitch="0.5" mixerGroup="interface" minRepeatTime="0">
                  <element sound="inner"/>
                </cue>
                <cue name="free" volume="0.1" pitch="2"><element sound="b" ignoreParentProperties="true"/></cue>)");
    // Volumes and pitches multiply on the way down: 0.5 to 1 times 0.5 gives 0.25 to 0.5, and 0.5
    // times 2 gives 1. The priority comes from the inner cue, the group from the outer one. The
    // group's own volume stays with the group and is not multiplied into the source.
    const auto outer = play("outer");
    ASSERT_EQ(heard(), "a");
    const AudioSource& source = *sources()[0];
    EXPECT_GE(source.volume, 0.25f);
    EXPECT_LE(source.volume, 0.5f);
    EXPECT_EQ(source.pitch, 1.0f);
    EXPECT_EQ(source.priority, 7);
    ASSERT_TRUE(source.group);
    EXPECT_EQ(source.group->volume, 0.5f);

    // The source is left at volume 0 and then used again, so anything that the earlier play left
    // behind would show. The element ignores its cue, so neither 0.1 nor 2 reaches the source.
    outer->SetVolume(0.0f);
    outer->StopPlayback();
    play("free");  // on the same source
    ASSERT_EQ(sources(), std::vector{&source});
    EXPECT_EQ(source.volume, 1.0f);
    EXPECT_EQ(source.pitch, 1.0f);
    EXPECT_FALSE(source.group);
}

TEST_F(Cues, FadeInAndOut) {
    describe(R"(<cue name="wind" volume="0.8" fadeInTime="1" fadeOutTime="1"><element sound="long"/></cue>)");
    auto wind = play("wind");
    const AudioSource& source = *sources().at(0);
    EXPECT_EQ(source.volume, 0.0f);
    // Half of the one second of fading gives half of 0.8. After 1.5 s the volume has arrived and
    // stays.
    run(0.5f);
    EXPECT_NEAR(source.volume, 0.4f, 0.03f);
    run(1.0f);
    EXPECT_FLOAT_EQ(source.volume, 0.8f);
    wind->StopPlayback();
    // Three quarters of the fade leave a quarter of 0.8. With 0.3 s more it is over at 1.05 s; had
    // the second stop begun it anew, the sound would still play.
    run(0.75f);
    EXPECT_NEAR(source.volume, 0.2f, 0.03f);
    EXPECT_TRUE(wind->IsPlaying());
    wind->StopPlayback();  // asked again, it doesn't begin again
    run(0.3f);
    EXPECT_FALSE(wind->IsPlaying());

    wind = play("wind");
    run(0.25f);
    // Stopped after a quarter of its fade-in, the sound is at about 0.2. It must fade from there;
    // starting from the full 0.8 would break the limit of 0.25.
    wind->StopPlayback();
    for (int frame = 0; frame < 60 && wind->IsPlaying(); ++frame) {
        EXPECT_LE(source.volume, 0.25f) << "it got louder when it was stopped";
        run(1.0f / 60.0f);
    }
    EXPECT_FALSE(wind->IsPlaying());
}

TEST_F(Cues, FadeFromWhereTheyAreWhileTheGameStandsStill) {
    describe(R"(<cue name="wind" volume="0.1 1" fadeOutTime="1"><element sound="long"/></cue>)");
    // A scale of 0 stops the game's time, so the fade can end only if it goes by real frames.
    TimeScaleFactor pause("pause");
    pause.set(0.0f);
    for (int round = 0; round < 5; ++round) {  // each as loud as it likes
        const auto wind = play("wind");
        const AudioSource& source = *sources().at(0);
        const float loud = source.volume;
        wind->StopPlayback();
        run(0.1f);
        // A tenth of the fade takes a tenth of the volume. The volume is drawn between 0.1 and 1,
        // so the tolerance is a share of it too.
        EXPECT_NEAR(source.volume, 0.9f * loud, 0.03f * loud);
        run(1.0f);
        EXPECT_FALSE(wind->IsPlaying());
    }
}

TEST_F(Cues, LeaveASourceAsLoudAsItWas) {
    describe(R"(<cue name="wind" fadeOutTime="0.5"><element sound="long"/></cue>)");
    SingleAudioSource& radio = SceneObject::create("radio").add<SingleAudioSource>();
    radio.SetVolume(0.6f);
    // The source is the test's own and not one of the pool. The fade takes it down to silence, and
    // the next play must find its 0.6 again.
    ISound::named("wind")->Play(&radio, {})->StopPlayback();
    run(1.0f);
    EXPECT_EQ(heard(), "");
    ISound::named("wind")->Play(&radio, {});
    EXPECT_FLOAT_EQ(radio.Volume(), 0.6f);
}

TEST_F(Cues, FadeWhatIsInsideOfThemInProportion) {
    describe(R"(<cue name="quiet" volume="0.5"><element sound="long"/></cue>
                <cue name="both" volume="0.8" fadeOutTime="1" playbackType="PlayAll">
                  <element sound="long"/><element sound="quiet"/>
                </cue>)");
    const auto both = play("both");
    const AudioSource &own = *sources().at(0), &inner = *sources().at(1);
    EXPECT_FLOAT_EQ(own.volume, 0.8f);
    // The inner cue has 0.5 of the outer 0.8. Halfway through the fade both are halved, to 0.4 and
    // 0.2, so their balance is kept.
    EXPECT_FLOAT_EQ(inner.volume, 0.4f);
    both->StopPlayback();
    run(0.5f);
    EXPECT_NEAR(own.volume, 0.4f, 0.03f);
    EXPECT_NEAR(inner.volume, 0.2f, 0.02f);
}

TEST_F(Cues, ShareAPoolOfSources) {
    Ref<SceneObject> secondPool = SceneObject::create("second pool");
    secondPool->add<AudioManager>();
    EXPECT_FALSE(secondPool) << "the first one stays";

    describe(R"(<cue name="siren" minRepeatTime="0"><element sound="long"/></cue>)");
    const auto first = play("a");
    // With a playing, 31 sirens take the rest of the 32 sources, and b finds none. After 0.6 s a
    // has run out, and b gets the source it had.
    for (int count = 1; count < 32; ++count) play("siren");
    LogCapture log;
    play("b");
    EXPECT_TRUE(log.has("Could not get an audio source from provider"));
    run(0.6f);
    const auto second = play("b");
    EXPECT_THAT(heard(), testing::StartsWith("b "));
    EXPECT_FALSE(first->IsPlaying());
    // The old context must know that its play is over, or it would silence b.
    first->StopPlayback();
    EXPECT_TRUE(second->IsPlaying()) << "the source belongs to another play now";
}

TEST_F(Cues, CanBeMutedAndPaused) {
    describe(R"(<clip name="hum" clip="long" loop="true"/>)");
    SceneObject& radio = SceneObject::create("radio");
    SingleAudioSource& single = radio.add<SingleAudioSource>();
    const auto hum = play("hum"), song = ISound::named("hum")->Play(&single, {});
    const auto mutedSources = [&] { return std::ranges::count_if(sources(), &AudioSource::muted); };

    pool->SetAudioEnabled(false);
    // Started while audio is off, a is muted as well; with the hum and the song that makes three.
    play("a");
    EXPECT_EQ(mutedSources(), 3);
    pool->SetAudioEnabled(true);
    EXPECT_EQ(mutedSources(), 0);

    std::vector<bool> told;
    pool->OnAudioPaused(single, [&](bool paused) { told.push_back(paused); });
    pool->PauseAudio(true);
    EXPECT_EQ(heard(), "");
    run(1.0f);
    const auto later = play("b");
    EXPECT_EQ(heard(), "b") << "not on a source that waits";
    // The pause holds back a, the hum and the song. The hum is stopped during it and may not come
    // back, so the one "long" heard afterwards is the song on the radio. The second that passed
    // used up nothing of a, which lasts only half a second.
    hum->StopPlayback();
    pool->PauseAudio(false);
    EXPECT_EQ(heard(), "a b long") << "but what was stopped meanwhile";
    EXPECT_EQ(told, (std::vector{true, false}));
}

}  // namespace
