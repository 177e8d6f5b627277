// Shows a mesh at its object's place. Switched on and off with setEnabled.
#pragma once

#include <memory>
#include <vector>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

struct Billboard;

class MeshRenderer : public Component {
public:
    std::shared_ptr<Mesh> mesh;          // shared with whoever else shows it
    std::shared_ptr<Material> material;  // shared as well: changing it changes all its users
    bool castsShadows = false;
    bool receivesShadows = false;
    uint16_t queue = 0;  // in place of the material's own, for what must be read above all effects; 0: the material's

    Material& ownMaterial();  // a copy for this renderer alone, made on the first call
    Bounds bounds() const;    // in the world; right from the start

    MeshRenderer();
    void onEnable() override;
    void onDisable() override;
    void onMoved() override { hasMoved = true; }
    void fields(Fields& f) override;

protected:
    const std::vector<Billboard>* billboards = nullptr;  // drawn in place of a mesh

private:
    friend class DrawList;
    friend class Drawables;

    bool hasMoved = true;  // since it was drawn last
    uint32_t serial;       // of equally far things the older one is drawn first
    uint32_t slot = 0;     // among the drawables, while it is awake
    const Material* copiedMaterial = nullptr;
};
