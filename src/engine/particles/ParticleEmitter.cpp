/*
 * Throws particles of one EmitterKind, moves them and turns them into billboards, once a step.
 * onEnable() starts anew; then each onStep() moves what flies, throws what is due and rebuilds the
 * boards. Particles live in world space, or in the object's own space if the kind follows it, and
 * show() brings the latter into the world. When throwing has ended and the last particle is gone,
 * the steps do nothing more.
 */
#include "engine/particles/ParticleEmitter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/Renderer.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace {

constexpr float mostParticles = 1000.0f;  // at once: a mistyped rate must not stop the game

// Not the game's own chance: a battle must go the same way whatever flies through the air.
float chance() {
    // The shifts would keep a state of zero at zero for ever, so it starts with another value. The
    // upper 24 bits fit a float exactly, which gives 0 up to, but not including, 1.
    static uint32_t state = 0x2545f491;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return static_cast<float>(state >> 8) / static_cast<float>(1u << 24);
}
float within(RangedFloat range) { return std::lerp(range.m_min, range.m_max, chance()); }

// Within the range's proportions, but with another highest value.
float within(RangedFloat range, float highest) {
    // A range of 4 to 7 with a highest value of 14 gives 8 to 14. Zero or less keeps the kind's
    // own range.
    return highest > 0.0f && range.m_max > 0.0f ? within(range) * highest / range.m_max : within(range);
}

// At 180 degrees `up` runs from 1 to -1, so the cap is the whole ball; throwOne() uses that for
// places.
Vec3 anyDirection(float spreadDegrees) {
    // Even over the cap of a ball around the upward direction.
    const float up = std::lerp(1.0f, std::cos(std::min(spreadDegrees, 180.0f) * radiansPerDegree), chance());
    // Rounding could push the value under the root a little below zero, and the root would not be
    // a number.
    const float around = chance() * 2.0f * std::numbers::pi_v<float>, out = std::sqrt(std::max(1.0f - up * up, 0.0f));
    return {std::cos(around) * out, up, std::sin(around) * out};
}

struct Step {
    size_t from, to;
    float share;
};
// Three values at progress 0.75: place is 1.5, so it goes from 1 to 2 with share 0.5, and alphas
// 1, 1, 0 give 0.5. With a single value both ends are 0. The count must be at least 1.
Step stepOf(size_t count, float progress) {
    const float place = progress * static_cast<float>(count - 1);
    const auto from = static_cast<size_t>(place);
    return {from, std::min(from + 1, count - 1), place - static_cast<float>(from)};
}
float over(const std::vector<float>& values, float progress) {
    const Step step = stepOf(values.size(), progress);
    return std::lerp(values[step.from], values[step.to], step.share);
}
Color over(const std::vector<Color>& values, float progress) {
    const Step step = stepOf(values.size(), progress);
    return mix(values[step.from], values[step.to], step.share);
}

}  // namespace

ParticleEmitter::ParticleEmitter() { billboards = &boards; }

void ParticleEmitter::fields(Fields& f) {
    MeshRenderer::fields(f);
    f("kind", kindName);
    f("startSize", startSize);
    f("startSpeed", startSpeed);
    setKind(kindName);
}

void ParticleEmitter::setKind(std::string_view name) {
    kindName = name;
    kind = EmitterKind::named(name);
    if (kind) material = Material::named(kind->material);
}

void ParticleEmitter::stop() { isOn = false; }
bool ParticleEmitter::isOver() const { return !isOn && particles.empty(); }

void ParticleEmitter::onEnable() {
    MeshRenderer::onEnable();
    particles.clear();
    boards.clear();
    secondsOn = due = 0.0f;
    // Without a known kind it stays off and, with no particles, counts as over, so onStep() never
    // reaches the null kind.
    isOn = kind != nullptr;
}

void ParticleEmitter::onStep() {
    if (isOver()) return;
    const float seconds = Time::delta();
    // Moving comes before throwing, so a new particle is first shown where it was born, at age 0.
    move(seconds);
    if (isOn) emit(seconds);
    // Without a device the particles still age, so isOver() comes true there as well.
    if (Renderer::hasDevice()) show();
}

void ParticleEmitter::emit(float seconds) {
    if (secondsOn == 0.0f) {
        due = static_cast<float>(kind->burst);
        particles.reserve(static_cast<size_t>(kind->burst));
    }
    secondsOn += seconds;
    // With 1.5 due, one is thrown and 0.5 waits for the next step, so low rates work at any frame
    // rate.
    due += kind->rate * seconds;
    due = std::min(due, mostParticles);
    for (; due >= 1.0f; due -= 1.0f) throwOne();
    // A kind with only a burst is done after its first step; one with a rate and no duration goes
    // on until stop().
    isOn = kind->rate > 0.0f && (kind->seconds <= 0.0f || secondsOn < kind->seconds);
}

void ParticleEmitter::throwOne() {
    // The cube root spreads them evenly through the ball: an eighth of them begin within half the
    // radius, which holds an eighth of the volume.
    Particle particle{.position = anyDirection(180.0f) * (kind->radius * std::cbrt(chance())),
                      .velocity = anyDirection(kind->spread) * within(kind->speed, startSpeed),
                      .age = 0.0f,
                      .life = std::max(within(kind->life), 0.01f),
                      .size = within(kind->size, startSize),
                      .angle = within(kind->angle),
                      .spin = within(kind->spin)};
    const Affine& place = object().world();
    // The cube root of the determinant is the mean scale: 2 along each axis gives 8, and so 2. A
    // mirrored object has a negative one, hence the abs.
    particle.size *= std::cbrt(std::abs(glm::determinant(place.basis)));
    if (!kind->follows) {
        particle.position = place.point(particle.position);
        particle.velocity = place.direction(particle.velocity);
    }
    particles.push_back(particle);
}

void ParticleEmitter::move(float seconds) {
    // The exponential makes the loss independent of the frame rate: two half steps keep as much as
    // one whole step.
    const float kept = std::exp(-kind->drag * seconds);
    for (Particle& particle : particles) {
        particle.age += seconds;
        particle.velocity.y -= kind->gravity * seconds;
        particle.velocity *= kept;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.spin * seconds;
    }
    // Whoever has reached its life goes at once, so progress in show() stays below 1.
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleEmitter::show() {
    const Affine& place = object().world();
    boards.clear();
    for (const Particle& particle : particles) {
        const float progress = particle.age / particle.life;
        const float size = particle.size * over(kind->sizes, progress);
        Color color = over(kind->colors, progress);
        color.a *= over(kind->alphas, progress);
        Billboard& board = boards.emplace_back(Billboard{.position = particle.position,
                                                         .width = size,
                                                         .height = size,
                                                         .angle = particle.angle,
                                                         .isFlat = kind->flat,
                                                         .color = color});
        if (kind->stretch > 0.0f) board.along = particle.velocity * kind->stretch;
        if (kind->follows) {
            board.position = place.point(board.position);
            board.along = place.direction(board.along);
        }
    }
}
