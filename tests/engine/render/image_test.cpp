/*
 * Writes pictures as PNG files, reads them back and compares them, then reads a grey file made by
 * libpng itself and files that were cut short. The tests share one path in the temporary
 * directory, and their fixture removes the file after each test. A read that fails is expected to
 * give an empty optional.
 */
#include "engine/render/Image.h"

#include <cmath>
#include <fstream>
#include <gtest/gtest.h>
#include <png.h>

namespace {

class Pictures : public testing::Test {
protected:
    ~Pictures() override { std::filesystem::remove(file); }

    // Smooth in one part, noisy in the other, so that the writer picks each of its filters somewhere.
    static Image sample(int width, int height) {
        Image image{.width = width, .height = height, .pixels = {}};
        uint32_t noise = 1;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                for (int channel = 0; channel < 4; ++channel) {
                    noise = noise * 1664525u + 1013904223u;
                    // The wave stays between 28 and 228, so the cast to a byte cannot wrap. Each
                    // channel has its own wavelength, alpha included, so that swapped channels
                    // would show.
                    const double wave = 128 + 100 * std::sin(x * 0.05 * (channel + 1)) * std::cos(y * 0.07);
                    image.pixels.push_back(
                        static_cast<uint8_t>(y % 3 == 0 ? noise >> 24 : static_cast<uint32_t>(wave)));
                }
        return image;
    }

    const std::filesystem::path file = std::filesystem::temp_directory_path() / "picture_test.png";
};

TEST_F(Pictures, ComeBackAsTheyWereWritten) {
    for (const auto& [width, height] : {std::pair(1, 1), std::pair(3, 200), std::pair(257, 64)}) {
        const Image image = sample(width, height);
        ASSERT_TRUE(writePng(file, image));
        const std::optional<Image> read = readPng(file);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->width, width);
        EXPECT_EQ(read->pixels, image.pixels) << width << " x " << height;
        EXPECT_EQ(readPngSize(file)->height, height);
    }
}

TEST_F(Pictures, MayHaveOtherKindsOfPixels) {
    png_image writer{};
    writer.version = PNG_IMAGE_VERSION;
    writer.width = writer.height = 2;
    writer.format = PNG_FORMAT_GRAY;
    const uint8_t grey[] = {0, 80, 160, 255};
    ASSERT_TRUE(png_image_write_to_file(&writer, file.c_str(), 0, grey, 0, nullptr));
    const std::optional<Image> read = readPng(file);
    ASSERT_TRUE(read);
    // Grey is spread over three channels and gets full alpha: 80 becomes 80, 80, 80, 255.
    EXPECT_EQ(read->pixels,
              (std::vector<uint8_t>{0, 0, 0, 255, 80, 80, 80, 255, 160, 160, 160, 255, 255, 255, 255, 255}));
}

TEST_F(Pictures, BrokenFilesGiveNone) {
    ASSERT_TRUE(writePng(file, sample(64, 64)));
    const auto whole = std::filesystem::file_size(file);
    // The sizes must fall, since each cut is made in what the last one left. Signature and header
    // chunk of a PNG take 33 bytes, so 40 ends behind them and 20 within.
    for (const auto size : {whole / 2, std::uintmax_t{40}, std::uintmax_t{20}, std::uintmax_t{0}}) {
        std::filesystem::resize_file(file, size);
        EXPECT_FALSE(readPng(file)) << size;
    }
    EXPECT_FALSE(readPng("nowhere.png"));
}

}  // namespace
