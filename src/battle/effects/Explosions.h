// What is seen for a moment: domes of fire, energy lines, shields, sparks. Each animates itself and ends by itself, or
// goes home to its pool; shields stay until their status effect ends.
#pragma once

#include <vector>

#include "engine/particles/ParticleEmitter.h"
#include "framework/sprites/RVBaseObject.h"

class GE_FX_BasicShield : public RVBaseObject {
public:
    void init() override;
    void onStep() override;
    void flashShield(float damage);

private:
    std::vector<Color> colors;
};

// The shield that throws damage back: its corners light up where it is hit.
class GE_FX_FluxReverser : public RVBaseObject {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void flashShield(float damage);

private:
    Color ShieldColor;
    std::vector<Color> colors;
};

class GE_FX_EnergyDischargeLine : public RVBaseObject {
public:
    void init() override;
    void refresh() override;
    void onStep() override;

private:
    std::vector<Color> original, current;
    float fade = 0.0f, fadeSpeed = 0.0f;
};

// The dome of an explosion, or its ball in the air.
class GE_FX_ExplosionHemisphere : public RVBaseObject {
public:
    void init() override;
    void refresh() override;
    void onStep() override;

    float maxScale = 2.5f;

private:
    std::vector<Vec2> uvs, originalUVs;
    float seconds = 0.0f, fade = 0.0f, uvSpeed = 0.0f;
};

// Its flash, sparks and shock wave.
class GE_FX_ExplosionParticle : public RVBaseObject {
public:
    void refresh() override;
    void onStep() override;
    void fields(Fields& f) override;
    void setSize(float scale);

    Ref<ParticleEmitter> flash, sparks, wave;

private:
    static constexpr float lifespan = 4.0f;  // seconds
    float secondsLeft = lifespan;
};

// Makes the colours of an explosion's material run in a circle.
class GE_FX_Explosion : public RVBaseObject {
public:
    void onStep() override;
    void fields(Fields& f) override;

private:
    float explosionTime = 1.0f, loopduration = 5.0f;  // seconds
};

class GE_FX_BlastWisp : public RVBaseObject {
public:
    void onStep() override;
    void fields(Fields& f) override;

    Vec3 vel;  // a frame
};

// An animated puff; whoever makes it lets it end with its animation.
class GE_FX_EntrailPuff : public RVBaseObject {};

// Cools down from white over red to black smoke.
class GE_FX_FireBlob : public RVBaseObject {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void updateMesh();

private:
    Color color_white, color_fire, color_ember, color_smoke, color_black;
    float heat = 1.0f;
    float pScale = 0.25f, rScale = 1.0f;  // how large it is, and becomes
    bool matSwitch = false;               // it no longer shines
    std::vector<Color> originalColors, colors;
    std::vector<Vec3> originalVertices, vertices;
};

// Goes after a while, and may grow and fade until then.
class GE_FX_GenericTimedAutoDestruct : public RVBaseObject {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    float lifespan = 2.0f;  // seconds
    float scaleBy = 0.0f;   // a frame
    bool fadeAlphaInMeshColors = false, fadeColorInMeshColors = false;
    float fadeAlphaInMeshColorsStartingAtSecRemaining = 0.0f, fadeColorInMeshColorsStartingAtSecRemaining = 0.0f;
    std::vector<Color> original, current;
};
