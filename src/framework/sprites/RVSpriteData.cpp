/*
 * Turns a sprite's pixel rectangle in its sheet into drawable corners and texture coordinates, one
 * set for each frame. The rectangle is set first, then the frame lists are sized, and only then
 * can frames be filled, since filling writes into existing entries. A frame may take its rectangle
 * from another sprite, but the halving for double resolution follows the sprite being filled.
 */
#include "framework/sprites/RVSpriteData.h"

#include <cstdlib>

void RVSpriteData::initData(std::string_view name, int width, int height, int x, int y, int frameWidth, int frameHeight,
                            int frameX, int frameY) {
    spriteName = name;
    w = width, h = height;
    ox = x, oy = y;
    fw = frameWidth, fh = frameHeight;
    fx = frameX, fy = frameY;
    totalFrames = 1;
}

void RVSpriteData::prepArraysWithNumFrames(int count) {
    // Earlier frames are discarded, and totalFrames is left to the caller.
    _vList.assign(static_cast<size_t>(count), {});
    _uvList.assign(static_cast<size_t>(count), {});
}

void RVSpriteData::createBaseRenderDataFromSourceSize(int sourceWidth, int sourceHeight) {
    addRenderDataFromSourceWidth(sourceWidth, sourceHeight, 1, *this);
}

void RVSpriteData::addRenderDataFromSourceWidth(int sourceWidth, int sourceHeight, int frameNumber,
                                                const RVSpriteData& geometry) {
    sw = sourceWidth, sh = sourceHeight;
    const auto width = static_cast<float>(geometry.w), height = static_cast<float>(geometry.h);
    const auto index = static_cast<size_t>(frameNumber - 1);

    // A trimmed sprite is drawn where it sat inside its frame, whose centre is the object's place.
    Vec2 shift;
    if (geometry.fw != 0) {
        // With a frame 100 wide, fx of -10 and a width of 40, the shift is 10 + 20 - 50 = -20, so
        // the quad runs from -40 to 0.
        shift.x = static_cast<float>(std::abs(geometry.fx) + geometry.w / 2) - static_cast<float>(geometry.fw) * 0.5f;
        shift.y = static_cast<float>(std::abs(geometry.fy) + geometry.h / 2) - static_cast<float>(geometry.fh) * 0.5f;
    }

    const Vec2 texture(sourceWidth, sourceHeight);
    const float left = static_cast<float>(geometry.ox) / texture.x;
    const float right = left + width / texture.x;
    // The sheet counts y down and the texture counts v up. In a texture 256 high, oy 64 and height
    // 32 give a bottom of 0.625 and a top of 0.75.
    const float bottom = 1.0f - static_cast<float>(geometry.oy) / texture.y - height / texture.y;
    const float top = bottom + height / texture.y;
    _uvList[index] = {Vec2(left, top), Vec2(right, top), Vec2(left, bottom), Vec2(right, bottom)};

    const float scale = is2X ? 0.5f : 1.0f;
    const float xLeft = (width * -0.5f + shift.x) * scale, xRight = (width * 0.5f + shift.x) * scale;
    // The vertical shift was measured downwards, hence the minus.
    const float yTop = (height * 0.5f - shift.y) * scale, yBottom = (height * -0.5f - shift.y) * scale;
    _vList[index] = {Vec3(xLeft, yTop, 0), Vec3(xRight, yTop, 0), Vec3(xLeft, yBottom, 0), Vec3(xRight, yBottom, 0)};
}
