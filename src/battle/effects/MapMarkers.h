// Signs on the battle map: what comes down here, where a hero goes, where he fell, what to do next.
#pragma once

#include <string_view>
#include <vector>

#include "framework/sprites/RVBaseObject.h"

// The ring on the ground and the stem under a tip.
class UIO_GroundTipMarker : public RVBaseObject {
public:
    void onStep() override;
    void fields(Fields& f) override;

    Ref<SceneObject> groundRadial, vertical;
};

// A box with a text, over a place on the map.
class UIO_HUDMapMarker : public RVBaseObject {
public:
    void setBoxSprite(std::string_view sprite);
    void setTimer(float seconds);           // then it goes
    void setGroundMarker(Vec3 groundPoint);  // one at a time
    bool standsOnGround() const { return groundMarker.get(); }
    float w() const override;  // of the box, once it has one
    float h() const override;

    void onStep() override;
    void fields(Fields& f) override;

private:
    Ref<SceneObject> mainBox;
    Ref<RVBaseObject> boxSprite;
    Ref<UIO_GroundTipMarker> groundMarker;
    float secondsLeft = 0.0f;
    bool expires = false;
};

// Where something will land: a patch that glows and a column of light.
class UIO_IncomingDeploymentMarker : public RVBaseObject {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    Ref<MeshRenderer> groundMF, columnMF;
    std::vector<Vec2> columnUVs;
    float glowRadians = 0.0f;
};

// Over a hero who has just fallen.
class GE_HUDObj_SoldierDown : public RVBaseObject {
public:
    void init() override;
    void onStep() override;

private:
    float lifespan = 4.0f;  // seconds
};

// Something will strike here.
class GE_groundTargetWarningBlip : public RVBaseObject {
public:
    void init() override;
    void onStep() override;

    bool useTimer = false;  // goes after two seconds; if not, when its creator takes it away
    float maxScale = 0.6f;

private:
    float displayScale = 0.0f, displayFrames = 0.0f;
    float pulse = 0.0f, pulseSize = 0.025f;
};

// A corner of a hero's way, or its goal.
class GE_MovementLocatorNode : public RVBaseObject {
public:
    void setPrimary();
    void setAsSubNode();  // smaller
    void onStep() override;
    void fields(Fields& f) override;

private:
    Ref<SceneObject> outer, inner;
};
