// A picture in memory: four bytes a pixel (red, green, blue, alpha, not multiplied), rows from the top.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <vector>

struct Image {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
};

std::optional<Image> readPng(const std::filesystem::path& file);
bool writePng(const std::filesystem::path& file, const Image& image);
