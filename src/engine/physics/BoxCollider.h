// A box that rays and bodies hit; part of its object, turned and scaled with it.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layer.h"

class RigidBody;

class BoxCollider : public Component {
public:
    std::string name;  // its own, besides the object's; screens know their controls by it

    Vec3 center() const { return ownCenter; }
    Vec3 size() const { return ownSize; }
    void setCenter(Vec3 center);
    void setSize(Vec3 size);

    // Takes the cube from -1 to 1 to the box as it lies in the world. A flat box gets a little thickness; one that has
    // shrunk to a line or a point is nowhere, and nothing hits it.
    std::optional<Affine> cubeToWorld() const;

    BoxCollider();
    ~BoxCollider() override;
    void onEnable() override;
    void onDisable() override;
    void onMoved() override;
    void fields(Fields& f) override;

private:
    friend class RayBoxes;
    friend class BodyWorld;
    struct Obstacle;  // what bodies bump into

    void noteChange();

    Vec3 ownCenter;
    Vec3 ownSize{1.0f};

    Layer rayLayer;  // its place among the RayBoxes
    size_t rayIndex = 0;

    RigidBody* body = nullptr;           // above it: then it is part of that body's shape, else an obstacle
    std::unique_ptr<Obstacle> obstacle;  // once it was needed
    Vec3 scaleInBody;                    // of its object, when that shape was made; zero if it doesn't fit any more
    size_t worldIndex = 0;
    uint32_t serial = 0;  // new each time it wakes
    bool isStale = true;  // for the bodies
};
