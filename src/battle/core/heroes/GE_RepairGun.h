// Held in a hero's other hand; his repair beam leaves from it.
#pragma once

#include "framework/sprites/RVBaseObject.h"

class GE_RepairGun : public RVBaseObject {
public:
    void fields(Fields& f) override;

    Ref<SceneObject> rayExit;
};
