// A copy of a weapon or a suit that nobody sees, to ask it for its name and price. It goes with its owner.
#pragma once

#include "engine/models/ShapeModel.h"
#include "engine/scene/Template.h"

template <class Gear>
class GearSample {
public:
    explicit GearSample(const Template* prefab) {
        const UnseenModels unseen;
        if (!prefab) return;
        object = prefab->copy();
        object->setActive(false);
    }
    ~GearSample() {
        if (object) object->destroy();
    }
    GearSample(const GearSample&) = delete;
    GearSample& operator=(const GearSample&) = delete;

    Gear* gear() const { return object ? object->get<Gear>() : nullptr; }

private:
    Ref<SceneObject> object;
};
