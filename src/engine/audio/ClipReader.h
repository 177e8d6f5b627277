// Reads the samples of a recording from its file, front to back and round again.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>

class ClipReader {
public:
    explicit ClipReader(const std::filesystem::path& file);  // has no samples if the file is no recording

    int64_t sampleCount() const { return samples; }  // of one channel
    int samplesPerSecond() const { return rate; }
    int channels() const { return channelCount; }

    void wind(int64_t sample);
    // Fills what it can, channels side by side; returns how many samples there were. Less than asked: the end.
    int64_t read(std::span<int16_t> target, bool looping = false);

private:
    struct Close {
        void operator()(void* handle) const;
    };

    std::unique_ptr<void, Close> handle;
    int64_t samples = 0;
    int rate = 1;
    int channelCount = 1;
};
