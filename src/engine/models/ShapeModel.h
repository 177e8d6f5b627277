// Shows a model that is built from simple shapes, which are written inside it. docs/models.md tells how.
//
//     <ShapeModel paint="brass" repaint="brass=copper">
//       <box size="40 20 30" at="0 12 0" bevel="3" taper="0.8 0.9"/>
//       <ball size="8 8 8" at="9 20 14" paint="eye" mirror="true"/>
//     </ShapeModel>
//
// With wrapped="true" a material's picture goes around the model, as on the dome of an explosion. Equal models share
// one mesh.
#pragma once

#include "engine/render/MeshRenderer.h"

class ShapeModel : public MeshRenderer {
public:
    ShapeModel();
    void fields(Fields& f) override;
};
