// Joins painted solids into one mesh.
//
// The light of the surroundings reaches less of a surface where others stand close: that shade is worked out once here
// and painted on. Texture coordinates hold what the model shaders want to know of the paint: how it shines and glows.
#pragma once

#include <memory>
#include <vector>

#include "engine/math/Math.h"
#include "engine/models/Solids.h"
#include "engine/render/Mesh.h"

struct Paint {
    Color color;
    float shine = 0.15f;  // 0 chalk, 1 polished metal
    float glow = 0.0f;    // 1: as bright in the dark
};

class Sculptor {
public:
    struct Look {
        Paint paint;
        float smoothBelow = 0.0f;  // normals run smoothly over edges flatter than this, in degrees
        bool isCompact = true;     // it fills its bounds, and takes light from what is near
    };
    void add(const Solid& solid, const Affine& place, const Look& look);
    std::shared_ptr<Mesh> finish();
    // For materials with a picture: it goes around the model (u) and from its lower end to the upper one (v).
    std::shared_ptr<Mesh> finishWrapped();

private:
    struct Corner {
        Vec3 position, normal;
        Color color;
        Vec2 finish;  // shine and glow
        size_t solid;
    };
    struct Block {  // what a solid takes of its neighbours' light, roughly
        Affine toLocal;
        Vec3 half;
        float size;  // of a unit there, in the model's units
    };

    std::shared_ptr<Mesh> makeMesh() const;
    float openness(const Corner& corner) const;  // 0 enclosed, 1 in the open

    std::vector<Corner> corners;
    std::vector<uint16_t> triangles;
    std::vector<Block> blocks;
};
