// Bodies that lie still. The simulation does not know them; they wait here until something near them changes.
#pragma once

#include <btBulletCollisionCommon.h>
#include <vector>

#include "engine/scene/Layer.h"

class RigidBody;

class RestingBodies {
public:
    void add(RigidBody& body);  // as it lies now
    void remove(RigidBody& body);

    // Those within the bounds that are on one of the layers; good until the next question.
    const std::vector<RigidBody*>& near(const btVector3& low, const btVector3& high, LayerMask layers);

private:
    struct Place {
        btVector3 low, high;
        LayerMask layer;
        RigidBody* body;
    };

    std::vector<Place> places;
    std::vector<RigidBody*> found;
};
