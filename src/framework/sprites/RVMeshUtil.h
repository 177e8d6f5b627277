// Colours and texture coordinates of what objects show.
//
// Meshes are shared: a letter's with all equal letters, a model's with all copies of its template. Each call here gives
// the object a mesh of its own first, if others show the same one.
#pragma once

#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

namespace RVMeshUtil {

Mesh& ownMesh(MeshRenderer& renderer);  // to change it in other ways; the renderer must have a mesh

// Every corner's colour. With maskAlpha each corner keeps its alpha. Hidden objects below are left out.
void setMeshColor(MeshRenderer& renderer, const Color& color, bool maskAlpha = false);
void setMeshColorOnGameObject(SceneObject& object, const Color& color, bool maskAlpha = false);
void setRecursiveMeshColorOnAllObjectsIn(SceneObject& object, const Color& color, bool maskAlpha = false);

// A mesh without colours of its own counts as clear black here, and stays that.
void multiplyMeshColor(MeshRenderer& renderer, const Color& factors);
void multiplyMeshColorOnGameObject(SceneObject& object, const Color& factors);

// Moves (in widths and heights) and scales the part of the texture that a quad shows.
void shiftThenScaleUVs(SceneObject& object, Vec2 shift, Vec2 scale);

}  // namespace RVMeshUtil
