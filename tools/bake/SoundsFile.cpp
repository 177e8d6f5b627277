/*
 * Turns samples into the bytes of a WAV or Ogg Vorbis file in memory, then writes them out in one
 * go. Both writers share one encoder, which feeds 16-bit samples to libsndfile through callbacks
 * on a growing string. An Ogg file takes one more step: the number on its pages is replaced by a
 * fixed one and their checksums are worked out again, so that number does not differ from run to
 * run.
 */
#include "SoundsFile.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <sndfile.h>

namespace bake {
namespace {

// A file in memory, as the sound library sees one.
struct Memory {
    std::string bytes;
    sf_count_t at = 0;

    static Memory& of(void* data) { return *static_cast<Memory*>(data); }
    static sf_count_t size(void* data) { return std::ssize(of(data).bytes); }
    static sf_count_t tell(void* data) { return of(data).at; }
    static sf_count_t seek(sf_count_t offset, int whence, void* data) {
        const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? tell(data) : size(data);
        return of(data).at = from + offset;
    }
    static sf_count_t read(void* target, sf_count_t count, void* data) {
        count = std::clamp<sf_count_t>(size(data) - tell(data), 0, count);
        std::memcpy(target, of(data).bytes.data() + tell(data), static_cast<size_t>(count));
        of(data).at += count;
        return count;
    }
    static sf_count_t write(const void* source, sf_count_t count, void* data) {
        Memory& memory = of(data);
        const auto end = static_cast<size_t>(memory.at + count);
        if (memory.bytes.size() < end) memory.bytes.resize(end);
        std::memcpy(memory.bytes.data() + memory.at, source, static_cast<size_t>(count));
        memory.at += count;
        return count;
    }
};

std::string encode(const std::vector<const Signal*>& sides, int rate, int format, double quality) {
    Memory memory;
    SF_VIRTUAL_IO access{Memory::size, Memory::seek, Memory::read, Memory::write, Memory::tell};
    SF_INFO info{.samplerate = rate, .channels = static_cast<int>(sides.size()), .format = format};
    SNDFILE* file = sf_open_virtual(&access, SFM_WRITE, &info, &memory);
    if (!file) throw std::runtime_error(std::string("the sound library says: ") + sf_strerror(nullptr));
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);

    // The first side sets the length for all, so there must be at least one, and the others must
    // be as long. Samples of one moment lie side by side: with two sides, sample 3 of the second
    // goes to 3 * 2 + 1 = 7.
    std::vector<int16_t> together(sides.size() * sides[0]->size());
    for (size_t side = 0; side < sides.size(); ++side)
        for (size_t index = 0; index < sides[side]->size(); ++index) {
            // Without the limit, 1.5 would become 49151, which does not fit into 16 bits.
            const float sample = std::clamp((*sides[side])[index], -1.0f, 1.0f);
            together[index * sides.size() + side] = static_cast<int16_t>(std::lround(sample * 32767.0f));
        }
    // In pieces: the encoder keeps a whole call's samples on the stack.
    constexpr size_t piece = 4096;
    for (size_t from = 0; from < sides[0]->size(); from += piece) {
        const size_t count = std::min(piece, sides[0]->size() - from);
        sf_writef_short(file, together.data() + from * sides.size(), static_cast<sf_count_t>(count));
    }
    // Closing writes what the encoder still holds, so the bytes are complete only after it.
    sf_close(file);
    return std::move(memory.bytes);
}

uint32_t pageChecksum(std::string_view page) {
    // Ogg starts at zero, takes the highest bit first and inverts nothing at the end, unlike the
    // CRC-32 of zip files. A single byte 1 moves up to the top bit in seven rounds, and the eighth
    // leaves 0x04c11db7.
    uint32_t checksum = 0;
    for (const char byte : page) {
        checksum ^= static_cast<uint32_t>(static_cast<unsigned char>(byte)) << 24;
        for (int bit = 0; bit < 8; ++bit) checksum = checksum << 1 ^ (checksum & 0x80000000u ? 0x04c11db7u : 0u);
    }
    return checksum;
}

// Every Ogg file gets a random number, which stands on each of its pages. Ours is always the same.
void renumber(std::string& file) {
    constexpr size_t numberAt = 14, checksumAt = 22, segmentsAt = 26, segmentSizesAt = 27;
    const auto put = [&](size_t at, uint32_t value) { std::memcpy(file.data() + at, &value, sizeof value); };
    for (size_t page = 0; page + segmentSizesAt < file.size();) {
        const auto segments = static_cast<unsigned char>(file[page + segmentsAt]);
        size_t size = segmentSizesAt + segments;
        // The table gives the sizes of the pieces of the body: two entries of 255 and 10 make a
        // page of 27 + 2 + 265 = 294 bytes.
        for (size_t index = 0; index < segments; ++index)
            size += static_cast<unsigned char>(file[page + segmentSizesAt + index]);
        put(page + numberAt, 1);
        // The checksum covers the whole page, with zero in its own field and the new number in
        // place, so both must be set before it is worked out.
        put(page + checksumAt, 0);
        put(page + checksumAt, pageChecksum(std::string_view(file).substr(page, size)));
        page += size;
    }
}

}  // namespace

void writeWave(const Path& file, const Signal& signal, int rate) {
    writeFile(file, encode({&signal}, rate, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0));
}

void writeOgg(const Path& file, const std::vector<Signal>& sides, float quality, int rate) {
    std::vector<const Signal*> pointers;
    for (const Signal& side : sides) pointers.push_back(&side);
    std::string bytes = encode(pointers, rate, SF_FORMAT_OGG | SF_FORMAT_VORBIS, quality);
    renumber(bytes);
    writeFile(file, bytes);
}

}  // namespace bake
