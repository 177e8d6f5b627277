/*
 * Animates short-lived battle effects by rewriting mesh colours, corners, texture coordinates and
 * scale in each step. Most types that recolour a mesh copy its colours in init, change the copy in
 * onStep and hand it to paint, which writes to a mesh owned by that one object. Hits reach the
 * shields through flashShield, which touches just the copy and shows at the next step. Effects
 * that can be used again set their clocks and fades back in refresh, while init does the work that
 * is needed once. Those with an end call destruct on themselves when their time, fade, heat or
 * animation runs out.
 */
#include "battle/effects/Explosions.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"

namespace {

constexpr float shieldSpin = 120.0f;  // degrees a second

// Multiplied on the right, so the turn is about the object's own upright axis even when it is
// tilted.
void spin(SceneObject& object, float degrees) {
    object.setLocalRotation(object.localRotation() * fromEuler({0.0f, degrees, 0.0f}));
}

// On the object, or on the part of it that has one.
MeshRenderer* pictureOf(const RVBaseObject& object) {
    return object.object().getBelow<MeshRenderer>(Search::InactiveToo);
}

// Gives a copy with one colour for each vertex, or an empty list when there is no mesh. Callers
// rely on that: loops over an empty list do nothing, and random picks check for it first.
std::vector<Color> colorsOf(const MeshRenderer* picture) {
    if (!picture || !picture->mesh) return {};
    const auto colors = picture->mesh->colors();
    std::vector<Color> copy(colors.begin(), colors.end());
    copy.resize(picture->mesh->vertices().size());  // white where it has none
    return copy;
}

void paint(const RVBaseObject& object, const std::vector<Color>& colors) {
    MeshRenderer* picture = pictureOf(object);
    // Gives the picture a mesh of its own before writing, as other objects may be showing the same
    // one.
    if (picture && picture->mesh) RVMeshUtil::ownMesh(*picture).setColors(colors);
}

Color blackAnd(float alpha) { return {0.0f, 0.0f, 0.0f, alpha}; }

}  // namespace

// shields

void GE_FX_BasicShield::init() {
    RVBaseObject::init();
    colors = colorsOf(pictureOf(*this));
    // Starts the shield near its resting alpha of 0.25, to which onStep pulls it.
    for (Color& color : colors) color.a *= 0.25f;
    paint(*this, colors);
}

void GE_FX_BasicShield::onStep() {
    RVBaseObject::onStep();
    // Closes a fifth of the gap to 0.25 for each unit of deltaP. After a flash, steps of 1 take
    // alpha from 1 to 0.85 and then 0.73, quick at first and slower later.
    for (Color& color : colors) color.a += 0.2f * RVTime::deltaP * (0.25f - color.a);
    paint(*this, colors);
    spin(object(), shieldSpin * RVTime::deltaTime);
}

// The strength of the hit plays no part: any damage lights the whole shield fully, and onStep lets
// it sink again.
void GE_FX_BasicShield::flashShield(float) {
    for (Color& color : colors) color.a = 1.0f;
}

void GE_FX_FluxReverser::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("ShieldColor", ShieldColor);
}

void GE_FX_FluxReverser::init() {
    RVBaseObject::init();
    colors = colorsOf(pictureOf(*this));
    // Black is the resting state here; the mesh's own colours serve just to give the number of
    // corners.
    std::ranges::fill(colors, blackAnd(1.0f));
    paint(*this, colors);
}

void GE_FX_FluxReverser::flashShield(float damage) {
    // Without corners there is no index to draw.
    if (colors.empty()) return;
    // 5 damage is lifted to 0.25 so that weak hits still show, 25 gives 0.5, and from 50 on it
    // stays at 1.
    const float strength = std::clamp(damage / 50.0f, 0.25f, 1.0f);
    // Corners are drawn with repetition, so fewer than 50 may light up, and a later spark replaces
    // an earlier one on the same corner.
    for (int spark = 0; spark < 50; ++spark) {
        const bool isColored = Random::uniform() > 0.5f;
        colors[static_cast<size_t>(Random::below(static_cast<int>(colors.size())))] =
            isColored ? ShieldColor * strength : Color{strength, strength, strength, strength};
    }
}

void GE_FX_FluxReverser::onStep() {
    RVBaseObject::onStep();
    if (colors.empty()) return;
    // One random corner glimmers in each step, so the shield stays visible without being hit.
    colors[static_cast<size_t>(Random::below(static_cast<int>(colors.size())))] = ShieldColor * 0.4f;
    // The share is held to 1, so a long frame ends at black instead of shooting past it.
    for (Color& color : colors) color = mix(color, blackAnd(1.0f), std::min(2.5f * RVTime::deltaTime, 1.0f));
    paint(*this, colors);
    spin(object(), shieldSpin * RVTime::deltaTime);
}

// energy lines

void GE_FX_EnergyDischargeLine::init() {
    RVBaseObject::init();
    // The original stays untouched as the base for each fade; current has the same size and takes
    // the result.
    original = current = colorsOf(pictureOf(*this));
}

// Brings a line back to full brightness with no fading speed, so that a reused one does not go on
// from where it ended.
void GE_FX_EnergyDischargeLine::refresh() {
    RVBaseObject::refresh();
    fade = 1.0f;
    fadeSpeed = 0.0f;
}

void GE_FX_EnergyDischargeLine::onStep() {
    RVBaseObject::onStep();
    // Tested before painting, so a fade below zero does not reach the colours.
    if (fade <= 0.0f) {
        destruct();
        return;
    }
    for (size_t corner = 0; corner < original.size(); ++corner) current[corner] = original[corner] * fade;
    paint(*this, current);
    fade -= fadeSpeed * RVTime::deltaP;
    // The fade gathers speed. With deltaP at 1 the speed goes from 0 to 0.00525 and then to about
    // 0.0108, so the line holds at first and then drops away.
    fadeSpeed = RVTime::deltaP * 1.05f * (RVTime::deltaP * 0.005f + fadeSpeed);
}

// explosions

void GE_FX_ExplosionHemisphere::init() {
    RVBaseObject::init();
    if (MeshRenderer* picture = pictureOf(*this); picture && picture->mesh) {
        const auto known = RVMeshUtil::ownMesh(*picture).uvs();  // its own from now on, not in the middle of a battle
        originalUVs.assign(known.begin(), known.end());
    }
    // One of twelve turns, 30 degrees apart, so that domes side by side differ.
    spin(object(), 30.0f * static_cast<float>(Random::below(12)));
}

void GE_FX_ExplosionHemisphere::refresh() {
    RVBaseObject::refresh();
    seconds = 0.0f;
    // This is also the alpha. It holds for half a second and then falls by 0.5 a second, so the
    // dome is gone after about one second.
    fade = 0.25f;
    uvSpeed = 0.0185f;
    // onStep scrolls these in place, so each new use has to start from the untouched copy.
    uvs = originalUVs;
    object().setLocalScale(0.1f);
}

void GE_FX_ExplosionHemisphere::onStep() {
    RVBaseObject::onStep();
    constexpr float secondsAtFull = 0.5f;
    seconds += RVTime::deltaTime;
    if (seconds > secondsAtFull) fade -= 0.5f * RVTime::deltaTime;
    MeshRenderer* picture = pictureOf(*this);
    if (fade <= 0.0f || !picture || !picture->mesh) {
        destruct();
        return;
    }
    Mesh& mesh = RVMeshUtil::ownMesh(*picture);
    mesh.setColor({1.0f, 1.0f, 1.0f, fade});
    for (Vec2& uv : uvs) uv.y += uvSpeed * RVTime::deltaP;
    mesh.setUVs(uvs);
    // The scrolling slows with each step. At a deltaP of 1 the steps add up to at most 0.0185 /
    // 0.02 = 0.925 of the texture.
    uvSpeed *= 0.98f;
    const Vec3 scale = object().localScale();
    // Covers a part of the remaining way, fast at first: with delta20 at 1, a scale of 0.1 aiming
    // for 2.5 goes to 1.18. maxScale is read anew each step, so it may be set after refresh.
    object().setLocalScale(scale + (Vec3(maxScale) - scale) * (0.45f * RVTime::delta20));
}

void GE_FX_ExplosionParticle::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("flash", flash);
    f("sparks", sparks);
    f("wave", wave);
}

void GE_FX_ExplosionParticle::refresh() {
    RVBaseObject::refresh();
    secondsLeft = lifespan;
}

// Sizes come from fixed bases and not from the present values, so calling it again does not add
// up. Emitters that are not set are left out.
void GE_FX_ExplosionParticle::setSize(float scale) {
    if (flash) flash->startSize = 140.0f * scale;
    if (sparks) sparks->startSpeed = 35.0f * scale;
    if (wave) wave->startSize = 230.0f * scale;
}

void GE_FX_ExplosionParticle::onStep() {
    RVBaseObject::onStep();
    if ((secondsLeft -= RVTime::deltaTime) < 0.0f) destruct();
}

void GE_FX_Explosion::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("explosionTime", explosionTime);
    f("loopduration", loopduration);
}

void GE_FX_Explosion::onStep() {
    RVBaseObject::onStep();
    explosionTime += RVTime::deltaTime;
    const auto channel = [&](float ahead) {
        constexpr float fullCircle = 6.2831853f;
        // Runs from -0.25 to 0.75, so a channel can dip below zero for part of the circle.
        return std::sin(fullCircle * (explosionTime / loopduration + ahead)) * 0.5f + 0.25f;
    };
    const float red = channel(0.0f), green = channel(1.0f / 3.0f), blue = channel(2.0f / 3.0f);
    const float sum = red + green + blue;
    // Dividing by the sum makes the three factors add up to 1. A quarter of the way round, red is
    // 0.75 and the others are 0, which gives pure red.
    if (const MeshRenderer* picture = pictureOf(*this); picture && picture->material && sum != 0.0f)
        picture->material->setColor("_ChannelFactor", {red / sum, green / sum, blue / sum, 0.0f});
}

// small things

void GE_FX_BlastWisp::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("vel", vel);
}

void GE_FX_BlastWisp::onStep() {
    RVBaseObject::onStep();
    // Slows by a twentieth in each step, before moving, so the whole flight nears 19 times the
    // first velocity: 2 units a frame lead to about 38.
    vel *= 0.95f;
    object().setPosition(object().position() + vel);
    // The animation sets the lifetime: the wisp goes as soon as its last frame is reached.
    if (static_cast<float>(currentFrame()) >= totalFrames() - 1.0f) destruct();
}

void GE_FX_FireBlob::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("color_white", color_white);
    f("color_fire", color_fire);
    f("color_ember", color_ember);
    f("color_smoke", color_smoke);
    f("color_black", color_black);
}

void GE_FX_FireBlob::init() {
    RVBaseObject::init();
    rScale = Random::between(0.5f, 3.0f);
    const MeshRenderer* picture = pictureOf(*this);
    originalColors = colors = colorsOf(picture);
    if (picture && picture->mesh) {
        const auto corners = picture->mesh->vertices();
        originalVertices.assign(corners.begin(), corners.end());
    }
    vertices = originalVertices;
    // Gives the blob its first colour and its small starting size at once, without waiting for a
    // step.
    updateMesh();
}

void GE_FX_FireBlob::onStep() {
    RVBaseObject::onStep();
    logWarning("DO NOT USE - needs perf fix");
    // Heat starts at 1 and drives everything else. It is used up after about 1.33 seconds; growth
    // turns into shrinking after about 0.3.
    heat -= 0.75f * RVTime::deltaTime;
    if (heat > 0.77f)
        pScale += 0.12f * RVTime::deltaP * (rScale - pScale);
    else
        pScale -= 0.01f;
    updateMesh();
    if (heat < 0.0f) destruct();
}

void GE_FX_FireBlob::updateMesh() {
    logWarning("DO NOT USE - needs perf fix");  // each blob makes a mesh of its own anew in every frame
    MeshRenderer* picture = pictureOf(*this);
    if (!picture || !picture->mesh) return;
    const std::array coldToHot = {color_black, color_smoke, color_ember, color_fire, color_white};
    const float degree = std::clamp(heat, 0.0f, 1.0f) * 4.0f;
    // At full heat degree is 4, the last colour. Stopping at 3 keeps the next index inside the
    // array, and the mix then gives the hottest colour whole.
    const size_t below = std::min(static_cast<size_t>(degree), coldToHot.size() - 2);
    const Color tint = mix(coldToHot[below], coldToHot[below + 1], degree - static_cast<float>(below));
    // Happens once, when the blob has cooled to half; the flag keeps later steps from looking the
    // material up again.
    if (heat <= 0.5f && !matSwitch) {
        matSwitch = true;
        picture->material = Material::named("mat_fx_colorgeo_NORM");
    }
    // From 0.8 up the plain tint covers the mesh's own shades, at 0.7 half of it does, and from
    // 0.6 down the shades show in full.
    const float glare = std::clamp((heat - 0.6f) / 0.2f, 0.0f, 1.0f);  // hides its shades
    for (size_t corner = 0; corner < colors.size(); ++corner) {
        const Color& own = originalColors[corner];
        colors[corner] = mix({tint.r * own.r, tint.g * own.g, tint.b * own.b, tint.a * own.a}, tint, glare);
        // Scaled from the original corners; scaling the last result would multiply the sizes step
        // after step.
        vertices[corner] = originalVertices[corner] * pScale;
    }
    Mesh& mesh = RVMeshUtil::ownMesh(*picture);
    mesh.setVertices(vertices);
    mesh.setColors(colors);
}

void GE_FX_GenericTimedAutoDestruct::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("lifespan", lifespan);
    f("scaleBy", scaleBy);
    f("fadeAlphaInMeshColors", fadeAlphaInMeshColors);
    f("fadeAlphaInMeshColorsStartingAtSecRemaining", fadeAlphaInMeshColorsStartingAtSecRemaining);
    f("fadeColorInMeshColors", fadeColorInMeshColors);
    f("fadeColorInMeshColorsStartingAtSecRemaining", fadeColorInMeshColorsStartingAtSecRemaining);
}

void GE_FX_GenericTimedAutoDestruct::init() {
    RVBaseObject::init();
    // The lists stay empty when nothing is to fade, and onStep takes that as its sign to leave the
    // mesh alone.
    if (fadeAlphaInMeshColors || fadeColorInMeshColors) original = current = colorsOf(pictureOf(*this));
}

void GE_FX_GenericTimedAutoDestruct::onStep() {
    RVBaseObject::onStep();
    lifespan -= RVTime::deltaTime;
    if (lifespan < 0.0f) {
        destruct();
        return;
    }
    if (scaleBy != 0.0f) object().setLocalScale(object().localScale() + Vec3(scaleBy));
    if (original.empty()) return;
    // Stays at 1 until the remaining time drops below start, then falls evenly: with a start of 2
    // and 0.5 seconds left it is 0.25. A start of 0 does not reach the division, since lifespan is
    // not negative here.
    const auto shareLeft = [&](bool fades, float start) {
        return fades && lifespan < start ? std::max(lifespan, 0.0f) / start : 1.0f;
    };
    const float alpha = shareLeft(fadeAlphaInMeshColors, fadeAlphaInMeshColorsStartingAtSecRemaining);
    const float color = shareLeft(fadeColorInMeshColors, fadeColorInMeshColorsStartingAtSecRemaining);
    // Spares the mesh a rewrite until a fade has begun; the comparison is exact because shareLeft
    // returns 1 itself.
    if (alpha == 1.0f && color == 1.0f) return;
    for (size_t corner = 0; corner < original.size(); ++corner) {
        current[corner] = original[corner] * color;
        current[corner].a *= alpha;
    }
    paint(*this, current);
}
