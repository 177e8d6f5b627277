/*
 * Gives a few horrors their looks on top of the ordinary enemy step. The blob is the elaborate
 * one: init stores the resting corners of its mesh with their share of the wave, and each step
 * scales them anew from rest, so that no error builds up. The ghost bot spins its head and changes
 * target when its attack rewinds.
 */
#include "battle/enemies/Horrors.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"

void GE_MobilityButcher::init() {
    GE_BaseEnemy::init();
    _healthBarOffset = {25.0f, 100.0f, -75.0f};
}

// ---- GE_Blob

void GE_Blob::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("isElder", isElder);
    f("mf", mf);
    f("blobbySinFrequency", blobbySinFrequency);
    f("blobbySinAmp", blobbySinAmp);
}

void GE_Blob::init() {
    GE_BaseEnemy::init();
    _healthBarOffset = {0.0f, h() + (isElder ? 30.0f : 60.0f), -25.0f};
    if (!mf || !mf->mesh) return;
    phase = Random::uniform() * MathLib::R360;
    for (const Vec3& rest : RVMeshUtil::ownMesh(*mf).vertices()) {
        // Where faces meet, their corners keep together: it follows from the place.
        const float ahead = glm::dot(rest, Vec3(0.129f, 0.782f, 0.377f)) * MathLib::R360;
        // Sine and cosine are worked out here once, so that a step needs only two of them for the
        // whole mesh.
        corners.push_back({.rest = rest, .sine = std::sin(ahead), .cosine = std::cos(ahead)});
    }
    wobbling.resize(corners.size());
}

void GE_Blob::onStep() {
    GE_BaseEnemy::onStep();
    if (!isAlive() || !mf || !mf->mesh || corners.empty()) return;
    // Wrapped at a full circle, or a growing phase would lose precision.
    phase = std::fmod(phase + blobbySinFrequency * _moveSpeedMultiplyer * RVTime::deltaP, MathLib::R360);
    const float sine = std::sin(phase) * blobbySinAmp * 0.01f, cosine = std::cos(phase) * blobbySinAmp * 0.01f;
    for (size_t index = 0; index < corners.size(); ++index) {
        const Corner& corner = corners[index];
        // By the sum rule this is sin(ahead + phase). With an amplitude of 1 the corner swings
        // between 1.24 and 1.26 of its resting place.
        wobbling[index] = corner.rest * (1.25f + corner.sine * cosine + corner.cosine * sine);
    }
    mf->mesh->setVertices(wobbling);
}

// ---- GE_GhostBot

void GE_GhostBot::fields(Fields& f) {
    GE_BaseEnemy::fields(f);
    f("headSpin", headSpin);
}

void GE_GhostBot::onStep() {
    GE_BaseEnemy::onStep();
    if (isAlive() && headSpin) headSpin->setLocalEuler({0.0f, 0.0f, headSpin->localEuler().z + RVTime::deltaP * 2.0f});
}

void GE_GhostBot::setAttackDisplay(bool rewind) {
    if (rewind) turnToNextTarget();
}
