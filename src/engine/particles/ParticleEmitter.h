// Throws particles of one kind from its object's place: <ParticleEmitter kind="sparks"/>. It begins in the frame after
// it woke, and anew each time it wakes, so that a pooled effect plays again.
#pragma once

#include <string>
#include <vector>

#include "engine/particles/EmitterKind.h"
#include "engine/render/Billboard.h"
#include "engine/render/MeshRenderer.h"

class ParticleEmitter : public MeshRenderer {
public:
    // In place of the kind's own; each particle still differs from it as the kind says.
    float startSize = 0.0f;
    float startSpeed = 0.0f;

    void setKind(std::string_view name);
    void stop();          // no new ones; those in the air fly on
    bool isOver() const;  // nothing flies, and nothing will
    int particleCount() const { return static_cast<int>(particles.size()); }

    ParticleEmitter();
    void onEnable() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    struct Particle {
        Vec3 position, velocity;
        float age, life, size, angle, spin;
    };

    void emit(float seconds);
    void throwOne();
    void move(float seconds);
    void show();

    const EmitterKind* kind = nullptr;
    std::string kindName;
    std::vector<Particle> particles;
    std::vector<Billboard> boards;
    float secondsOn = 0.0f;
    float due = 0.0f;  // particles to throw, with fraction
    bool isOn = false;
};
