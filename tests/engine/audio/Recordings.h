// A content folder of its own for one test, with recordings made on the spot.
#pragma once

#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <string>
#include <unistd.h>
#include <vector>

#include "engine/resources/Resources.h"

// Owns its folder, which lives exactly as long as this object. Whatever still needs the files has
// to be finished before it goes.
class Recordings {
public:
    Recordings() {
        std::string pattern = std::filesystem::temp_directory_path() / "recordings-XXXXXX";
        // The X's are replaced in place, so mkdtemp needs a string that it may write to.
        folder = mkdtemp(pattern.data());
        Resources::setFolder(folder);
    }
    // A copy would delete the same folder while the other still uses it.
    Recordings(const Recordings&) = delete;
    ~Recordings() { std::filesystem::remove_all(folder); }

    // A steady tone, in mono. As floats, which may go beyond full scale.
    void write(const std::string& path, double seconds, double frequency = 440.0, double level = 0.5) const {
        constexpr int rate = 8000;
        std::vector<float> samples(static_cast<size_t>(std::lround(seconds * rate)));
        for (size_t index = 0; index < samples.size(); ++index) {
            const double time = static_cast<double>(index) / rate;
            samples[index] = static_cast<float>(level * std::sin(2 * std::numbers::pi * frequency * time));
        }
        const std::filesystem::path file = folder / (path + ".wav");
        std::filesystem::create_directories(file.parent_path());
        std::ofstream stream(file, std::ios::binary);
        // Writes the bytes as they lie in memory: the value's type sets its width in the file, and
        // the machine has to be little-endian, as WAV is.
        const auto number = [&](auto value) { stream.write(reinterpret_cast<const char*>(&value), sizeof value); };
        const auto size = static_cast<uint32_t>(samples.size() * sizeof(float));
        stream << "RIFF";
        // The size of what follows this field. Half a second is 4000 samples or 16000 bytes, which
        // gives 16036.
        number(36 + size);
        stream << "WAVEfmt ";
        // Format 3 means floating point, here with one channel.
        number(uint32_t{16}), number(uint16_t{3}), number(uint16_t{1});
        number(uint32_t{rate}), number(uint32_t{rate * 4}), number(uint16_t{4}), number(uint16_t{32});
        stream << "data";
        number(size);
        stream.write(reinterpret_cast<const char*>(samples.data()), size);
    }

    std::filesystem::path folder;
};
