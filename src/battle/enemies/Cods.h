// The cods, and the tank that looks after them.
#pragma once

#include "battle/core/units/GE_BaseEnemy.h"
#include "engine/render/MeshRenderer.h"

// Swims in strokes: a push, a wiggle that wears off, a glide.
class GE_DeathCod : public GE_BaseEnemy {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void setBaseDisplay() override {}  // its own step turns it

    float swimModifier = 1.0f;  // how quickly it wiggles

private:
    void swim();
    void chase();
    void wiggle();
    void fall();

    Ref<SceneObject> propellor;
    float wigglePhase = 0.0f, stroke = 0.0f;          // 1 at its start
    float sinceStroke = 0.0f, strokeInterval = 2.0f;  // seconds
    float cruisingSpeed = 1.0f;
    float fallSpeed = 0.0f;
};

// Turns its weapon on friends that are hurt, since it heals.
class GE_DrCod : public GE_DeathCod {
public:
    void onStep() override;
    void updateTotalTargets() override;

private:
    GE_BaseUnit* findPatient() const;

    float age = 0.0f;  // seconds
};

class GE_EnemySC_FishTank : public GE_BaseEnemy {
public:
    void onStep() override;
    void fields(Fields& f) override;

private:
    void careForCods();
    void care(GE_BaseUnit& cod);
    void rollTreads();

    Ref<MeshRenderer> mf_treads;
    std::vector<Vec2> treadUVs;
    float age = 0.0f, sinceShield = 0.0f;  // seconds
};
