// Many pictures side by side in one texture.
#pragma once

#include <optional>
#include <vector>

#include "Picture.h"

namespace bake {

struct Place {
    int x = 0, y = 0;  // of a picture's upper left pixel
};

struct Atlas {
    Picture texture;
    std::vector<Place> places;  // in the order of the pictures
};

// None when the pictures need a texture with a side above `largestSide`. Sides are multiples of 4.
//
// Two pixels around each picture repeat its edge, so that filtering never sees a neighbour and a frame stays solid up
// to its outermost line however far it is stretched.
std::optional<Atlas> packAtlas(const std::vector<Picture>& pictures, int largestSide);

}  // namespace bake
