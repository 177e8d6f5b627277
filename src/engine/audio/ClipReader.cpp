#include "engine/audio/ClipReader.h"

#include <sndfile.h>

namespace {

SNDFILE* sound(void* handle) { return static_cast<SNDFILE*>(handle); }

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
    const int64_t wanted = std::ssize(target) / channelCount;
    int64_t done = 0;
    for (bool isAtStart = false; handle && done < wanted; isAtStart = true) {
        const int64_t got = sf_readf_short(sound(handle.get()), target.data() + done * channelCount, wanted - done);
        done += got;
        if (!looping || (isAtStart && got == 0)) break;  // the file may have been emptied since it was opened
        if (done < wanted) wind(0);
    }
    return done;
}
