/*
 * Shows part of a sprite by cutting its quad into smaller ones. Fill takes the current frame's
 * corners, with place and texture coordinates joined in one four-part vector, so that each cut
 * moves both alike and the picture is cropped, not stretched. filledParts picks the pieces, sweep
 * trims those of the radial types, and the result goes into a mesh of the object's own. Visibility
 * depends on both the visible flag and the amount.
 */
#include "framework/sprites/UIO_FilledSprite.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/log/Log.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/sprites/RVSpriteData.h"

namespace {

// Clockwise from the lower left; each corner's place, then its place in the texture.
using Quad = std::array<Vec4, 4>;

// The limits are shares of the whole, from 0, 0 at the lower left to 1, 1 at the upper right.
Quad part(const Quad& whole, Vec2 from, Vec2 to) {
    const Vec4 size = whole[2] - whole[0];
    const Vec4 low = whole[0] + size * Vec4(from, from), high = whole[0] + size * Vec4(to, to);
    return {low, Vec4(low.x, high.y, low.z, high.w), high, Vec4(high.x, low.y, high.z, low.w)};
}

// Keeps what a hand sweeps that turns a quarter about one corner. False: nothing is left.
bool sweep(Quad& quad, float share, bool clockwise, int pivot) {
    if (share < 0.001f) return false;
    if (share > 0.999f) return true;
    // Corners count clockwise from the pivot, so 2 is always the diagonal one and 1 and 3 are its
    // neighbours.
    const auto corner = [&](int steps) -> Vec4& { return quad[static_cast<size_t>((pivot + steps) % 4)]; };
    const Vec4& start = corner(clockwise ? 1 : 3);
    Vec4 &opposite = corner(2), &end = corner(clockwise ? 3 : 1);
    const float slope = std::tan(share * 90.0f * radiansPerDegree);
    // The hand meets the diagonal corner at half a share. Before that, two corners meet on the far
    // edge and leave a triangle: a share of a third is 30 degrees, 0.577 along that edge. After
    // it, only the end corner slides back towards its own place.
    if (slope < 1.0f)
        opposite = end = glm::mix(start, opposite, slope);
    else
        end = glm::mix(end, opposite, 1.0f / slope);
    return true;
}

// Lists here are used again: a battle fills dozens of bars in each frame.
const std::vector<Quad>& filledParts(const Quad& whole, FillType type, float amount, bool invert) {
    static std::vector<Quad> parts;
    parts.clear();
    const auto add = [&](Quad quad, float share, bool clockwise, int pivot) {
        if (sweep(quad, std::clamp(share, 0.0f, 1.0f), clockwise, pivot)) parts.push_back(quad);
    };
    // An inverted amount of 0.3 keeps the range from 0.7 to 1.
    const float low = invert ? 1.0f - amount : 0.0f, high = invert ? 1.0f : amount;
    switch (type) {
        case FillType::Horizontal: parts.push_back(part(whole, {low, 0}, {high, 1})); break;
        case FillType::Vertical: parts.push_back(part(whole, {0, low}, {1, high})); break;
        case FillType::Radial90: add(whole, amount, invert, 0); break;
        case FillType::Radial180:
            // Each half covers half of the amount. At 0.75 the left one gets 1.5, clamped to full,
            // and the right one 0.5; inverted, they swap.
            add(part(whole, {0, 0}, {0.5f, 1}), 2.0f * amount - (invert ? 1.0f : 0.0f), !invert, 3);
            add(part(whole, {0.5f, 0}, {1, 1}), 2.0f * amount - (invert ? 0.0f : 1.0f), !invert, 0);
            break;
        case FillType::Radial360:
            for (const int pivot : {2, 3, 0, 1}) {  // each quarter's corner at the centre
                const Vec2 from(pivot < 2 ? 0.5f : 0.0f, pivot == 0 || pivot == 3 ? 0.5f : 0.0f);
                // The quarter's place in the order of filling. At 0.6, not inverted, the shares
                // are 2.4, 1.4, 0.4 and -0.6: upper left and lower left full, lower right in part,
                // upper right left out.
                const int turn = invert ? pivot : 3 - pivot;
                add(part(whole, from, from + 0.5f), 4.0f * amount - static_cast<float>(turn), invert, pivot);
            }
            break;
    }
    return parts;
}

}  // namespace

void UIO_FilledSprite::Fill(FillType type, float amount, bool invert) {
    _fillAmount = std::clamp(amount, 0.0f, 1.0f);
    if (!_spriteMesh || !_spriteData) {
        logError(
            "No mesh filter found for {}. Make sure to create a filled sprite with "
            "'createCustomSprite<UIO_FilledSprite>'",
            object().name());
        return;
    }
    showOrHide();
    if (_fillAmount == 0.0f) return;

    const auto& places = _spriteData->getVertices(currentFrame());
    const auto& uvs = _spriteData->getUVs(currentFrame());
    Quad whole;
    // Sprites list top left, top right, bottom left, bottom right; this order makes that clockwise
    // from the lower left.
    for (size_t index = 0; const size_t corner : {2, 0, 1, 3}) whole[index++] = Vec4(Vec2(places[corner]), uvs[corner]);

    const std::vector<Quad>& parts = filledParts(whole, type, _fillAmount, invert);
    if (parts.empty()) return;  // too little to see: the last picture stays

    static std::vector<Vec3> corners;
    static std::vector<Vec2> textureCorners;
    static std::vector<uint16_t> triangles;
    corners.clear();
    textureCorners.clear();
    triangles.clear();
    for (const Quad& quad : parts) {
        const size_t first = corners.size();
        for (const size_t corner : {1, 2, 0, 3}) {  // as sprites have them
            corners.emplace_back(quad[corner].x, quad[corner].y, 0.0f);
            textureCorners.emplace_back(quad[corner].z, quad[corner].w);
        }
        // Each quad's indices start after the corners of those before it.
        for (const uint16_t corner : quadTriangles) triangles.push_back(static_cast<uint16_t>(first + corner));
    }
    Mesh& mesh = RVMeshUtil::ownMesh(*_spriteMesh);
    mesh.setVertices(corners);
    mesh.setUVs(textureCorners);
    mesh.setTriangles(triangles);
    // The first corner's colour goes to all of them, so a sprite has to be of one colour here.
    if (mesh.hasColors()) mesh.setColor(Color(mesh.colors().front()));  // there may be more corners now
}

void UIO_FilledSprite::setVisible(bool visible) {
    RVBaseObject::setVisible(visible);
    // Comes last, so that making an empty bar visible does not bring back its previous picture.
    showOrHide();
}

void UIO_FilledSprite::showOrHide() {
    if (_spriteMesh) _spriteMesh->setEnabled(visible() && _fillAmount > 0.0f);
}
