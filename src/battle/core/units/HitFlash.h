// The pictures of a unit or weapon that light up for a moment when it is hit.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/MeshRenderer.h"

struct GE_DMGNode {
    Ref<MeshRenderer> mr;
    std::shared_ptr<Material> mat_base, mat_hit;
};

class HitFlash {
public:
    // Of everything drawn on the object and below. The material, if there is one, takes the place of their own.
    void link(SceneObject& root, const std::shared_ptr<Material>& inPlace = nullptr);

    // All of them show this material, or, without one, their own: lit or not.
    void show(const std::shared_ptr<Material>& inPlace, bool lit);

    void start(const std::shared_ptr<Material>& inPlace = nullptr);  // for two frames
    void step(float frames, const std::shared_ptr<Material>& inPlace = nullptr);  // of a 60-per-second clock

private:
    std::vector<GE_DMGNode> linked;
    float framesLeft = 0.0f, framesOfRest = 0.0f;
    bool showing = false;
};
