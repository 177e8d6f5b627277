// Flat things on the ground: its tiles, the pictures painted on it, and roads.
#pragma once

#include "engine/render/MeshRenderer.h"
#include "gamedata/levels/GE_LevelArrangement.h"

// A picture that lies flat, its upper edge in the north. Its standard size is that of a ground tile: the battle's
// camera looks down at 45 degrees and sees it as a square.
class GroundPicture : public MeshRenderer {
public:
    Vec2 size{1024.0f, 1448.1547f};  // from west to east, from south to north
    Vec2 repeats{1.0f};              // of the texture

    void onCreate() override;
    void fields(Fields& f) override;
};

// A road along an enemy path. Its texture runs across it from left to right, and is as long as the road is wide.
class GroundRoad : public MeshRenderer {
public:
    Ref<GE_EditorWayPoint> firstNode;
    float width = 200.0f;

    void onCreate() override;
    void fields(Fields& f) override;
};
