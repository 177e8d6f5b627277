#include "engine/audio/ClipReader.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <sndfile.h>

namespace {

SNDFILE* sound(void* handle) { return static_cast<SNDFILE*>(handle); }

// Compressed recordings reach a little beyond full scale. Held back here, a peak is only flat; the sound library's own
// whole numbers would turn it over.
int16_t toWhole(float sample) {
    return static_cast<int16_t>(std::lrint(std::clamp(sample * 32768.0f, -32768.0f, 32767.0f)));
}

}  // namespace

void ClipReader::Close::operator()(void* handle) const { sf_close(sound(handle)); }

ClipReader::ClipReader(const std::filesystem::path& file) {
    SF_INFO info{};
    handle.reset(sf_open(file.c_str(), SFM_READ, &info));
    if (!handle || info.samplerate <= 0 || info.channels < 1 || info.channels > 2) return;
    samples = info.frames;
    rate = info.samplerate;
    channelCount = info.channels;
}

void ClipReader::wind(int64_t sample) {
    if (handle) sf_seek(sound(handle.get()), sample, SF_SEEK_SET);
}

int64_t ClipReader::read(std::span<int16_t> target, bool looping) {
    std::array<float, 4096> piece;
    const int64_t wanted = std::ssize(target) / channelCount;
    int64_t done = 0;
    for (bool isAtStart = false; handle && done < wanted;) {
        const int64_t asked = std::min(wanted - done, std::ssize(piece) / channelCount);
        const int64_t got = sf_readf_float(sound(handle.get()), piece.data(), asked);
        std::transform(piece.data(), piece.data() + got * channelCount, target.data() + done * channelCount, toWhole);
        done += got;
        if (got == asked) continue;
        if (!looping || (isAtStart && got == 0)) break;  // the file may have been emptied since it was opened
        wind(0);
        isAtStart = true;
    }
    return done;
}
