// One sprite of a sheet, or one letter of a font: for each animation frame, the four corners of its quad and where they
// lie in the texture. Corners come as top left, top right, bottom left, bottom right.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

class RVSpriteData {
public:
    using Corners = std::array<Vec3, 4>;
    using UVs = std::array<Vec2, 4>;

    virtual ~RVSpriteData() = default;

    void initData(std::string_view name, int width, int height, int x, int y, int frameWidth, int frameHeight,
                  int frameX, int frameY);

    // Frames count from 1 where they are made...
    void prepArraysWithNumFrames(int count);
    void createBaseRenderDataFromSourceSize(int sourceWidth, int sourceHeight);  // frame 1, from the own geometry
    void addRenderDataFromSourceWidth(int sourceWidth, int sourceHeight, int frameNumber, const RVSpriteData& geometry);

    // ...and from 0 where they are read.
    const Corners& getVertices(int frame) const { return _vList[static_cast<size_t>(frame)]; }
    const UVs& getUVs(int frame) const { return _uvList[static_cast<size_t>(frame)]; }
    Vec2 size() const { return Vec2(_vList[0][1] - _vList[0][2]); }  // in interface units
    UVs& editUVs(int frame) { return _uvList[static_cast<size_t>(frame)]; }

    std::string atlasTexName;  // of the texture, and of its material
    std::string spriteName;
    int sw = 0, sh = 0;  // size of the texture
    int ox = 0, oy = 0;  // top left corner in the texture, y counting down
    int w = 0, h = 0;    // size in the texture
    int fw = 0, fh = 0;  // size before trimming; 0 when it was not trimmed
    int fx = 0, fy = 0;  // where the rest lies inside that; only the magnitude counts
    int totalFrames = 1;
    bool isBitmapFontCharacter = false;
    bool is2X = false;  // from a double-resolution sheet: its corners are halved

private:
    std::vector<Corners> _vList;
    std::vector<UVs> _uvList;
};
