// A flat picture in the world: a shadow under a unit, a mark on the ground, a plane that darkens the screen.
//
//     <PicturePlane material="mat_smallShadow" size="60 40" color="0 0 0 0.4"/>
//
// It stands upright and faces the viewer along +z; turned by 90 degrees about x it lies on the ground.
#pragma once

#include "engine/render/MeshRenderer.h"

class PicturePlane : public MeshRenderer {
public:
    void fields(Fields& f) override;
};
