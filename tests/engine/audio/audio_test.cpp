/*
 * Checks how sources start, pause, loop, end and report their end, on a clock that is stepped by
 * hand. The fixture records half a second of sound and gives it to a source; the tests then run
 * frames, and count them or read the source's position. No test here opens the speakers, so the
 * timing follows the stepped clock.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Recordings.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

using testing::ElementsAre;

namespace {

constexpr double frame = 1.0 / 60.0;

void runFrame() {
    Time::advance(frame);
    Scene::step();
    // Dead objects go before the audio steps, which therefore has to cope with sources that have
    // just vanished.
    Scene::removeDead();
    Audio::step();
}

void run(int frames) {
    for (int index = 0; index < frames; ++index) runFrame();
}

// Sounds half a second long, and a machine without any sound device.
struct AudioTest : testing::Test {
    AudioTest() {
        recordings.write("Sound/zap", 0.5);
        source = &SceneObject::create("radio").add<AudioSource>();
        source->setClip(AudioClip::load("Sound/zap"));
    }
    ~AudioTest() override {
        Scene::reset();
        Time::reset();
    }

    // The limit keeps a sound that doesn't end from hanging the test; the count of 1000 then fails
    // the comparison.
    int framesUntilSilent() const {
        int frames = 0;
        while (source->isPlaying() && frames < 1000) runFrame(), ++frames;
        return frames;
    }

    // As a member it exists before the constructor writes to it, and its folder is removed only
    // after the destructor has reset the scene.
    Recordings recordings;
    AudioSource* source;
};

TEST_F(AudioTest, AFolderGivesItsClipsInAlphabeticalOrder) {
    recordings.write("Sound/click", 0.1);
    std::ofstream(recordings.folder / "Sound/notes.txt") << "no sound";
    std::vector<std::string> names;
    for (const auto& clip : AudioClip::loadFolder("Sound")) names.push_back(clip->name());
    EXPECT_THAT(names, ElementsAre("click", "zap"));
    // Loading the same path again gives the very same clip, not an equal one.
    EXPECT_EQ(AudioClip::load("Sound/zap"), source->clip());
    EXPECT_EQ(AudioClip::load("Sound/zip"), nullptr);
    EXPECT_DOUBLE_EQ(source->clip()->seconds(), 0.5);
}

TEST_F(AudioTest, PlaysAsLongAsItsClipLasts) {
    constexpr int wholeClip = 31;  // the frame that starts it, and half a second
    const struct {
        const char* what;
        float pitch, delay;
        double from;
        // One frame to start, then 60 for each second that is heard: an octave up halves the clip
        // to 15 + 1, and from 0.4 only 0.1 seconds are left, 6 + 1.
        int frames;
    } cases[] = {{"plain", 1.0f, 0.0f, 0.0, wholeClip},
                 {"an octave up", 2.0f, 0.0f, 0.0, 16},
                 {"later", 1.0f, 0.25f, 0.0, wholeClip + 15},
                 {"wound", 1.0f, 0.0f, 0.4, 7}};
    for (const auto& play : cases) {
        source->pitch = play.pitch;
        source->setPosition(play.from);
        source->play(play.delay);
        EXPECT_EQ(framesUntilSilent(), play.frames) << play.what;
    }
    source->pitch = 1.0f;
    source->play();
    run(20);
    // Starts from the beginning, so the 20 frames already played don't shorten the count.
    source->play();
    EXPECT_EQ(framesUntilSilent(), wholeClip) << "played again meanwhile";
}

TEST_F(AudioTest, APauseKeepsThePlace) {
    source->play();
    run(7);
    source->pause();
    const double place = source->position();
    EXPECT_NEAR(place, 0.1, 1e-6);
    run(100);
    EXPECT_FALSE(source->isPlaying());
    EXPECT_EQ(source->position(), place);
    source->resume();
    // The first frame only starts the sound again, so seven frames add six sixtieths, 0.1 seconds,
    // just as after play().
    run(7);
    EXPECT_NEAR(source->position(), 0.2, 1e-6);
}

TEST_F(AudioTest, LoopsUntilStopped) {
    source->looping = true;
    source->play();
    // The starting frame, five whole rounds of 30 frames, and 6 frames or 0.1 seconds into the
    // sixth.
    run(1 + 30 * 5 + 6);
    EXPECT_TRUE(source->isPlaying());
    EXPECT_NEAR(source->position(), 0.1, 1e-4);
    source->stop();
    EXPECT_FALSE(source->isPlaying());
}

TEST_F(AudioTest, OneShotsOverlapWhatPlays) {
    source->play();
    run(15);
    source->playOneShot();
    run(15);
    source->playOneShot();
    // The last one-shot decides: it began just now and lasts a whole clip, while the others end
    // earlier.
    EXPECT_EQ(framesUntilSilent(), 31);
    source->playOneShot();
    source->stop();
    EXPECT_FALSE(source->isPlaying());
}

TEST_F(AudioTest, SaysOnceThatItIsDone) {
    int calls = 0;
    const auto count = [&] { ++calls; };
    SceneObject& listener = SceneObject::create("listener");
    source->play();
    source->whenDone(listener.add<AudioSource>(), count);
    run(30);
    EXPECT_EQ(calls, 0);
    run(30);
    EXPECT_EQ(calls, 1);

    source->play();
    source->whenDone(*listener.get<AudioSource>(), count);
    run(5);
    listener.destroy();
    run(60);
    EXPECT_EQ(calls, 1) << "nobody is left to be told";

    AudioSource& other = SceneObject::create("other").add<AudioSource>();
    // Neither source is playing now, so both calls are due at once, and the first must not leave
    // the second to a destroyed object.
    source->whenDone(*source, [&] { other.object().destroy(); });
    other.whenDone(other, count);
    run(2);
    EXPECT_EQ(calls, 1) << "the first to be told destroyed the second";
}

TEST_F(AudioTest, AHiddenOrDestroyedSourceFallsSilent) {
    source->looping = true;
    source->play();
    source->object().setActive(false);
    EXPECT_FALSE(source->isPlaying());
    source->object().setActive(true);
    source->play();
    source->object().destroy();
    // Nothing is compared here or at the end: the frames only have to run through after a source
    // was destroyed while it had something to play.
    run(2);

    SceneObject& hidden = SceneObject::create("hidden");
    hidden.setActive(false);
    hidden.add<AudioSource>().playOneShot(AudioClip::load("Sound/zap"));
    hidden.destroy();
    run(2);
}

}  // namespace
