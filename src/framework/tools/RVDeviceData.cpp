/*
 * Derives the screen's density, size and shape from what Device reports.
 */
#include "framework/tools/RVDeviceData.h"

#include <cmath>

#include "engine/platform/Device.h"

void RVDeviceData::init() {
    constexpr float unknownDensity = 72.0f, hdDensity = 252.0f;
    const float width = static_cast<float>(Device::width()), height = static_cast<float>(Device::height());
    // A density of 0 would make the division below fail.
    _dpi = Device::density() > 0.0f ? Device::density() : unknownDensity;
    _isHD = _isHD || _dpi > hdDensity;
    _physicalSize = std::hypot(width, height) / _dpi;
    // 1920 by 1080 gives 0.75 / 0.5625 = 1.333, so a base width of about 1365.
    _ratioMultier = 0.75f / (height / width);
}

void RVDeviceData::reset() {
    _isHD = false;
    _physicalSize = _ratioMultier = 0.0f;
    _dpi = 72.0f;
}
