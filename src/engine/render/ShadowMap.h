// The sun's shadow over the part of the world that a view shows.
#pragma once

#include <optional>

#include "engine/render/DeviceHandle.h"
#include "engine/render/DrawList.h"
#include "engine/render/Lighting.h"
#include "engine/render/Painter.h"

class ShadowMap {
public:
    // Leaves another framebuffer bound.
    void draw(const DrawList& throwers, Painter& painter, const Mat4& toSunsDevice, int quality);

private:
    void resize(int newSide);

    DeviceHandle depths, frame;
    int side = 0;  // in texels
};

// What the sun's shadow is drawn from; none where this quality or the scene has none.
std::optional<View> shadowView(const View& view, int quality);
void tellOfShadow(ViewValues& values, const View& sun, int quality);

// What the sun sees of it: a square that moves in whole texels and grows in steps, so that shadows stand still while
// the view moves. None if the view shows nothing between those bounds.
std::optional<View> sunView(const View& view, const Bounds& shadowed, const Quat& sunRotation, int texels);
