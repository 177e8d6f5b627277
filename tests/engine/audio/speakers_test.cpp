// What really comes out of the speakers: the sound library writes it to a file instead.
#include <chrono>
#include <cstdlib>
#include <gtest/gtest.h>
#include <thread>

#include "Recordings.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/ClipReader.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

namespace {

struct Loudness {
    double left = 0, right = 0;  // mean of the squares
};

Loudness measure(const std::vector<int16_t>& samples, int rate, double from, double to) {
    Loudness sum;
    const auto first = static_cast<size_t>(from * rate), last = static_cast<size_t>(to * rate);
    for (size_t index = first; index < last && index * 2 + 1 < samples.size(); ++index) {
        sum.left += std::pow(samples[index * 2], 2);
        sum.right += std::pow(samples[index * 2 + 1], 2);
    }
    return {sum.left / static_cast<double>(last - first), sum.right / static_cast<double>(last - first)};
}

TEST(Speakers, PlayWhatTheSourcesSay) {
    const Recordings recordings;
    recordings.write("tone", 5.0);
    const std::filesystem::path mixed = recordings.folder / "mixed.wav", settings = recordings.folder / "settings";
    std::ofstream(settings) << "channels=stereo\nfrequency=44100\nsample-type=int16\n[wave]\nfile=" << mixed.string()
                            << '\n';
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);

    Audio::open();
    AudioSource& source = SceneObject::create("radio").add<AudioSource>();
    source.setClip(AudioClip::load("tone"));
    const auto run = [&](std::chrono::milliseconds time) {
        const auto end = std::chrono::steady_clock::now() + time;
        while (std::chrono::steady_clock::now() < end) {
            Time::advance(0.01);
            Audio::step();
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    };
    source.pan = -1.0f;
    source.play();
    run(std::chrono::milliseconds(300));
    source.pan = 1.0f;
    run(std::chrono::milliseconds(300));
    source.stop();
    run(std::chrono::milliseconds(300));
    Scene::reset();
    Audio::close();
    Time::reset();

    ClipReader reader(mixed);
    ASSERT_GT(reader.sampleCount(), 0);
    ASSERT_EQ(reader.channels(), 2);
    std::vector<int16_t> samples(static_cast<size_t>(reader.sampleCount() * 2));
    reader.read(samples);
    const int rate = reader.samplesPerSecond();
    const Loudness left = measure(samples, rate, 0.1, 0.25), right = measure(samples, rate, 0.4, 0.55);
    const double end = static_cast<double>(reader.sampleCount()) / rate;
    EXPECT_GT(left.left, 1e6);
    EXPECT_GT(left.left, 30 * left.right);
    EXPECT_GT(right.right, 1e6);
    EXPECT_GT(right.right, 30 * right.left);
    EXPECT_LT(measure(samples, rate, end - 0.1, end).right, 1.0);
}

}  // namespace
