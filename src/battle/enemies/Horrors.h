// What is left of the horror dimension and the robots: ordinary in battle, odd to look at.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"

class GE_GenericHorrorUnit : public GE_BaseEnemy {};

class GE_GhostTrain : public GE_BaseEnemy {};

class GE_MobilityButcher : public GE_BaseEnemy {
public:
    void init() override;
};

// Wobbles.
class GE_Blob : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

    bool isElder = false;

private:
    Ref<MeshRenderer> mf;
    float blobbySinFrequency = 0.005f;  // radians a frame
    float blobbySinAmp = 1.0f;          // percent of its size
    struct Corner {
        Vec3 rest;
        float sine = 0.0f, cosine = 1.0f;  // of how far it is ahead
    };
    float phase = 0.0f;
    std::vector<Corner> corners;
    std::vector<Vec3> wobbling;
};

// Shoots at everybody in reach, one after the other.
class GE_GhostBot : public GE_BaseEnemy {
public:
    void onStep() override;
    void fields(Fields& f) override;
    void setAttackDisplay(bool rewind) override;

private:
    Ref<SceneObject> headSpin;
};
