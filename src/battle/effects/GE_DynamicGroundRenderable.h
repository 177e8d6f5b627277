// Things that end up painted on the ground: splatters, and the debris of the fallen.
#pragma once

#include "engine/physics/RigidBody.h"
#include "framework/sprites/RVBaseObject.h"

class GE_DynamicGroundRenderable : public RVBaseObject {
public:
    void init() override;
    void onStep() override;

    int groundRenderCount = 0;     // tiles on which it is still to be painted
    float staggeredOutro = 0.0f;   // above 0: seconds until it goes
};

// A piece of debris: it flies, comes to rest, and is painted on the ground. Some explode where they land.
class GE_ExplodedShrap : public GE_DynamicGroundRenderable {
public:
    void init() override;
    void refresh() override;
    void destruct() override;
    void onStep() override;
    void fields(Fields& f) override;

    void setForce(bool realPhysics, Vec3 force);  // the first one counts
    void setChunkyLifespan(float factor);
    void setAsInvisProxy();  // only its trail is seen
    void setNormal();

    bool isExplosive = false;
    float explosiveFireDMG = 0.0f;
    bool isLargeChunk = false;  // bursts into smaller ones

private:
    void touch(const SceneObject& other);
    void moveSimply();
    void settle();
    void explode(bool onGround);
    void chunkyExplode();
    int mostReactions() const;

    Ref<RigidBody> rb;
    std::shared_ptr<Material> freshMaterial;  // its own, while it is being painted
    bool usesPhysics = false, hasForce = false, isSetForBaking = false, didDestruct = false;
    bool explodesNow = false;  // after the step: contacts are reported in the middle of it
    int reactions = 10;        // 0: it lands without any
    float secondsLeft = 5.0f;
    Vec3 velocity, spin;       // without physics: per frame, and degrees a second
    float gravity = -0.2f;
};
