// Tracer lines, lightning and rays: triangles in two shared meshes, one for each way of blending.
#include <cmath>

#include "battle/effects/Explosions.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "engine/math/Random.h"
#include "framework/sprites/RVDynamicMesh.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// Can be called again: meshes left from an earlier call are destructed before new ones take their
// places.
void GE_SubSys_FXManager::createLineMeshes() {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    // addGradientGeometryLine picks the mesh by the number of the blend mode, so this order must
    // match the enum.
    const std::array materials = {assets.mat_fx_colorgeo_NORM, assets.mat_fx_colorgeo_ADD};  // by blending
    for (size_t blend = 0; blend < materials.size(); ++blend) {
        if (lineMeshes[blend]) lineMeshes[blend]->destruct();
        lineMeshes[blend] = createDynamicMesh("colorgeo", materials[blend], 0, "RVBaseObject");
    }
}

// The line lies flat; with soft edges, its colours stand along the middle and vanish to both sides.
void GE_SubSys_FXManager::addGradientGeometryLine(Vec3 from, Vec3 to, const GeometryLine& look) {
    const Ref<RVBaseObject>& holder = lineMeshes[static_cast<size_t>(look.blend)];
    // Before createLineMeshes has run there is no holder, and the line is dropped.
    if (!holder || RVTime::deltaTime == 0.0f) return;  // in a pause nothing fades, and lines would pile up
    RVDynamicMesh& mesh = *holder->getDynamicMeshObj();
    // A quarter turn from the line's direction. It is laid off to both sides, so width is half of
    // the full breadth: 8 gives a strip 16 wide.
    const Vec3 side = MathLib::radiansToXZVector3(MathLib::getXZVec3DiffRadians(from, to) + MathLib::R90, look.width);
    const auto add = [&](std::array<Vec3, 3> corners, std::array<Color, 3> colors) {
        mesh.addTriangle({.triangle = corners, .tColors = colors, .lifespan = look.linger, .fadeBy = look.fadeBy});
    };
    const Color& head = look.to;
    const Color& tail = look.from;
    if (!look.feathered) {
        // Two triangles share the diagonal from one tail corner to the opposite head corner and
        // make up the strip.
        add({to + side, from - side, from + side}, {head, tail, tail});
        add({from - side, to + side, to - side}, {tail, head, head});
        return;
    }
    // Added light disappears when it is black. With normal blending the edge keeps its hue and
    // loses just its alpha, as a black edge would show up as a dark fringe.
    const auto vanished = [&](const Color& color) {
        return look.blend == blendMode::addMode ? Color{0.0f, 0.0f, 0.0f, 0.0f}
                                                : Color{color.r, color.g, color.b, 0.0f};
    };
    const Color headEdge = vanished(head), tailEdge = vanished(tail);
    // The middle line is an edge of the inner triangles, two on each side of it, so full colour
    // runs along it and fades outwards.
    add({to + side, from, from + side}, {headEdge, tail, tailEdge});
    add({from, to + side, to}, {tail, headEdge, head});
    add({to, from - side, from}, {head, tailEdge, tail});
    add({from - side, to, to - side}, {tailEdge, head, headEdge});
}

// Splinters of light to all sides, over whatever was hit.
void GE_SubSys_FXManager::createHitSparks(Vec3 place, const Color& color, float length) {
    constexpr int count = 5;
    constexpr Vec3 towardsEye(0.0f, 28.0f, -28.0f);
    // A random first angle turns the whole star, so that hits do not look alike.
    const float first = MathLib::rsplit() * MathLib::R90;
    for (int spark = 0; spark < count; ++spark) {
        // Five sparks stand 72 degrees apart. The jitter is scaled to 0.6 of that step, which
        // keeps them spread around the circle while breaking the regular pattern.
        const float angle =
            first + (static_cast<float>(spark) + 0.6f * MathLib::rsplit()) * 4.0f * MathLib::R90 / count;
        const auto at = [&](float share) {
            return place + towardsEye + MathLib::radiansToXZVector3(angle, share * length);
        };
        const float reach = 1.0f + 0.5f * MathLib::rsplit();
        // Starts a quarter of the length out, leaving the centre open, and is brighter at the
        // inner end (1.5) than at the outer one (0.6).
        addGradientGeometryLine(
            at(0.25f), at(reach),
            {.width = 8.0f, .to = color * 0.6f, .from = color * 1.5f, .linger = 7.0f, .fadeBy = 0.8f});
    }
}

// Each ray walks from start to end in segments, measuring the way that remains after every step,
// so that random bends are made up for later. With no segments nothing is drawn, and the divisions
// are not reached.
void GE_SubSys_FXManager::createXZLightningRay(Vec3 start, Vec3 end, const LightningRay& look) {
    const Random::ForLooks numbers;
    for (int ray = 0; ray < look.rays; ++ray) {
        Vec3 place = start;
        float distance = glm::distance(start, end);
        for (int segment = 0; segment < look.segments; ++segment) {
            const int left = look.segments - segment;
            const Vec3 aim = end + Vec3(MathLib::rsplit(), 0.0f, MathLib::rsplit()) * look.segmentVariance;
            float angle = MathLib::getXZVec3DiffRadians(place, aim);
            // The last two segments get no extra bend, which lets the ray find its way back to the
            // target.
            if (left > 2) angle += MathLib::rsplit() * look.angleVariance;
            // An even part of what remains: 100 units with 5 segments left give 20. The last
            // segment takes all of it.
            float length = distance / static_cast<float>(left);
            if (left > 3) length += length / 1.5f * MathLib::rsplit() * (MathLib::rsplit() * 0.5f + 1.0f);
            // Drops the scattered aim for the last segment; with start and end at one height it
            // then lands exactly on the end.
            if (left == 1) angle = MathLib::getXZVec3DiffRadians(place, end);

            // Height is shared out evenly and apart from the random steps, so after the last
            // segment the ray has the height of the end.
            const float climb = (end.y - start.y) / static_cast<float>(look.segments);
            const Vec3 next = place + MathLib::radiansToXZVector3(angle, length) + Vec3(0.0f, climb, 0.0f);
            const auto draw = [&](float width, float brightness) {
                const Color color = look.color * brightness;
                addGradientGeometryLine(
                    place, next,
                    {.width = width, .to = color, .from = color, .linger = look.linger, .fadeBy = look.fadeBy});
            };
            // A thin bright core, then a wide glow at a quarter of the brightness over the same
            // stretch.
            draw(2.8f, 1.0f);
            draw(12.5f, 0.25f);
            place = next;
            distance = glm::distance(place, end);
        }
    }
}

// Gives null when the pool has no line to spare, so callers must check before they use it.
GE_FX_EnergyDischargeLine* GE_SubSys_FXManager::setEnergyDischargeLine(Vec3 source, Vec3 target, float widthFactor) {
    if (energyLines.numAvailable() == 0) return nullptr;
    auto* line = energyLines.getAvailableObject<GE_FX_EnergyDischargeLine>();
    if (!line) return nullptr;
    constexpr float meshLength = 50.0f;
    line->object().setPosition(source);
    line->object().lookAt(target);
    // The mesh is stretched along the axis that lookAt turns to the target: 200 units of distance
    // need a scale of 4.
    line->object().setLocalScale({widthFactor * 5.0f, 5.0f, glm::distance(source, target) / meshLength});
    return line;
}
