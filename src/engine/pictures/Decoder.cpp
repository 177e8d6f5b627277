#include "engine/pictures/Decoder.h"

#include <SDL_image.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <memory>

namespace {

using Bytes = std::span<const std::byte>;

struct Header {
    bool isPng;
    int width, height;
};

int wordAt(Bytes file, size_t place) {
    return place + 2 > file.size() ? 0 : std::to_integer<int>(file[place]) << 8 | std::to_integer<int>(file[place + 1]);
}

std::optional<Header> pngHeader(Bytes file) {
    constexpr std::array<uint8_t, 8> signature = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
    constexpr size_t headerEnd = 26;
    if (file.size() < headerEnd || std::memcmp(file.data(), signature.data(), signature.size()) != 0)
        return std::nullopt;
    if (wordAt(file, 16) != 0 || wordAt(file, 20) != 0) return std::nullopt;  // more than 65,535 pixels
    return Header{true, wordAt(file, 18), wordAt(file, 22)};
}

// Segments, each with a mark and its length, until the one that tells how the picture is coded.
std::optional<Header> jpegHeader(Bytes file) {
    constexpr int start = 0xffd8, firstFrame = 0xffc0, lastFrame = 0xffcf;
    if (wordAt(file, 0) != start) return std::nullopt;
    for (size_t place = 2; place + 9 <= file.size();) {
        const int mark = wordAt(file, place);
        const bool isTable = mark == 0xffc4 || mark == 0xffc8 || mark == 0xffcc;
        if (mark >= firstFrame && mark <= lastFrame && !isTable)
            return Header{false, wordAt(file, place + 7), wordAt(file, place + 5)};
        if (mark == 0xffff)
            ++place;  // padding
        else if (mark < 0xff01)
            return std::nullopt;
        else
            place += 2 + static_cast<size_t>(wordAt(file, place + 2));
    }
    return std::nullopt;
}

// A picture may come in layers, each over all of it. A small file can hold so many that a device would unpack for days.
bool hasEndlessLayers(Bytes file) {
    constexpr int layerStart = 0xffda, most = 64;
    int layers = 0;
    for (size_t place = 0; place + 2 <= file.size(); ++place) layers += wordAt(file, place) == layerStart ? 1 : 0;
    return layers > most;
}

std::optional<Image> unpackJpeg(Bytes file) {
    if (hasEndlessLayers(file)) return std::nullopt;
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> reader(
        SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), SDL_RWclose);
    const Surface packed(reader ? IMG_LoadJPG_RW(reader.get()) : nullptr, SDL_FreeSurface);
    if (!packed) return std::nullopt;
    const Surface plain(SDL_ConvertSurfaceFormat(packed.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!plain || plain->w > largestPictureSide || plain->h > largestPictureSide) return std::nullopt;

    Image image{.width = plain->w, .height = plain->h, .pixels = {}};
    const size_t row = static_cast<size_t>(image.width) * 4;
    image.pixels.resize(row * static_cast<size_t>(image.height));
    for (int y = 0; y < image.height; ++y)
        std::memcpy(&image.pixels[row * static_cast<size_t>(y)],
                    static_cast<const uint8_t*>(plain->pixels) + std::ptrdiff_t{y} * plain->pitch, row);
    return image;
}

// Tells, for one pixel of a long line, which pixels of a shorter one it becomes a part of, and to what share.
template <class Add>
void spread(int pixel, float step, int shorter, const Add& add) {
    const float start = static_cast<float>(pixel), end = start + 1.0f;
    for (int to = static_cast<int>(start / step); to < shorter && static_cast<float>(to) * step < end; ++to) {
        const float first = static_cast<float>(to) * step;
        const float covered = std::min(end, first + step) - std::max(start, first);
        if (covered > 0.0f) add(to, covered / step);
    }
}

// Each new pixel is the mean of what it covers, and clear ones lend it no colour.
Image shrunk(const Image& image, int width, int height) {
    const float stepX = static_cast<float>(image.width) / static_cast<float>(width);
    const float stepY = static_cast<float>(image.height) / static_cast<float>(height);
    std::vector<Vec4> sums(static_cast<size_t>(width) * static_cast<size_t>(height));  // multiplied with their alpha
    std::vector<Vec4> row(static_cast<size_t>(width));
    const uint8_t* pixel = image.pixels.data();
    for (int y = 0; y < image.height; ++y) {
        std::ranges::fill(row, Vec4(0.0f));
        for (int x = 0; x < image.width; ++x, pixel += 4) {
            const float alpha = static_cast<float>(pixel[3]) / 255.0f;
            const Vec4 color(Vec3(pixel[0], pixel[1], pixel[2]) * alpha, alpha);
            spread(x, stepX, width, [&](int to, float share) { row[static_cast<size_t>(to)] += color * share; });
        }
        spread(y, stepY, height, [&](int to, float share) {
            Vec4* sum = &sums[static_cast<size_t>(to) * static_cast<size_t>(width)];
            for (const Vec4& part : row) *sum++ += part * share;
        });
    }

    Image small{.width = width, .height = height, .pixels = {}};
    small.pixels.reserve(sums.size() * 4);
    for (const Vec4& sum : sums) {
        const Vec3 color = sum.w > 0.0f ? Vec3(sum) / sum.w : Vec3(0.0f);
        for (const float channel : {color.x, color.y, color.z, sum.w * 255.0f})
            small.pixels.push_back(static_cast<uint8_t>(std::clamp(channel + 0.5f, 0.0f, 255.0f)));
    }
    return small;
}

}  // namespace

std::optional<Image> decodePicture(std::span<const std::byte> file, Vec2 most) {
    std::optional<Header> header = pngHeader(file);
    if (!header) header = jpegHeader(file);
    const auto fits = [](int side) { return side > 0 && side <= largestPictureSide; };
    if (!header || !fits(header->width) || !fits(header->height)) return std::nullopt;

    // SDL_image reads beyond the end of broken PNG files, and never comes back.
    std::optional<Image> image = header->isPng ? readPng(file) : unpackJpeg(file);
    if (!image) return std::nullopt;
    const Vec2 size(image->width, image->height);
    const float scale = std::min(most.x / size.x, most.y / size.y);
    if (scale >= 1.0f) return image;
    return shrunk(*image, std::max(1, static_cast<int>(std::lround(size.x * scale))),
                  std::max(1, static_cast<int>(std::lround(size.y * scale))));
}
