/*
 * Finds the nearest box along a ray in two passes. Colliders are only marked when they change;
 * nearest() first works out the marked boxes of each shelf it needs, then compares the ray with
 * their bounds four at a time, and takes those that pass into the space of their own cube for the
 * exact answer. Box i of a shelf has its bounds in block i / 4, lane i % 4, so both arrays must
 * change together, and each collider remembers its layer and index.
 */
#include "engine/physics/RayBoxes.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float infinity = std::numeric_limits<float>::infinity();

// Begins without limits and is narrowed axis by axis; a ray that enters later than it leaves has
// missed.
struct Passage {
    float enter = -infinity, leave = infinity;
    int axis = 0;  // of the side where the ray enters
};

// The direction comes in scaled to the cube but not normalized, so the results are still distances
// along the world's ray. From -3 with direction 1 along one axis it enters at 2 and leaves at 4.
Passage throughUnitCube(Vec3 origin, Vec3 direction) {
    Passage passage;
    for (int axis = 0; axis < 3; ++axis) {
        if (direction[axis] == 0.0f) {
            // Parallel to these two sides the ray is between them all the way or never; written
            // with a negation, the test turns away NaN as well.
            if (!(std::abs(origin[axis]) <= 1.0f)) return {.enter = infinity, .leave = -infinity};
            continue;
        }
        const float toSide = std::copysign(1.0f, direction[axis]);
        const float enter = (-toSide - origin[axis]) / direction[axis];
        if (enter > passage.enter) {
            passage.enter = enter;
            passage.axis = axis;
        }
        passage.leave = std::min(passage.leave, (toSide - origin[axis]) / direction[axis]);
    }
    return passage;
}

}  // namespace

RayBoxes& RayBoxes::instance() {
    static RayBoxes boxes;
    return boxes;
}

// A new shelf can move the others in memory, so a reference lasts only until another layer gets
// its first collider.
RayBoxes::Shelf& RayBoxes::shelfFor(Layer layer) {
    const auto found = std::ranges::find(shelves, layer, &Shelf::layer);
    if (found != shelves.end()) return *found;
    return shelves.emplace_back(Shelf{.layer = layer});
}

void RayBoxes::add(BoxCollider& collider) {
    Shelf& shelf = shelfFor(collider.object().layer());
    // Remembered, since the object's layer may have changed by the time the box is removed.
    collider.rayLayer = shelf.layer;
    collider.rayIndex = shelf.boxes.size();
    shelf.boxes.push_back({.collider = &collider});
    shelf.hasStale = true;
    // Only a box that begins a new block gets past here. The fifth finds one block for five boxes,
    // adds the second and empties lanes 4 to 7, so that the unused ones are passed by.
    if (shelf.bounds.size() * 4 >= shelf.boxes.size()) return;
    shelf.bounds.emplace_back();
    for (size_t index = shelf.boxes.size() - 1; index < shelf.bounds.size() * 4; ++index) shelf.setEmpty(index);
}

void RayBoxes::remove(BoxCollider& collider) {
    Shelf& shelf = shelfFor(collider.rayLayer);
    const size_t hole = collider.rayIndex, last = shelf.boxes.size() - 1;
    if (hole != last) {
        // The last box fills the hole. Its bounds are not copied, so it is marked to have them
        // worked out in the new lane.
        shelf.boxes[hole] = shelf.boxes[last];
        shelf.boxes[hole].collider->rayIndex = hole;
        shelf.boxes[hole].isStale = shelf.hasStale = true;
    }
    shelf.boxes.pop_back();
    // The block may stay for other boxes, so the lane is emptied before the resize: from six boxes
    // to five there are still two blocks, from five to four only one.
    shelf.setEmpty(last);
    shelf.bounds.resize((shelf.boxes.size() + 3) / 4);
}

void RayBoxes::note(BoxCollider& collider) {
    if (collider.rayLayer != collider.object().layer()) {
        remove(collider);
        add(collider);
        return;
    }
    Shelf& shelf = shelfFor(collider.rayLayer);
    shelf.boxes[collider.rayIndex].isStale = shelf.hasStale = true;
}

std::optional<RayBoxes::Hit> RayBoxes::nearest(const Ray& ray, LayerMask layers, float maxDistance) {
    std::optional<Hit> best;
    for (Shelf& shelf : shelves) {
        if (!layers.has(shelf.layer)) continue;
        if (shelf.hasStale) shelf.bringUpToDate();
        // The best hit so far limits the search on the shelves that follow.
        shelf.findNearest(ray, best ? best->distance : maxDistance, best);
    }
    return best;
}

void RayBoxes::Shelf::bringUpToDate() {
    hasStale = false;
    for (size_t index = 0; index < boxes.size(); ++index)
        if (boxes[index].isStale) workOut(index);
}

void RayBoxes::Shelf::workOut(size_t index) {
    Box& box = boxes[index];
    box.isStale = false;
    const std::optional<Affine> cube = box.collider->cubeToWorld();
    if (!cube) return setEmpty(index);
    // The farthest a corner gets along each world axis: half axes (1, 1, 0), (-1, 1, 0) and (0, 0,
    // 1) reach 2, 2 and 1.
    const Vec3 reach = glm::abs(cube->basis[0]) + glm::abs(cube->basis[1]) + glm::abs(cube->basis[2]);
    setBounds(index, cube->origin - reach, cube->origin + reach);
    box.worldToCube = cube->inverse();
}

void RayBoxes::Shelf::setBounds(size_t index, Vec3 low, Vec3 high) {
    Bounds4& four = bounds[index / 4];
    for (int axis = 0; axis < 3; ++axis) {
        four.side[0][axis][index % 4] = low[axis];
        four.side[1][axis][index % 4] = high[axis];
    }
}

// Lower bounds above the upper ones: the ray would enter at infinity and leave before it began.
void RayBoxes::Shelf::setEmpty(size_t index) { setBounds(index, Vec3(infinity), Vec3(-infinity)); }

void RayBoxes::Shelf::findNearest(const Ray& ray, float maxDistance, std::optional<Hit>& best) const {
    const auto all = [](float value) { return Four{value, value, value, value}; };
    const auto larger = [](Four a, Four b) { return a > b ? a : b; };
    const auto smaller = [](Four a, Four b) { return a < b ? a : b; };

    Four origin[3], perUnit[3];
    int nearSide[3];
    for (int axis = 0; axis < 3; ++axis) {
        const float along = ray.direction[axis];
        // 1 when the ray runs backwards along this axis and so meets the upper side first.
        nearSide[axis] = along < 0.0f;
        origin[axis] = all(ray.origin[axis]);
        perUnit[axis] = all(1.0f / (std::abs(along) > 1e-20f ? along : 1e-20f));  // no 0 times infinity
    }
    const auto distance = [&](const Bounds4& four, int side, int axis) {
        return (four.side[side][axis] - origin[axis]) * perUnit[axis];
    };

    for (size_t block = 0; block < bounds.size(); ++block) {
        const Bounds4& four = bounds[block];
        const Four enter = larger(larger(distance(four, nearSide[0], 0), distance(four, nearSide[1], 1)),
                                  distance(four, nearSide[2], 2));
        const Four leave = smaller(smaller(distance(four, !nearSide[0], 0), distance(four, !nearSide[1], 1)),
                                   distance(four, !nearSide[2], 2));
        // Bounds around the ray's origin pass too: a turned box doesn't fill its bounds and may
        // still lie ahead.
        const auto passes = (larger(enter, all(0.0f)) <= smaller(leave, all(maxDistance)));
        if (!(passes[0] | passes[1] | passes[2] | passes[3])) continue;

        for (size_t lane = 0; lane < 4; ++lane) {
            if (!passes[lane]) continue;
            const Box& box = boxes[block * 4 + lane];
            if (!box.collider->isAwake() || !box.collider->object().isAwake())
                continue;  // died or fell asleep just now
            const Passage passage =
                throughUnitCube(box.worldToCube.point(ray.origin), box.worldToCube.direction(ray.direction));
            // A negative entry means that the ray starts in the box or beyond it. The limit is
            // asked again because a box in the same block may have lowered it since the lanes were
            // compared.
            if (!(passage.enter >= 0.0f && passage.enter <= passage.leave && passage.enter <= maxDistance)) continue;

            // The normal is where the cube's coordinate grows fastest.
            const Mat3& basis = box.worldToCube.basis;
            const Vec3 normal =
                normalizedOrZero({basis[0][passage.axis], basis[1][passage.axis], basis[2][passage.axis]});
            // Turned against the ray: one that flies along +x into the left side gets -x.
            best = Hit{box.collider, passage.enter, glm::dot(normal, ray.direction) > 0.0f ? -normal : normal};
            maxDistance = passage.enter;
        }
    }
}
