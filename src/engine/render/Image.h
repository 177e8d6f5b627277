// A picture in memory: four bytes a pixel (red, green, blue, alpha, not multiplied), rows from the top.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <vector>

struct Image {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
};

std::optional<Image> readPng(const std::filesystem::path& file);      // none if it is missing or broken
std::optional<Image> readPng(std::span<const std::byte> file);        // the same of what was read already
std::optional<Image> readPngSize(const std::filesystem::path& file);  // without its pixels
bool writePng(const std::filesystem::path& file, const Image& image);

// With the lower row first, as the graphics device counts them; and back.
Image turnedOver(Image image);
