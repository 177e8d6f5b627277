/*
 * Works out the view from which the sun's shadow is drawn and renders it into a depth texture.
 * shadowView chooses the light and the bounds, and sunView fits a square around the part of them
 * that the camera shows. tellOfShadow turns that view into the matrix with which surfaces find
 * their place in the texture, and ShadowMap::draw later fills the texture with the same view's
 * matrix. The texture's side follows from the quality, so these steps must be given the same one.
 */
#include "engine/render/ShadowMap.h"

#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>

#include "engine/render/Light.h"
#include "engine/render/Program.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr int firstShadowQuality = 2;

int texelsAt(int quality) { return quality > firstShadowQuality ? 1600 : 1024; }

// The corners of what the view shows of a box: its edges are cut where the box's upper and lower sides are.
Bounds shownPart(const View& view, const Bounds& box, const Mat3& toSun) {
    // Leads from the corners of the device's cube back into the world; dividing by w in the lambda
    // undoes the perspective.
    const Mat4 toWorld = glm::inverse(view.toDevice);
    const auto at = [&](float x, float y, float depth) {
        const Vec4 point = toWorld * Vec4(x, y, depth, 1.0f);
        return Vec3(point) / point.w;
    };
    Bounds part;
    for (const float x : {-1.0f, 1.0f}) {
        for (const float y : {-1.0f, 1.0f}) {
            const Vec3 from = at(x, y, -1.0f), to = at(x, y, 1.0f);
            const float fall = to.y - from.y;
            for (const float height : {box.low.y, box.high.y}) {
                // Share of the way from the near to the far end at which the edge reaches this
                // height. From y = 10 down to -10, height 2 gives (2 - 10) / -20 = 0.4; height 20
                // gives -0.5, cut to 0. A nearly level edge would divide by almost nothing and
                // takes its far end.
                const float share = std::abs(fall) < 1e-3f ? 1.0f : std::clamp((height - from.y) / fall, 0.0f, 1.0f);
                part.add(toSun * glm::clamp(glm::mix(from, to, share), box.low, box.high));
            }
        }
    }
    return part;
}

}  // namespace

std::optional<View> sunView(const View& view, const Bounds& shadowed, const Quat& sunRotation, int texels) {
    if (shadowed.isEmpty()) return std::nullopt;
    // The transpose of a rotation is its inverse.
    const Mat3 fromSun = glm::mat3_cast(sunRotation), toSun = glm::transpose(fromSun);
    const Bounds part = shownPart(view, shadowed, toSun);
    const float needed = std::max(part.size().x, part.size().y);
    // Written as a negation so that a needed size of NaN is turned away too.
    if (!(needed > 0.0f)) return std::nullopt;

    constexpr float step = 1.25f;
    // Rounds up to a power of 1.25 after adding 2%. A need of 10 becomes 10.2 and then 1.25^11,
    // about 11.64; a need of 11 gives the same, so the texels keep their size while the view
    // changes a little.
    const float size = std::pow(step, std::ceil(std::log(needed * 1.02f) / std::log(step)));
    const float texel = size / static_cast<float>(texels);
    const Vec3 center = glm::floor(part.center() / texel) * texel;
    const Bounds whole =
        transformed(shadowed, {toSun, Vec3(0.0f)});  // things nearer to the sun throw shadows into the part

    View sun;
    sun.layers = view.layers;
    sun.isShadow = sun.isFlat = true;
    // The share of the square that the part fills: 10 of 11.64 is about 0.86. The two texels widen
    // it by one on each side, as much as rounding down may have moved the centre.
    sun.used = (Vec2(part.size()) + 2.0f * texel) / size;
    sun.right = fromSun[0], sun.up = fromSun[1], sun.forward = fromSun[2];
    // At least 1, so that a flat scene does not lead to a division by zero below.
    const float depth = std::max(whole.size().z, 1.0f) * 1.01f;
    Mat4 toDevice(toSun);
    // Sideways the square is centred on the visible part, but in depth on the whole bounds, so
    // that throwers outside the view keep their place between -1 and 1.
    toDevice[3] = Vec4(-center.x, -center.y, -whole.center().z, 1.0f);
    sun.toDevice =
        Mat4(Vec4(2.0f / size, 0, 0, 0), Vec4(0, 2.0f / size, 0, 0), Vec4(0, 0, 2.0f / depth, 0), Vec4(0, 0, 0, 1)) *
        toDevice;
    return sun;
}

std::optional<View> shadowView(const View& view, int quality) {
    const Light* sun = findSun();
    if (quality < firstShadowQuality || !sun || !sun->castsShadow) return std::nullopt;
    return sunView(view, Drawables::instance().shadowed(view.layers), sun->object().rotation(), texelsAt(quality));
}

void tellOfShadow(ViewValues& values, const View& sun, int quality) {
    // The third row of the matrix is a unit vector times 2 / depth, so this gives back the depth.
    // A shadowBias of 5 is 0.05 units; over a depth of 100 the bias becomes 0.0005. There must be
    // a sun, as there is once shadowView has given a view.
    const float unitsPerDepth = 2.0f / glm::length(Vec3(glm::transpose(sun.toDevice)[2]));
    const float bias = findSun()->shadowBias * 0.01f / unitsPerDepth;
    const auto texels = static_cast<float>(texelsAt(quality));
    const float half = texels * 0.5f;
    // Takes -1 to 1 to texels, with half a texel added: at 1600 texels, -1 becomes 0.5 and 1
    // becomes 1600.5. Depth goes to 0 to 1, less the bias.
    const Mat4 toTexels(Vec4(half, 0, 0, 0), Vec4(0, half, 0, 0), Vec4(0, 0, 0.5f, 0),
                        Vec4(half + 0.5f, half + 0.5f, 0.5f - bias, 1));
    values.toShadow = toTexels * sun.toDevice;
    values.shadowTexel = 1.0f / texels;
}

void ShadowMap::draw(const DrawList& throwers, Painter& painter, const Mat4& toSunsDevice, int quality) {
    const int wanted = texelsAt(quality);
    if (side != wanted || !frame) resize(wanted);
    glBindFramebuffer(GL_FRAMEBUFFER, frame.get());
    glViewport(0, 0, side, side);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    // Pushes the stored depths away from the sun, so that lit surfaces do not shadow themselves.
    // It must be off again afterwards, or it would shift all that is drawn later.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2.0f);
    ViewValues fromSun;
    fromSun.toDevice = toSunsDevice;
    painter.drawDepths(throwers, fromSun);
    glDisable(GL_POLYGON_OFFSET_FILL);
    glActiveTexture(GL_TEXTURE0 + Program::shadowUnit);
    glBindTexture(GL_TEXTURE_2D, depths.get());
}

void ShadowMap::resize(int newSide) {
    side = newSide;
    depths = DeviceHandle(DeviceHandle::Kind::Texture);
    glActiveTexture(GL_TEXTURE0 + Program::shadowUnit);
    glBindTexture(GL_TEXTURE_2D, depths.get());
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, side, side, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (const GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, edge, GL_CLAMP_TO_EDGE);
    // A lookup now gives the result of comparing a depth with the stored one, not the stored
    // depth, and GL_LINEAR can blend the results of neighbouring texels into softer edges.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    frame = DeviceHandle(DeviceHandle::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frame.get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depths.get(), 0);
}
