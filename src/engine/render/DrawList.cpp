/*
 * Turns what one view shows into batches for the device. The drawables are filtered and given
 * 64-bit sort keys, the keys are sorted, and walking them in order either lengthens the last batch
 * or begins a new one. Small things write corner numbers into one shared list, large meshes add a
 * place each, and billboards make their own corners, numbered after those of the drawables.
 * Outlines and the joining of distant batches come last, since both work on finished batches. The
 * drawables must have been refreshed before, and the first pass must count the corner numbers,
 * because later steps write them without checking for room.
 */
#include "engine/render/DrawList.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

#include "engine/render/Billboard.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/SceneObject.h"

namespace {

using Form = Drawables::Form;

constexpr int lastUnsortedQueue = 2500;  // up to here things cover each other by depth alone

// Larger floats give larger numbers.
uint32_t ascending(float value) {
    // As plain integers negative floats would stand above positive ones and run backwards. Turning
    // over all bits of a negative and setting the top bit of the others mends both: -2 gives
    // 0x3FFFFFFF, -1 gives 0x407FFFFF and 1 gives 0xBF800000.
    const uint32_t bits = std::bit_cast<uint32_t>(value);
    return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

// Opaque things are sorted by queue, material and mesh, so that equal ones are neighbours, and then from near to far.
// Their batches are drawn by queue and from near to far: the device spares itself what lies behind others.
constexpr int nearnessBits = 15;
// Nearness fills bits 32 to 46 of a rank and the queue begins at bit 48, so this bit outweighs
// every distance but never the queue.
constexpr uint64_t outlineRank = uint64_t{1} << 47;  // after all surfaces of the queue

// The number keeps ranks distinct, and its shift by one leaves bit 0 free for an outline. Queue
// 2000 with nearness 5 and number 3 gives 2000 << 48 | 5 << 32 | 6. Sorted queues all get the same
// top bits, so there the number alone decides.
uint64_t rankOf(uint64_t order, size_t number) {
    const uint64_t queue = order >> 48, nearness = order & ((1u << nearnessBits) - 1);
    // The others keep their order.
    return queue > lastUnsortedQueue ? ~uint64_t{0} << 48 | number << 1 : queue << 48 | nearness << 32 | number << 1;
}

// A negative determinant means that the place turns the winding of triangles over, which matters
// wherever one side is culled.
bool isMirrored(const Affine& place) { return glm::determinant(place.basis) < 0.0f; }

// Gives a bit for each lamp by its index, besides the one for the sun's shadow. The clamp finds
// the point of the box nearest to the lamp; a lamp inside the box has distance 0 and so reaches
// it. The lamp's w is one over its range: with 0.2, a box 4 away is reached (0.8) and one 5 away
// is not (1.0).
int lightsReaching(const Drawables::Item& item, const Bounds& bounds, const View& view) {
    int reaching = view.hasShadow && item.receivesShadows ? View::sunsShadow : 0;
    for (size_t index = 0; index < view.lamps.size(); ++index) {
        const Vec3 lamp(view.lamps[index]), away = glm::clamp(lamp, bounds.low, bounds.high) - lamp;
        if (glm::length(away) * view.lamps[index].w < 1.0f) reaching |= 1 << index;
    }
    return reaching;
}

// Whether a ball may be seen: how far it lies inside each of the view's six sides.
class Frustum {
public:
    // A point is inside an axis while its device coordinate lies between -w and w times the reach,
    // so adding and subtracting matrix rows gives the planes directly. The view's used part scales
    // x and y only; depth keeps its full reach.
    explicit Frustum(const View& view) {
        const Mat4 rows = glm::transpose(view.toDevice);
        const Vec3 reach(view.used, 1.0f);
        for (int axis = 0; axis < 3; ++axis) {
            sides[static_cast<size_t>(axis) * 2] = rows[3] * reach[axis] + rows[axis];
            sides[static_cast<size_t>(axis) * 2 + 1] = rows[3] * reach[axis] - rows[axis];
        }
        // With normals of length one the plane gives a distance in world units, which can be
        // compared with a radius. The floor keeps a degenerate matrix from dividing by zero.
        for (Vec4& side : sides) side /= std::max(glm::length(Vec3(side)), 1e-12f);
    }

    // Only a ball wholly beyond one side is refused. One just outside a corner of the view may
    // pass, which costs a draw but loses nothing.
    bool shows(Vec3 center, float radius) const {
        return std::ranges::all_of(sides,
                                   [&](const Vec4& side) { return glm::dot(Vec3(side), center) + side.w > -radius; });
    }

private:
    std::array<Vec4, 6> sides;
};

}  // namespace

// Looks at the last batch only, so joining never changes the order. Call it before adding places
// or corner numbers, since a new batch takes its start from the present lengths. For shadows both
// materials are null and compare equal, so looksLike isn't reached through a null pointer. The
// reference holds only until another batch is added.
inline DrawList::Batch& DrawList::batchFor(const Item& item, Mesh* mesh, bool isMirrored, bool isShadow) {
    const Material* material = isShadow ? nullptr : item.material;
    if (!joined.empty()) {
        Batch& last = joined.back();
        if (last.mesh == mesh && last.isMirrored == isMirrored &&
            (last.material == material || last.material->looksLike(*material)))
            return last;
    }
    return joined.emplace_back(Batch{.material = material,
                                     .mesh = mesh,
                                     .first = static_cast<uint32_t>(mesh ? instances.size() : orderLength),
                                     .isMirrored = isMirrored,
                                     .meshVersion = mesh ? mesh->version() : 0});
}

// A quad with first corner 8 becomes 8 9 10 and 9 11 10. Mirroring can be ignored, because only
// meshes whose shader culls nothing get the quad form.
inline void DrawList::addQuad(const Item& item, bool isShadow) {
    Batch& batch = batchFor(item, nullptr, false, isShadow);
    const uint32_t first = item.firstCorner;
    uint32_t* const corner = order.data() + orderLength;
    corner[0] = first;
    corner[1] = corner[3] = first + 1;
    corner[2] = corner[5] = first + 2;
    corner[4] = first + 3;
    orderLength += quadTriangles.size();
    batch.count += static_cast<uint32_t>(quadTriangles.size());
}

void DrawList::prepare(const View& view) {
    const Drawables& all = Drawables::instance();
    choose(view);
    sort();
    joined.clear();
    instances.clear();
    facing.clear();
    orderLength = 0;
    // Must come after choose, which counts the corner numbers, and before anything takes a pointer
    // into the list. Doubling makes growth rare.
    if (order.size() < longestOrder) order.resize(longestOrder * 2);
    for (size_t index = 0; index < keys.size(); ++index) {
        constexpr size_t ahead = 8;  // sorted, the items lie all over the memory
        if (index + ahead < keys.size()) __builtin_prefetch(&all.item(keys[index + ahead].slot));
        const Item& item = all.item(keys[index].slot);
        const size_t before = joined.size();
        if (item.form == Form::Quad)
            addQuad(item, view.isShadow);
        else
            add(item, all.renderer(keys[index].slot), view);
        // Small things in a batch share one set of lights, so theirs are united. Large ones keep
        // theirs with each place instead.
        if (item.receivesShadows && item.form != Form::Large)
            joined.back().lights |= lightsReaching(item, all.bounds(keys[index].slot), view);
        // Only a new batch gets a rank, from the key of its first item; items that join later
        // leave it alone.
        if (joined.size() > before) joined.back().rank = rankOf(keys[index].order, before);
    }
    // Batches of a shadow view have no material, which the outlines would look into. They stay in
    // the order of their keys.
    if (!view.isShadow) addOutlines();
    constexpr size_t fewBatches = 24;
    if (joined.size() > fewBatches && view.isFlat && !view.isShadow) joinAcross(view);
}

// Makes a key for each visible item and adds up how many corner numbers the small ones may need.
// Only large meshes are tested against the view's sides; small things and billboards are taken
// unseen.
void DrawList::choose(const View& view) {
    const Drawables& all = Drawables::instance();
    const Frustum frustum(view);
    keys.clear();
    longestOrder = 0;
    for (const auto& [serial, slot] : all.inOrder()) {
        const Item& item = all.item(slot);
        // Hidden items must go first: they may have no material, and its group is read below.
        if (item.form == Form::Hidden || !view.layers.has(item.layer) || (view.isShadow && !item.castsShadows))
            continue;
        uint32_t kind = 0;
        if (item.form == Form::Quad) {
            longestOrder += quadTriangles.size();
        } else if (item.form == Form::Large) {
            const MeshRenderer& renderer = all.renderer(slot);
            const Mat3& basis = renderer.object().world().basis;
            // This is still the square of the longest axis; the root is taken once below. Axes of
            // length 1, 2 and 3 with a box of 2 by 2 by 1 give a radius of 3 * 3 * 0.5 = 4.5.
            const float scale =
                std::max({glm::dot(basis[0], basis[0]), glm::dot(basis[1], basis[1]), glm::dot(basis[2], basis[2])});
            if (!frustum.shows(item.center, std::sqrt(scale) * glm::length(renderer.mesh->box.size()) * 0.5f)) continue;
            kind = renderer.mesh->group * 2u + isMirrored(renderer.object().world());
        } else {
            const MeshRenderer& renderer = all.renderer(slot);
            longestOrder += renderer.billboards ? renderer.billboards->size() * quadTriangles.size()
                                                : renderer.mesh->indices.size();
        }
        // The queue takes the top 16 bits. Sorted queues put the inverted depth below it, so far
        // things come first; inverting in 32 bits before widening keeps it out of the queue's
        // bits. Other queues put the material's group, the kind and then the top 15 bits of the
        // depth, which are coarse: depths 10.0 and 10.1 come out equal. Shadows need only the
        // kind, as materials don't matter there.
        uint64_t place = uint64_t{item.queue} << 48;
        if (view.isShadow)
            place = kind;
        else if (item.queue > lastUnsortedQueue)
            place |= uint64_t{~ascending(glm::dot(view.forward, item.center - view.eye))} << 16;
        else
            place |= uint64_t{item.material->group} << 32 | kind << nearnessBits |
                     ascending(glm::dot(view.forward, item.center - view.eye)) >> (32 - nearnessBits);
        keys.push_back({place, slot});
    }
}

// By one digit after the other, from the last; equal keys keep their order. Digits that all keys share are left out: a
// menu has few depths.
void DrawList::sort() {
    constexpr uint64_t digitMask = 0xff;
    uint64_t varying = 0;
    // Collects the bits in which any key differs from the first. Without keys the loop doesn't
    // run, so front is never called on an empty list.
    for (const Key& key : keys) varying |= key.order ^ keys.front().order;

    std::array<int, 8> shifts;
    size_t digits = 0;
    // Each digit starts at the lowest bit that still varies, not at a byte border. Varying bits 8,
    // 9 and 48 need two passes, with shifts 8 and 48. The eight-bit windows don't overlap, so
    // eight are enough for any key.
    for (; varying != 0; ++digits) {
        shifts[digits] = std::countr_zero(varying);
        varying &= ~(digitMask << shifts[digits]);
    }
    std::array<std::array<uint32_t, digitMask + 1>, 8> places;
    for (size_t digit = 0; digit < digits; ++digit) places[digit].fill(0);
    // One walk counts for all digits, since moving the keys about later doesn't change how often a
    // digit occurs.
    for (const Key& key : keys)
        for (size_t digit = 0; digit < digits; ++digit) ++places[digit][key.order >> shifts[digit] & digitMask];

    sortedKeys.resize(keys.size());
    for (size_t digit = 0; digit < digits; ++digit) {
        uint32_t place = 0;
        // Turns counts into starting places: 3, 0, 2 becomes 0, 3, 3. Each key then takes the next
        // place of its digit, which keeps equal ones in order.
        for (uint32_t& count : places[digit]) place += std::exchange(count, place);
        for (const Key& key : keys) sortedKeys[places[digit][key.order >> shifts[digit] & digitMask]++] = key;
        keys.swap(sortedKeys);
    }
}

void DrawList::add(const Item& item, const MeshRenderer& renderer, const View& view) {
    const Affine& place = renderer.object().world();
    if (item.form == Form::Large) {
        // The batch has to be found before the place is added, or a new one would start one place
        // too late.
        Batch& batch = batchFor(item, renderer.mesh.get(), isMirrored(place), view.isShadow);
        addPlace(place, lightsReaching(item, Drawables::instance().bounds(renderer.slot), view));
        ++batch.count;
        batch.mesh->readyCorners();  // so that only sending them is left to do
        return;
    }
    // Never marked as mirrored: these corners are already in the world, and addTriangles turns the
    // winding itself.
    Batch& batch = batchFor(item, nullptr, false, view.isShadow);
    const size_t before = orderLength;
    if (item.form == Form::Billboards)
        addBillboards(renderer, view);
    else
        addTriangles(item, renderer);
    batch.count += static_cast<uint32_t>(orderLength - before);
}

void DrawList::addTriangles(const Item& item, const MeshRenderer& renderer) {
    uint32_t* const start = order.data() + orderLength;
    uint32_t* corner = start;
    for (const uint16_t place : renderer.mesh->indices) *corner++ = item.firstCorner + place;
    // Swapping two corners turns a triangle back (0 1 2 becomes 1 0 2), so mirrored and plain
    // things can share a batch. Without culling the winding doesn't matter.
    if (item.material->shader->cull != Cull::None && isMirrored(renderer.object().world()))
        for (uint32_t* triangle = start; triangle < corner; triangle += 3) std::swap(triangle[0], triangle[1]);
    orderLength += renderer.mesh->indices.size();
}

void DrawList::addBillboards(const MeshRenderer& renderer, const View& view) {
    // Corner numbers from here on mean the billboards' own corners. With 400 corners among the
    // drawables and 8 already made here, the next board starts at 408.
    const auto firstOwn = static_cast<uint32_t>(Drawables::instance().corners().size());
    for (const Billboard& board : *renderer.billboards) {
        Vec3 right = view.right, up = view.up, place = board.position;
        // Flat boards lie in the plane of x and z and stay at their position. The others face the
        // view and are moved towards the eye by their height; in a flat view that direction is the
        // same for all.
        if (board.isFlat)
            right = {1, 0, 0}, up = {0, 0, 1};
        else
            place += (view.isFlat ? -view.forward : normalizedOrZero(view.eye - place)) * board.height;
        Vec3 across = right * board.width, upwards = up * board.height;
        // A direction wins over an angle and gives the length itself, so the height no longer
        // sizes the board. Its width stays at right angles to both the direction and the view.
        if (board.along != Vec3(0.0f)) {
            across = normalizedOrZero(glm::cross(board.along, view.forward)) * board.width;
            upwards = board.along;
        } else if (board.angle != 0.0f) {
            // A positive angle turns clockwise as seen: at 90 degrees the top points to the right.
            const float sine = std::sin(board.angle * radiansPerDegree),
                        cosine = std::cos(board.angle * radiansPerDegree);
            across = (right * cosine - up * sine) * board.width;
            upwards = (right * sine + up * cosine) * board.height;
        }
        // From the lower left corner the four follow as upper left, upper right, lower left, lower
        // right, the order that quadTriangles expects.
        const Vec3 corner = place - (across + upwards) * 0.5f;
        const Rect& picture = board.picture;
        const float lastU = picture.x + picture.width, lastV = picture.y + picture.height;
        const uint32_t color = packed(board.color), first = firstOwn + static_cast<uint32_t>(facing.size());
        facing.push_back({corner + upwards, color, {picture.x, lastV}});
        facing.push_back({corner + upwards + across, color, {lastU, lastV}});
        facing.push_back({corner, color, {picture.x, picture.y}});
        facing.push_back({corner + across, color, {lastU, picture.y}});
        for (const uint16_t number : quadTriangles) order[orderLength++] = first + number;
    }
}

void DrawList::addOutlines() {
    // The count is fixed first, so that the copies added below aren't outlined again.
    const size_t surfaces = joined.size();
    for (size_t index = 0; index < surfaces; ++index) {
        if (!joined[index].mesh || !joined[index].material->shader->hasOutline) continue;
        Batch outline = joined[index];
        outline.isOutline = true;
        // In sorted queues bit 0 puts an outline right behind its own surface; elsewhere it waits
        // for all surfaces of its queue.
        outline.rank |= outline.rank >> 48 > lastUnsortedQueue ? 1 : outlineRank;
        joined.push_back(outline);
    }
    // This also brings the opaque surfaces from near to far. Only batches move; the triangles
    // stay, and each batch still knows where its own begin.
    std::ranges::sort(joined, {}, &Batch::rank);
}

// The basis is stored by columns, so each row gathers one coordinate of all three and the origin
// as its fourth.
void DrawList::addPlace(const Affine& place, int lights) {
    Place& added = instances.emplace_back(Place{.lights = lights});
    for (int row = 0; row < 3; ++row)
        added.rows[static_cast<size_t>(row)] = {place.basis[0][row], place.basis[1][row], place.basis[2][row],
                                                place.origin[row]};
}

// Rows of a list (frame, icon, frame, icon ...) give a batch each, though no row touches the next: a batch may be drawn
// together with an earlier one that looks alike if it touches nothing that is drawn in between. In a battle everything
// touches, so it isn't tried there.
void DrawList::joinAcross(const View& view) {
    areas.clear();
    leaders.clear();
    for (uint32_t index = 0; index < joined.size(); ++index) {
        // One area is added per batch, so both share an index. A leader's area grows with its
        // followers, and later batches are tested against all of them.
        Area area = areaOf(joined[index], view);
        area.leader = leaderFor(index, area);
        if (area.leader == index)
            leaders.push_back(index);
        else
            areas[area.leader].add(area);
        areas.push_back(area);
    }

    // A leader's triangles and those of its followers now stand side by side.
    for (uint32_t index = 0; index < joined.size(); ++index)
        if (!joined[index].mesh) areas[areas[index].leader].count += joined[index].count;
    uint32_t place = 0;
    // Sums become starts. If batches of 6, 6 and 12 corners have the third following the first,
    // the counts are 18, 6, 0 and the starts 0, 18, 24.
    for (Area& area : areas) area.first = std::exchange(place, place + area.count);
    joinedOrder.resize(std::max(joinedOrder.size(), order.size()));
    for (uint32_t index = 0; index < joined.size(); ++index) {
        Batch& batch = joined[index];
        Area& leader = areas[areas[index].leader];
        if (batch.mesh) continue;
        std::copy_n(order.begin() + batch.first, batch.count, joinedOrder.begin() + leader.first);
        // A leader comes before its followers and so gets the start of the whole stretch. The copy
        // above needs the batch's own count, which is replaced only afterwards.
        batch.first = std::exchange(leader.first, leader.first + batch.count);
        batch.count = leader.count;
    }
    // Leaders are in ascending order, so none is overwritten before it has been copied.
    for (size_t kept = 0; kept < leaders.size(); ++kept) joined[kept] = joined[leaders[kept]];
    joined.resize(leaders.size());
    order.swap(joinedOrder);
}

// Areas that merely share an edge don't touch, and neither does the area of an empty batch.
bool DrawList::Area::touches(const Area& other) const {
    return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y && other.low.y < high.y;
}

void DrawList::Area::add(const Area& other) {
    low = glm::min(low, other.low);
    high = glm::max(high, other.high);
}

DrawList::Area DrawList::areaOf(const Batch& batch, const View& view) const {
    // A mesh counts as covering everything, so nothing is moved across it.
    if (batch.mesh) return {.low = Vec2(-1e30f), .high = Vec2(1e30f)};
    const std::span<const Mesh::Corner> placed = Drawables::instance().corners();
    Area area;
    for (uint32_t index = batch.first; index < batch.first + batch.count; ++index) {
        const uint32_t place = order[index];
        const Vec3& position = place < placed.size() ? placed[place].position : facing[place - placed.size()].position;
        const Vec4 corner = view.toDevice * Vec4(position, 1.0f);
        const Vec2 seen = Vec2(corner) / std::max(corner.w, 1e-6f);
        area.low = glm::min(area.low, seen);
        area.high = glm::max(area.high, seen);
    }
    return area;
}

// Goes back from the latest leader until one looks alike or is in the way. Being alike is tested
// first: touching that leader does no harm, as the new triangles still come after its own.
uint32_t DrawList::leaderFor(uint32_t index, const Area& area) const {
    constexpr size_t most = 32;  // leaders to look at
    const Batch& batch = joined[index];
    if (batch.mesh) return index;
    for (size_t back = 1; back <= std::min(most, leaders.size()); ++back) {
        const uint32_t other = leaders[leaders.size() - back];
        const Batch& earlier = joined[other];
        if (!earlier.mesh && earlier.lights == batch.lights && earlier.material->looksLike(*batch.material))
            return other;
        if (areas[other].touches(area)) break;
    }
    return index;
}
