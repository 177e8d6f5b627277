// What really comes out of the speakers: the sound library writes it to a file instead.
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <gtest/gtest.h>
#include <thread>

#include "Recordings.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/ClipReader.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

namespace {

constexpr int rate = 44100;

struct Ears {
    double left = 0, right = 0;
};

// How loud a tone is, in a quarter of a second.
Ears hear(const int16_t* samples, double frequency) {
    const auto side = [&](int first) {
        double real = 0, imaginary = 0;
        for (int index = 0; index < rate / 4; ++index) {
            const double angle = 2 * std::numbers::pi * frequency * index / rate;
            real += samples[index * 2 + first] * std::cos(angle);
            imaginary += samples[index * 2 + first] * std::sin(angle);
        }
        return std::hypot(real, imaginary) / (rate / 4);
    };
    return {side(0), side(1)};
}

// Everything sounds at once, each source with a tone of its own: so it doesn't matter how busy the machine is.
TEST(Speakers, PlayWhatTheSourcesSay) {
    const Recordings recordings;
    const std::filesystem::path mixed = recordings.folder / "mixed.wav", settings = recordings.folder / "settings";
    std::ofstream(settings) << "channels=stereo\nfrequency=" << rate
                            << "\nsample-type=int16\n[wave]\nfile=" << mixed.string() << '\n';
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);
    Audio::open();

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
    halfWay.object().setPosition({-50.5f, 0.0f, 0.0f});
    AudioSource& tooFar = play(1000);
    tooFar.spatialBlend = 1.0f;
    tooFar.object().setPosition({150.0f, 0.0f, 0.0f});
    play(1200).muted = true;
    AudioSource& inQuietGroup = play(200);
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
    log.clear();
    const size_t enough = std::filesystem::file_size(mixed) + rate * 2 * sizeof(int16_t);  // one more second
    for (int frame = 0; frame < 1000 && std::filesystem::file_size(mixed) < enough; ++frame) {
        Time::advance(0.01);
        Audio::step();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(log.messages().empty());
    Scene::reset();
    Audio::close();
    Time::reset();

    ClipReader reader(mixed);
    ASSERT_EQ(reader.channels(), 2);
    std::vector<int16_t> samples(static_cast<size_t>(reader.sampleCount() * 2));
    reader.read(samples);
    const auto start = std::ranges::find_if(samples, [](int16_t sample) { return sample > 500; }) - samples.begin();
    const size_t from = static_cast<size_t>(start) / 2 * 2 + rate / 10 * 2;  // after they have faded in
    ASSERT_LT(from + rate / 2, samples.size());
    const auto tone = [&](double frequency) { return hear(samples.data() + from, frequency); };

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

TEST(ClipReader, EndsWhenItsFileIsEmptiedWhileItLoops) {
    const Recordings recordings;
    recordings.write("tune", 1.0);
    const std::filesystem::path file = recordings.folder / "tune.wav";
    ClipReader reader(file);
    std::vector<int16_t> samples(12000);  // more than there are
    EXPECT_EQ(reader.read(samples, true), 12000);
    std::filesystem::resize_file(file, 0);
    EXPECT_LT(reader.read(samples, true), 12000);
}

}  // namespace
