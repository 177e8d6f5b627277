// Pictures that come from the net, as PNG or JPEG. Slow, so do it in the background; and suspicious, since anybody
// could have made them.
#pragma once

#include <cstddef>
#include <optional>
#include <span>

#include "engine/math/Math.h"
#include "engine/render/Image.h"

constexpr int largestPictureSide = 4096;  // in pixels; larger ones are refused before anything is unpacked

// None if it is no picture, or a broken one. One that is larger than `most` is made smaller while it is read, as
// smoothly as it goes, and keeps its form.
std::optional<Image> decodePicture(std::span<const std::byte> file, Vec2 most = Vec2(largestPictureSide));
