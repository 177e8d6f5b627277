/*
 * Moves the vertices of a water mesh up and down as a sine wave. onStart fetches the mesh and
 * keeps a copy of its vertices, which onStep changes and writes back.
 */
#include "gamedata/levels/GE_SetPiece_MovingWater.h"

#include <cmath>

#include "engine/log/Log.h"
#include "engine/scene/Fields.h"
#include "engine/time/Time.h"
#include "framework/sprites/RVMeshUtil.h"

void GE_SetPiece_MovingWater::onStart() {
    _mf = waterPlain ? waterPlain->get<MeshRenderer>() : nullptr;
    if (!_mf || !_mf->mesh) {
        logError("the water '{}' has no mesh to move", object().name());
        // onStep tests only for the renderer, not for its mesh, so stepping has to end here.
        setStepping(false);
        return;
    }
    const auto vertices = RVMeshUtil::ownMesh(*_mf).vertices();
    _waterVertices.assign(vertices.begin(), vertices.end());
    _baseX = object().position().x;
}

void GE_SetPiece_MovingWater::onStep() {
    if (!_mf) return;
    constexpr float height = 35.0f;
    const float time = static_cast<float>(Time::game()) * 0.5f * 1.3f;
    // Each height comes from time and place alone, never from the last height, so errors can't add
    // up. It stays between -35 and 35, and one swing takes about 9.7 seconds.
    for (Vec3& vertex : _waterVertices)
        vertex.y = height * std::sin(time + vertex.x * 200.1f + (vertex.z + _baseX) * 0.015f);
    _mf->mesh->setVertices(_waterVertices);
}

void GE_SetPiece_MovingWater::onDestroy() {
    if (_mf) _mf->mesh = nullptr;
}

void GE_SetPiece_MovingWater::fields(Fields& f) { f("waterPlain", waterPlain); }
