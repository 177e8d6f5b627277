// Flat things on the ground: its tiles, the pictures painted on it, and water.
#pragma once

#include "engine/render/MeshRenderer.h"

// From west to east and from south to north: the battle's camera looks down at 45 degrees and sees a tile as a square.
constexpr Vec2 groundTileSize{1024.0f, 1448.1547f};

// A tile of the ground, with a picture of its own. Wide screens see a little more than all tiles: there the picture
// goes on as in a mirror.
class GroundTile : public MeshRenderer {
public:
    Vec2 margin{0.0f};  // how far it goes on: to the east or, below zero, to the west; to the north or to the south

    void onCreate() override;
    void fields(Fields& f) override;
};

// A picture that lies flat, its upper edge in the north.
class GroundPicture : public MeshRenderer {
public:
    Vec2 size = groundTileSize;
    Vec2 repeats{1.0f};  // of the texture

    void onCreate() override;
    void fields(Fields& f) override;
};

// A pond or a sea of any shape. Its texture repeats; that of neighbouring ones goes on without a seam.
class GroundPond : public MeshRenderer {
public:
    std::vector<Vec2> shore;  // places from west to east and from south to north, joined by a soft curve
    float pictureSize = 512.0f;

    void onCreate() override;
    void fields(Fields& f) override;
};
