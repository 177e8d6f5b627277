// A picture in memory, as the game's textures hold it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace bake {

// Colour and coverage are kept apart (not multiplied): the game tints and blends with straight alpha. Only effects are
// multiplied.
struct Pixel {
    uint8_t red = 0, green = 0, blue = 0, alpha = 0;
    bool operator==(const Pixel&) const = default;
};

class Picture {
public:
    Picture(int width, int height, Pixel fill = {});

    int width() const { return columns; }
    int height() const { return rows; }
    Pixel& at(int x, int y) { return pixels[static_cast<size_t>(y) * columns + x]; }  // y counts down from the top
    const Pixel& at(int x, int y) const { return pixels[static_cast<size_t>(y) * columns + x]; }

    // A part of the picture; what lies outside is clear.
    Picture cut(int x, int y, int width, int height) const;

    // Gives clear pixels, and nearly clear ones, the colour of their neighbours. Filtering mixes their colours in too,
    // which would draw a dark seam around every shape.
    void spreadColour();

    // Multiplies the colours with their alpha. Light covers nothing: of it the colour alone stays.
    void multiply(bool isLight);

    std::string png() const;

private:
    int columns, rows;
    std::vector<Pixel> pixels;
};

}  // namespace bake
