/*
 * Builds, cuts and recolours pictures in memory and encodes them as PNG. The pixels lie in one
 * vector, row after row from the top, and png() hands that memory to libpng as it is.
 * spreadColour() judges pixels by their alpha, so it finds nothing to spread once multiply() has
 * cleared the alpha of light.
 */
#include "Picture.h"

#include <algorithm>
#include <png.h>
#include <stdexcept>

namespace bake {

Picture::Picture(int width, int height, Pixel fill)
    : columns(width), rows(height), pixels(static_cast<size_t>(width) * height, fill) {}

Picture Picture::cut(int left, int top, int width, int height) const {
    Picture part(width, height);
    // The bounds keep both pictures in range. With left = -2, x starts at 2 and reads column 0;
    // the two columns before it stay clear.
    for (int y = std::max(0, -top); y < std::min(height, rows - top); ++y)
        for (int x = std::max(0, -left); x < std::min(width, columns - left); ++x)
            part.at(x, y) = at(left + x, top + y);
    return part;
}

void Picture::spreadColour() {
    constexpr int reach = 4;      // pixels; shrinking a picture to a quarter still mixes only coloured ones
    constexpr int faintest = 16;  // below this alpha, rounding has left little of a colour
    std::vector<bool> coloured(pixels.size());
    for (size_t i = 0; i < pixels.size(); ++i) coloured[i] = pixels[i].alpha >= faintest;

    for (int step = 0; step < reach; ++step) {
        // Reading from a copy lets the colour grow by one pixel a step in all directions;
        // otherwise pixels filled in this pass would pass it on to the right and down at once.
        const std::vector<bool> before = coloured;
        for (int y = 0; y < rows; ++y) {
            for (int x = 0; x < columns; ++x) {
                const size_t here = static_cast<size_t>(y) * columns + x;
                if (before[here]) continue;
                int red = 0, green = 0, blue = 0, count = 0;
                for (int ny = std::max(0, y - 1); ny <= std::min(rows - 1, y + 1); ++ny) {
                    for (int nx = std::max(0, x - 1); nx <= std::min(columns - 1, x + 1); ++nx) {
                        if (!before[static_cast<size_t>(ny) * columns + nx]) continue;
                        const Pixel& neighbour = at(nx, ny);
                        red += neighbour.red, green += neighbour.green, blue += neighbour.blue, ++count;
                    }
                }
                if (count == 0) continue;
                const auto mean = [&](int sum) { return static_cast<uint8_t>((sum + count / 2) / count); };
                // Only the colour is replaced. The pixel keeps its alpha, so the visible shape
                // doesn't grow.
                pixels[here] = {mean(red), mean(green), mean(blue), pixels[here].alpha};
                coloured[here] = true;
            }
        }
    }
}

void Picture::multiply(bool isLight) {
    for (Pixel& pixel : pixels) {
        const auto multiplied = [&](uint8_t color) { return static_cast<uint8_t>((color * pixel.alpha + 127) / 255); };
        pixel = {multiplied(pixel.red), multiplied(pixel.green), multiplied(pixel.blue),
                 isLight ? uint8_t{0} : pixel.alpha};
    }
}

std::string Picture::png() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(columns);
    image.height = static_cast<png_uint_32>(rows);
    // Has to match Pixel: four bytes in the order red, green, blue, alpha.
    image.format = PNG_FORMAT_RGBA;
    // An upper bound for the file; the write puts the real length into size, and the resize below
    // cuts off the rest.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), 0, nullptr))
        throw std::runtime_error(std::string("cannot write a picture: ") + image.message);
    file.resize(size);
    return file;
}

}  // namespace bake
