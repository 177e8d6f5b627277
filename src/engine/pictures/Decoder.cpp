#include "engine/pictures/Decoder.h"

#include <algorithm>
#include <cmath>
#include <csetjmp>
#include <cstdio>  // jpeglib.h needs it before
#include <cstring>
#include <jpeglib.h>
#include <vector>

#include "engine/routines/Turns.h"

namespace {

using Bytes = std::span<const std::byte>;

int wordAt(Bytes file, size_t place) {
    return place + 2 > file.size() ? 0 : std::to_integer<int>(file[place]) << 8 | std::to_integer<int>(file[place + 1]);
}

bool startsWith(Bytes file, std::initializer_list<int> signature) {
    return file.size() >= signature.size() &&
           std::ranges::equal(file.first(signature.size()), signature, {}, [](std::byte byte) { return int(byte); });
}

bool isTooLarge(int width, int height) {
    return width < 1 || height < 1 || width > largestPictureSide || height > largestPictureSide;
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

// Takes the rows of a picture and keeps them no larger than they are wanted. Each new pixel is the mean of what it
// covers, and clear ones lend it no colour.
class Shrinker {
public:
    Shrinker(int width, int height, Vec2 most) : width(width), height(height) {
        const float scale = std::min({most.x / static_cast<float>(width), most.y / static_cast<float>(height), 1.0f});
        const auto scaled = [=](int side) {
            return std::max(1, static_cast<int>(std::lround(static_cast<float>(side) * scale)));
        };
        small.width = scaled(width);
        small.height = scaled(height);
        stepX = static_cast<float>(width) / static_cast<float>(small.width);
        stepY = static_cast<float>(height) / static_cast<float>(small.height);
        small.pixels.reserve(size_t{4} * static_cast<size_t>(small.width) * static_cast<size_t>(small.height));
        row.resize(static_cast<size_t>(small.width));
        sums.resize(row.size());
    }

    void addRow(const uint8_t* pixel) {
        if (isWhole()) return small.pixels.insert(small.pixels.end(), pixel, pixel + size_t{4} * width), void();
        std::ranges::fill(row, Vec4(0.0f));
        for (int x = 0; x < width; ++x, pixel += 4) {
            const float alpha = static_cast<float>(pixel[3]) / 255.0f;
            const Vec4 color(Vec3(pixel[0], pixel[1], pixel[2]) * alpha, alpha);
            spread(x, stepX, small.width, [&](int to, float share) { row[static_cast<size_t>(to)] += color * share; });
        }
        spread(rowsTaken++, stepY, small.height, [&](int to, float share) {
            if (to > rowOfSums) finishRow();
            rowOfSums = to;
            for (size_t x = 0; x < row.size(); ++x) sums[x] += row[x] * share;
        });
    }

    Image result() {
        if (!isWhole()) finishRow();
        return std::move(small);
    }

private:
    bool isWhole() const { return small.width == width && small.height == height; }

    void finishRow() {
        for (Vec4& sum : sums) {
            const Vec3 color = sum.w > 0.0f ? Vec3(sum) / sum.w : Vec3(0.0f);
            for (const float channel : {color.x, color.y, color.z, sum.w * 255.0f})
                small.pixels.push_back(static_cast<uint8_t>(std::clamp(channel + 0.5f, 0.0f, 255.0f)));
            sum = Vec4(0.0f);
        }
    }

    Image small;
    int width, height, rowsTaken = 0, rowOfSums = 0;
    float stepX = 1.0f, stepY = 1.0f;
    std::vector<Vec4> row, sums;  // multiplied with their alpha
};

std::optional<Image> unpackPng(Bytes file, Vec2 most) {
    if (wordAt(file, 16) != 0 || wordAt(file, 20) != 0 || isTooLarge(wordAt(file, 18), wordAt(file, 22)))
        return std::nullopt;
    std::optional<Image> image = readPng(file);
    if (!image || (static_cast<float>(image->width) <= most.x && static_cast<float>(image->height) <= most.y))
        return image;
    Shrinker small(image->width, image->height, most);
    for (int y = 0; y < image->height; ++y) small.addRow(&image->pixels[size_t{4} * image->width * y]);
    return small.result();
}

// A picture may come in layers, each over all of it. A small file can hold so many that a device would unpack for days.
bool hasEndlessLayers(Bytes file) {
    constexpr int layerStart = 0xffda, most = 64;
    int layers = 0;
    for (size_t place = 0; place + 2 <= file.size(); ++place) layers += wordAt(file, place) == layerStart ? 1 : 0;
    return layers > most;
}

// The library leaves a broken file with a jump, over everything that stands between: so nothing may be made there.
class Jpeg {
public:
    Jpeg() {
        reader.err = jpeg_std_error(&errors);
        reader.client_data = this;
        errors.error_exit = [](j_common_ptr common) {
            std::longjmp(static_cast<Jpeg*>(common->client_data)->wayOut, 1);
        };
        errors.output_message = [](j_common_ptr) {};
    }
    ~Jpeg() { jpeg_destroy_decompress(&reader); }
    Jpeg(const Jpeg&) = delete;
    Jpeg& operator=(const Jpeg&) = delete;

    bool open(Bytes file) {
        if (setjmp(wayOut) != 0) return false;
        jpeg_create_decompress(&reader);
        jpeg_mem_src(&reader, reinterpret_cast<const unsigned char*>(file.data()), file.size());
        jpeg_read_header(&reader, TRUE);
        return true;
    }
    int width() const { return static_cast<int>(reader.image_width); }
    int height() const { return static_cast<int>(reader.image_height); }

    // Layers are kept until the last one is there.
    size_t bytesOfLayers() {
        size_t bytes = 0;
        for (int part = 0; part < reader.num_components && jpeg_has_multiple_scans(&reader); ++part)
            bytes += sizeof(JBLOCK) * reader.comp_info[part].width_in_blocks * reader.comp_info[part].height_in_blocks;
        return bytes;
    }

    // Skips what the smaller picture doesn't show: an eighth of it costs an eighth of the time.
    bool start(Vec2 most) {
        if (setjmp(wayOut) != 0) return false;
        const float scale = std::min(most.x / static_cast<float>(width()), most.y / static_cast<float>(height()));
        reader.scale_denom = 8;
        reader.scale_num = static_cast<unsigned>(std::clamp(std::ceil(scale * 8.0f), 1.0f, 8.0f));
        reader.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&reader);
        return true;
    }
    int scaledWidth() const { return static_cast<int>(reader.output_width); }
    int scaledHeight() const { return static_cast<int>(reader.output_height); }

    bool readRow(uint8_t* row) {
        if (setjmp(wayOut) != 0) return false;
        return jpeg_read_scanlines(&reader, &row, 1) == 1;
    }

private:
    jpeg_decompress_struct reader{};
    jpeg_error_mgr errors{};
    std::jmp_buf wayOut;
};

std::optional<Image> unpackJpeg(Bytes file, Vec2 most) {
    constexpr size_t mostBytesOfLayers = 40 << 20;  // those of a photograph of 12 megapixels
    Jpeg jpeg;
    if (hasEndlessLayers(file) || !jpeg.open(file) || isTooLarge(jpeg.width(), jpeg.height()) ||
        jpeg.bytesOfLayers() > mostBytesOfLayers || !jpeg.start(most))
        return std::nullopt;
    Shrinker small(jpeg.scaledWidth(), jpeg.scaledHeight(), most);
    std::vector<uint8_t> row(size_t{4} * static_cast<size_t>(jpeg.scaledWidth()));
    for (int y = 0; y < jpeg.scaledHeight(); ++y) {
        if (!jpeg.readRow(row.data())) return std::nullopt;
        small.addRow(row.data());
    }
    return small.result();
}

}  // namespace

std::optional<Image> decodePicture(std::span<const std::byte> file, Vec2 most) {
    static Turns turns(1);  // a large one takes more memory than all others together
    const Turns::Turn turn(turns);
    if (startsWith(file, {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'})) return unpackPng(file, most);
    return startsWith(file, {0xff, 0xd8}) ? unpackJpeg(file, most) : std::nullopt;
}
