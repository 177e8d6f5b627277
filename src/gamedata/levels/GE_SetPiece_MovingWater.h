// Waves on a plane of water. Planes side by side join without a seam.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

class GE_SetPiece_MovingWater : public Component {
public:
    Ref<SceneObject> waterPlain;  // the object with the mesh

    void onStart() override;  // the mesh is there by then, whoever makes it
    void onStep() override;
    void onDestroy() override;
    void fields(Fields& f) override;

private:
    Ref<MeshRenderer> _mf;
    std::vector<Vec3> _waterVertices;
    float _baseX = 0.0f;
};
