// What is on the screen now, also as a file to look at: pictures/NAME.png in the build folder.
#pragma once

#include <filesystem>
#include <fmt/format.h>
#include <string_view>

#include "engine/render/Renderer.h"

inline Image savePicture(std::string_view name) {
    const std::filesystem::path folder = std::filesystem::path(CONTENT_DIR).parent_path() / "pictures";
    std::filesystem::create_directories(folder);
    Image picture = Renderer::capture();
    writePng(folder / fmt::format("{}.png", name), picture);
    return picture;
}
