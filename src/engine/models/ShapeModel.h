// Shows a model that is built from simple shapes, which are written inside it. docs/models.md tells how.
//
//     <ShapeModel paint="brass" repaint="brass=copper">
//       <box size="40 20 30" at="0 12 0" bevel="3" taper="0.8 0.9"/>
//       <ball size="8 8 8" at="9 20 14" paint="eye" mirror="true"/>
//     </ShapeModel>
//
// Repainting reaches the models of all objects below, too. With wrapped="true" a material's picture goes around the
// model, as on the dome of an explosion. Equal models share one mesh.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/models/ModelReader.h"
#include "engine/render/MeshRenderer.h"

class ShapeModel : public MeshRenderer {
public:
    ShapeModel();
    void onCreate() override;
    void fields(Fields& f) override;

private:
    struct Exchange {
        std::string paint, other;
        std::string place;  // for messages
    };
    void readRepaint(std::string_view text, const std::string& place);
    Repaint repaintFrom(const SceneObject& top) const;  // by this model and by those above, up to that object

    std::vector<Exchange> exchanges;
    const std::set<std::string>* paintsUsed = nullptr;  // none without shapes
};

// While it lives, no model gets its shapes, which take most of the time that a copy takes: for what is copied to be
// asked for figures, and never seen.
class UnseenModels {
public:
    UnseenModels() { ++count; }
    ~UnseenModels() { --count; }
    UnseenModels(const UnseenModels&) = delete;
    UnseenModels& operator=(const UnseenModels&) = delete;

    static bool isOn() { return count > 0; }

private:
    static inline int count = 0;
};
