// Hears what really comes out of the speakers: the sound library writes it to a file instead. It asks for the file's
// name only once, so a test program can have one microphone.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "Recordings.h"
#include "engine/audio/Audio.h"
#include "engine/audio/ClipReader.h"

class Microphone {
public:
    explicit Microphone(const Recordings& recordings) : file(recordings.folder / "heard.wav") {
        const std::filesystem::path settings = recordings.folder / "settings";
        std::ofstream(settings) << "channels=stereo\nfrequency=" << rate
                                << "\nsample-type=int16\n[wave]\nfile=" << file.string() << '\n';
        setenv("ALSOFT_CONF", settings.c_str(), 1);
        setenv("ALSOFT_DRIVERS", "wave", 1);
        Audio::open();
    }

    // One more second by the machine's clock, with a frame now and then; after it the speakers are closed.
    void listen(const auto& runFrame) {
        const size_t enough = std::filesystem::file_size(file) + rate * 2 * sizeof(int16_t);
        for (int frame = 0; frame < 1000 && std::filesystem::file_size(file) < enough; ++frame) {
            runFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        Audio::close();

        ClipReader reader(file);
        samples.resize(static_cast<size_t>(reader.sampleCount() * 2));
        reader.read(samples);
        const auto loud = std::ranges::find_if(samples, [](int16_t sample) { return sample > 500; });
        start = static_cast<size_t>(loud - samples.begin()) / 2 * 2 + rate / 10 * 2;  // after it has faded in
    }

    struct Ears {
        double left = 0, right = 0;
    };
    // How loud a tone is, in a quarter of a second. Nothing if there was nothing to hear.
    Ears tone(double frequency) const {
        if (start + rate / 2 > samples.size()) return {};
        const auto side = [&](size_t first) {
            double real = 0, imaginary = 0;
            for (size_t index = 0; index < rate / 4; ++index) {
                const double angle = 2 * std::numbers::pi * frequency * static_cast<double>(index) / rate;
                real += samples[start + index * 2 + first] * std::cos(angle);
                imaginary += samples[start + index * 2 + first] * std::sin(angle);
            }
            return std::hypot(real, imaginary) / (rate / 4);
        };
        return {side(0), side(1)};
    }

private:
    static constexpr size_t rate = 44100;

    std::filesystem::path file;
    std::vector<int16_t> samples;  // both sides by turns
    size_t start = 0;
};
