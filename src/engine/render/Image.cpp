/*
 * Reads PNG files into rows of RGBA bytes, writes them, and flips them. Reading starts with the
 * header, which gives the size or rejects the file; then the commonest layout goes through a quick
 * path of gathering chunks, unpacking them with libdeflate and undoing the row filters, while
 * other layouts go to libpng. Whatever fails on the way gives an empty result, not a partial
 * picture.
 */
#include "engine/render/Image.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <libdeflate.h>
#include <memory>
#include <png.h>
#include <span>

#include "engine/resources/Resources.h"

namespace {

using Bytes = std::span<const uint8_t>;

constexpr std::array<uint8_t, 8> signature = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
// 8 bytes of signature, then 4 of length, 4 of type, 13 of data and 4 of checksum: 33.
constexpr size_t headerEnd = 33;    // the signature and the first chunk
constexpr int largestSide = 16384;  // pixels; more than any device takes

// PNG stores the highest byte first: 00 00 08 00 is 2048. The caller makes sure that four bytes
// are there.
uint32_t numberAt(Bytes bytes, size_t place) {
    return uint32_t{bytes[place]} << 24 | uint32_t{bytes[place + 1]} << 16 | uint32_t{bytes[place + 2]} << 8 |
           bytes[place + 3];
}

std::optional<Image> sizeOf(Bytes file) {
    if (file.size() < headerEnd || std::memcmp(file.data(), signature.data(), signature.size()) != 0)
        return std::nullopt;
    // The first chunk's data begin after 8 bytes of signature, 4 of length and 4 of type, thus at
    // 16.
    const uint32_t width = numberAt(file, 16), height = numberAt(file, 20);
    // Compared while unsigned: a huge value can't slip through as a negative int. At the limit the
    // pixels take 16384 * 16384 * 4 bytes, which is 1 GiB.
    if (width == 0 || height == 0 || width > largestSide || height > largestSide) return std::nullopt;
    return Image{.width = static_cast<int>(width), .height = static_cast<int>(height), .pixels = {}};
}

// Eight bits a channel with alpha, not interlaced: all that the baker writes.
bool isPlain(Bytes file) { return file[24] == 8 && file[25] == PNG_COLOR_TYPE_RGBA && file[28] == 0; }

// Joins the data of the IDAT chunks, since one compressed stream may be cut between them at any
// byte. Other chunks are stepped over and checksums aren't compared.
std::vector<uint8_t> packedPixels(Bytes file) {
    std::vector<uint8_t> packed;
    packed.reserve(file.size());
    // The 12 bytes around a chunk's data are length, type and checksum. An empty chunk still moves
    // the place on by 12, so the loop ends.
    for (size_t place = signature.size(); place + 12 <= file.size();) {
        const size_t length = numberAt(file, place);
        // The loop's condition keeps this subtraction from wrapping below zero. A chunk that
        // claims more than is left ends the walk.
        if (length > file.size() - place - 12) break;
        if (std::memcmp(&file[place + 4], "IDAT", 4) == 0)
            packed.insert(packed.end(), file.begin() + place + 8, file.begin() + place + 8 + length);
        place += length + 12;
    }
    return packed;
}

// Picks the neighbour closest to left + above - corner. With left 10, above 20 and corner 12 that
// is 18; the distances are 8, 2 and 6, so above wins. On a tie left goes before above and above
// before corner, an order that the format prescribes.
int nearestOf(int left, int above, int corner) {
    const int toLeft = std::abs(above - corner), toAbove = std::abs(left - corner);
    const int toCorner = std::abs(left + above - 2 * corner);
    if (toLeft <= toAbove && toLeft <= toCorner) return left;
    return toAbove <= toCorner ? above : corner;
}

// A row is stored as differences from what lies left of and above each byte; the filter tells from which.
bool restoreRow(int filter, const uint8_t* stored, const uint8_t* above, uint8_t* row, size_t length) {
    // Left means the same channel of the pixel before, four bytes back. The first pixel has none,
    // and its left counts as zero.
    constexpr size_t pixel = 4;
    switch (filter) {
        case PNG_FILTER_VALUE_NONE: std::memcpy(row, stored, length); return true;
        case PNG_FILTER_VALUE_SUB:
            std::memcpy(row, stored, pixel);
            for (size_t i = pixel; i < length; ++i) row[i] = static_cast<uint8_t>(stored[i] + row[i - pixel]);
            return true;
        case PNG_FILTER_VALUE_UP:
            for (size_t i = 0; i < length; ++i) row[i] = static_cast<uint8_t>(stored[i] + above[i]);
            return true;
        case PNG_FILTER_VALUE_AVG:
            for (size_t i = 0; i < pixel; ++i) row[i] = static_cast<uint8_t>(stored[i] + above[i] / 2);
            // The sum is an int and doesn't wrap: 200 and 100 average to 150, and a stored 10
            // makes 160.
            for (size_t i = pixel; i < length; ++i)
                row[i] = static_cast<uint8_t>(stored[i] + (row[i - pixel] + above[i]) / 2);
            return true;
        case PNG_FILTER_VALUE_PAETH: {
            std::array<int, pixel> left{}, corner{};
            for (size_t start = 0; start < length; start += pixel) {
                for (size_t channel = 0; channel < pixel; ++channel) {
                    const int up = above[start + channel];
                    const int nearest = nearestOf(left[channel], up, corner[channel]);
                    // The old corner was used just above; only now may this pixel's upper
                    // neighbour become the corner for the next one.
                    corner[channel] = up;
                    // Sums wrap at 256, as the filters want: 250 + 10 becomes 4.
                    left[channel] = (stored[start + channel] + nearest) & 0xff;
                    row[start + channel] = static_cast<uint8_t>(left[channel]);
                }
            }
            return true;
        }
        default: return false;
    }
}

// Sheets of 2048 x 2048 pixels load while the player waits: this is twice as fast as the general reader below.
std::optional<Image> readPlain(Bytes file, Image image) {
    const size_t length = static_cast<size_t>(image.width) * 4, height = static_cast<size_t>(image.height);
    const std::vector<uint8_t> packed = packedPixels(file);
    // Rows are restored where they were unpacked, for a level's painting has 36 MB: each moves up by the bytes that
    // told the filters of those before it.
    image.pixels.resize((length + 1) * height);
    const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> unpacker(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    // With null for the actual size, libdeflate fails unless the output is filled exactly, so too
    // short a stream is refused as well.
    if (libdeflate_zlib_decompress(unpacker.get(), packed.data(), packed.size(), image.pixels.data(),
                                   image.pixels.size(), nullptr) != LIBDEFLATE_SUCCESS)
        return std::nullopt;

    // The format treats the row above the first one as zeros.
    const std::vector<uint8_t> nothing(length);
    std::vector<uint8_t> stored(length + 1);
    const uint8_t* above = nothing.data();
    for (size_t y = 0; y < height; ++y) {
        // Source and target overlap: at 8 bytes a row, row 1 is stored at 9 to 17 and goes to 8 to
        // 15. The copy keeps them apart, as memcpy in restoreRow() demands.
        std::copy_n(&image.pixels[stored.size() * y], stored.size(), stored.begin());
        uint8_t* restored = &image.pixels[length * y];
        if (!restoreRow(stored[0], &stored[1], above, restored, length)) return std::nullopt;
        above = restored;
    }
    // Cuts off the leftover of one filter byte for each row.
    image.pixels.resize(length * height);
    return image;
}

std::optional<Image> readAny(Bytes file, Image image) {
    png_image reader{};
    reader.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&reader, file.data(), file.size())) return std::nullopt;
    // Set after the call above, which fills in the file's own format; libpng then converts to this
    // one.
    reader.format = PNG_FORMAT_RGBA;
    image.pixels.resize(PNG_IMAGE_SIZE(reader));
    if (!png_image_finish_read(&reader, nullptr, image.pixels.data(), 0, nullptr)) return std::nullopt;
    return image;
}

}  // namespace

std::optional<Image> readPng(const std::filesystem::path& path) {
    const std::optional<std::vector<std::byte>> content = Resources::bytes(path);
    return content ? readPng(*content) : std::nullopt;
}

std::optional<Image> readPng(std::span<const std::byte> content) {
    const Bytes file(reinterpret_cast<const uint8_t*>(content.data()), content.size());
    std::optional<Image> image = sizeOf(file);
    if (!image) return std::nullopt;
    // isPlain() reads up to byte 28, which sizeOf() has made sure of by asking for 33.
    return isPlain(file) ? readPlain(file, std::move(*image)) : readAny(file, std::move(*image));
}

std::optional<Image> readPngSize(const std::filesystem::path& path) {
    std::array<uint8_t, headerEnd> header{};
    std::ifstream stream(path, std::ios::binary);
    // A file shorter than the header fails here.
    if (!stream.read(reinterpret_cast<char*>(header.data()), header.size())) return std::nullopt;
    return sizeOf(header);
}

bool writePng(const std::filesystem::path& file, const Image& image) {
    png_image writer{};
    writer.version = PNG_IMAGE_VERSION;
    writer.width = static_cast<png_uint_32>(image.width);
    writer.height = static_cast<png_uint_32>(image.height);
    writer.format = PNG_FORMAT_RGBA;
    // libpng isn't told the buffer's length, so a size that doesn't fit the picture is refused
    // before it reads.
    return image.pixels.size() == PNG_IMAGE_SIZE(writer) &&
           png_image_write_to_file(&writer, file.c_str(), 0, image.pixels.data(), 0, nullptr) != 0;
}

Image turnedOver(Image image) {
    const std::ptrdiff_t row = std::ptrdiff_t{image.width} * 4;
    auto upper = image.pixels.begin(), lower = image.pixels.end() - row;
    // Swaps rows from both ends inwards. Of three rows the first and last change places and the
    // middle one stays.
    for (; upper < lower; upper += row, lower -= row) std::swap_ranges(upper, upper + row, lower);
    return image;
}
