// What the ground of a level can be like.
#pragma once

#include <array>
#include <string_view>

enum class GROUND_CONFIG_PROFILE { small2x2, square3x3, wide4x2, tall2x4 };  // columns x rows of ground tiles
enum class GROUND_TEXTURE { steamCrust, horror, robo };                      // the world that a level lies in

constexpr auto enumNames(GROUND_CONFIG_PROFILE) {
    return std::to_array<std::string_view>({"small2x2", "square3x3", "wide4x2", "tall2x4"});
}
constexpr auto enumNames(GROUND_TEXTURE) { return std::to_array<std::string_view>({"steamCrust", "horror", "robo"}); }

struct GroundTiles {
    int columns, rows;
};
constexpr GroundTiles tilesOf(GROUND_CONFIG_PROFILE profile) {
    switch (profile) {
        case GROUND_CONFIG_PROFILE::square3x3: return {3, 3};
        case GROUND_CONFIG_PROFILE::wide4x2: return {4, 2};
        case GROUND_CONFIG_PROFILE::tall2x4: return {2, 4};
        default: return {2, 2};
    }
}
