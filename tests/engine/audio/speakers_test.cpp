/*
 * Plays tones through the sound library and measures them in the file that the microphone records,
 * then tests the clip reader by itself. In the first test the sources are all set up before the
 * first audio step, and the tones are measured after the speakers are closed. A tone is told from
 * the others by its frequency, so one recording answers for every source.
 */
#include <gtest/gtest.h>

#include "Microphone.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/ClipReader.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

namespace {

// Everything sounds at once, each source with a tone of its own: so it doesn't matter how busy the machine is.
TEST(Speakers, PlayWhatTheSourcesSay) {
    const Recordings recordings;
    Microphone microphone(recordings);

    // The frequencies are multiples of 200, so each tone makes whole cycles in the measured
    // quarter of a second (400 makes 100) and doesn't leak into the measurement of another.
    const auto play = [&](int frequency) -> AudioSource& {
        const std::string name = std::to_string(frequency);
        recordings.write(name, 20.0, frequency);
        AudioSource& source = SceneObject::create(name).add<AudioSource>();
        source.setClip(AudioClip::load(name));
        source.volume = 0.3f;
        source.maxDistance = 100.0f;
        source.rolloff = Rolloff::Linear;
        source.play();
        return source;
    };
    play(400).pan = -1.0f;
    play(600).pan = 1.0f;
    AudioSource& halfWay = play(800);
    halfWay.spatialBlend = 1.0f;
    // At 50.5 of 100, linear rolloff leaves about half the volume, and the place on the left
    // leaves the right side nearly silent.
    halfWay.object().setPosition({-50.5f, 0.0f, 0.0f});
    AudioSource& tooFar = play(1000);
    tooFar.spatialBlend = 1.0f;
    tooFar.object().setPosition({150.0f, 0.0f, 0.0f});
    play(1200).muted = true;
    AudioSource& inQuietGroup = play(200);
    // Panned like the tone of 400, so that the two left sides differ by the group's volume alone.
    inQuietGroup.pan = -1.0f;
    inQuietGroup.group = std::make_shared<AudioGroup>(AudioGroup{.volume = 0.5f});
    AudioSource& unloaded = play(1400);
    unloaded.looping = true;
    unloaded.clip()->unloadData();

    recordings.write("music", 20.0, 1600.0);
    const std::filesystem::path music = recordings.folder / "music.ogg";
    std::filesystem::rename(recordings.folder / "music.wav", music);  // as if it were streamed
    AudioSource& emptied = SceneObject::create("music").add<AudioSource>();
    emptied.setClip(AudioClip::load("music"));
    emptied.looping = true;
    emptied.play();
    std::filesystem::resize_file(music, 0);

    LogCapture log;
    Audio::step();
    EXPECT_TRUE(log.has("music.ogg can't be read any more"));
    // The error has been seen once; from here on the log must stay empty, so it may not come again
    // with each step.
    log.clear();
    microphone.listen([] {
        Time::advance(0.01);
        Audio::step();
    });
    EXPECT_TRUE(log.messages().empty());
    Scene::reset();
    Time::reset();

    const auto tone = [&](double frequency) { return microphone.tone(frequency); };
    // This tone is the measure for the others, which are compared as ratios.
    EXPECT_GT(tone(400).left, 500);
    EXPECT_LT(tone(400).right, 0.1 * tone(400).left);
    EXPECT_LT(tone(600).left, 0.1 * tone(600).right);
    EXPECT_NEAR(tone(600).right / tone(400).left, 1.0, 0.05);
    EXPECT_NEAR(tone(800).left / tone(400).left, 0.5, 0.05);
    EXPECT_LT(tone(800).right, 0.1 * tone(800).left);
    EXPECT_NEAR(tone(200).left / tone(400).left, 0.5, 0.05);
    for (const double silent : {1000.0, 1200.0, 1400.0, 1600.0})
        EXPECT_LT(tone(silent).left + tone(silent).right, 0.05 * tone(400).left) << silent;
}

TEST(ClipReader, HoldsBackPeaksBeyondFullScale) {
    const Recordings recordings;
    recordings.write("loud", 1.0, 50.0, 1.2);
    ClipReader reader(recordings.folder / "loud.wav");
    std::vector<int16_t> samples(8000);
    ASSERT_EQ(reader.read(samples), 8000);
    // At 50 Hz and 8000 samples a second, a peak of 1.2 changes by at most about 1544 from one
    // sample to the next. A value that wrapped around at full scale would jump by some 65000.
    for (size_t index = 1; index < samples.size(); ++index)
        ASSERT_LT(std::abs(samples[index] - samples[index - 1]), 2000) << "a crack at " << index;
    EXPECT_EQ(std::ranges::max(samples), 32767);
}

TEST(ClipReader, EndsWhenItsFileIsEmptiedWhileItLoops) {
    const Recordings recordings;
    recordings.write("tune", 1.0);
    const std::filesystem::path file = recordings.folder / "tune.wav";
    ClipReader reader(file);
    std::vector<int16_t> samples(12000);  // more than there are
    // The tune has 8000 samples, so the reader goes back to the beginning once and stops 4000 into
    // the second round.
    EXPECT_EQ(reader.read(samples, true), 12000);
    std::filesystem::resize_file(file, 0);
    // With nothing left to go back to, the read has to come up short instead of looping for ever.
    EXPECT_LT(reader.read(samples, true), 12000);
}

}  // namespace
