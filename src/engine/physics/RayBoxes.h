// The awake box colliders as rays see them: a shelf for each layer, and on it flat arrays, compared four boxes at a
// time.
//
// A ray looks at every box of its layers. For the few hundred of a battle that takes a sixth of the time it takes
// through Bullet's tree of bounds, which besides has to be kept in order while they move. Boxes that moved are worked
// out when a ray asks for their layer; debris that no ray ever looks for costs nothing here.
#pragma once

#include <optional>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Layer.h"

class BoxCollider;

class RayBoxes {
public:
    static RayBoxes& instance();

    void add(BoxCollider& collider);
    void remove(BoxCollider& collider);
    void note(BoxCollider& collider);  // its place, size or layer changed

    struct Hit {
        BoxCollider* collider;
        float distance;
        Vec3 normal;
    };
    std::optional<Hit> nearest(const Ray& ray, LayerMask layers, float maxDistance);

private:
    using Four = float __attribute__((vector_size(16)));  // one number of each of four neighbouring boxes

    struct Bounds4 {
        Four side[2][3];  // lower and upper, along x, y and z
    };
    struct Box {
        BoxCollider* collider;
        bool isStale = true;
        Affine worldToCube;  // the cube reaches from -1 to 1
    };
    struct Shelf {
        Layer layer;
        std::vector<Box> boxes;
        std::vector<Bounds4> bounds;  // of boxes 0 to 3, 4 to 7 ...
        bool hasStale = false;

        void bringUpToDate();
        void workOut(size_t index);
        void setBounds(size_t index, Vec3 low, Vec3 high);
        void setEmpty(size_t index);  // no ray meets it
        void findNearest(const Ray& ray, float maxDistance, std::optional<Hit>& best) const;
    };

    Shelf& shelfFor(Layer layer);

    std::vector<Shelf> shelves;  // of the layers that have had colliders
};
