/*
 * Changes the colours and texture coordinates of single objects although their meshes may be
 * shared. Every change passes through ownMesh, which copies the mesh only while something else
 * holds it too. The calls that take an object look up its renderer and do nothing if there is
 * none.
 */
#include "framework/sprites/RVMeshUtil.h"

#include <vector>

#include "engine/log/Log.h"

namespace RVMeshUtil {

Mesh& ownMesh(MeshRenderer& renderer) {
    // A cache that keeps the mesh counts as a holder as well. After the copy the renderer is the
    // sole holder, so later changes work in place without another copy.
    if (renderer.mesh.use_count() > 1) renderer.mesh = renderer.mesh->clone();
    return *renderer.mesh;
}

void setMeshColor(MeshRenderer& renderer, const Color& color, bool maskAlpha) {
    if (renderer.mesh) ownMesh(renderer).setColor(color, maskAlpha);
}

void setMeshColorOnGameObject(SceneObject& object, const Color& color, bool maskAlpha) {
    if (MeshRenderer* renderer = object.get<MeshRenderer>()) setMeshColor(*renderer, color, maskAlpha);
}

void setRecursiveMeshColorOnAllObjectsIn(SceneObject& object, const Color& color, bool maskAlpha) {
    setMeshColorOnGameObject(object, color, maskAlpha);  // even if it is hidden
    // The object itself was coloured above and is skipped if the list contains it.
    for (MeshRenderer* renderer : object.getAllBelow<MeshRenderer>())
        if (&renderer->object() != &object) setMeshColor(*renderer, color, maskAlpha);
}

void multiplyMeshColor(MeshRenderer& renderer, const Color& factors) {
    if (!renderer.mesh) return;
    Mesh& mesh = ownMesh(renderer);
    static std::vector<Color> colors;  // used again: some effects fade like this in every frame
    colors.assign(mesh.colors().begin(), mesh.colors().end());
    // Setting colours needs one for each corner; the added ones are zero and stay zero whatever
    // the factors.
    colors.resize(mesh.vertices().size(), Color{0.0f, 0.0f, 0.0f, 0.0f});
    for (Color& color : colors)
        color = {color.r * factors.r, color.g * factors.g, color.b * factors.b, color.a * factors.a};
    mesh.setColors(colors);
}

void multiplyMeshColorOnGameObject(SceneObject& object, const Color& factors) {
    if (MeshRenderer* renderer = object.get<MeshRenderer>()) multiplyMeshColor(*renderer, factors);
}

void shiftThenScaleUVs(SceneObject& object, Vec2 shift, Vec2 scale) {
    MeshRenderer* renderer = object.get<MeshRenderer>();
    if (!renderer) return;
    if (!renderer->mesh || renderer->mesh->uvs().size() != 4) {
        logError("{} is not a quad", object.name());
        return;
    }
    const Vec2 upperLeft = renderer->mesh->uvs()[0], lowerRight = renderer->mesh->uvs()[3];
    const Vec2 size(lowerRight.x - upperLeft.x, upperLeft.y - lowerRight.y);
    // With u from 0.2 to 0.4, a shift of 0.5 and a scale of 0.5, the centre goes from 0.3 to 0.4
    // and half the width is 0.05, so the quad shows 0.35 to 0.45.
    const Vec2 centre = (upperLeft + lowerRight) * 0.5f + shift * size;
    const Vec2 half = scale * 0.5f * size;
    const Vec2 corners[] = {centre + Vec2(-half.x, half.y), centre + half, centre - half,
                            centre + Vec2(half.x, -half.y)};
    ownMesh(*renderer).setUVs(corners);
}

}  // namespace RVMeshUtil
