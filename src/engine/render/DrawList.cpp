#include "engine/render/DrawList.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

#include "engine/render/AwakeRenderers.h"
#include "engine/render/Billboard.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr size_t mostSmallCorners = 64;  // moving more of them here costs more than a draw call
constexpr int lastUnsortedQueue = 2500;  // up to here things cover each other by depth alone
constexpr uint32_t quadTriangles[] = {0, 1, 2, 1, 3, 2};

// Larger floats give larger numbers.
uint32_t ascending(float value) {
    const uint32_t bits = std::bit_cast<uint32_t>(value);
    return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

bool isMirrored(const Affine& place) { return glm::determinant(place.basis) < 0.0f; }

// Whether a ball may be seen: how far it lies inside each of the view's six sides.
class Frustum {
public:
    explicit Frustum(const Mat4& toDevice) {
        const Mat4 rows = glm::transpose(toDevice);
        for (int axis = 0; axis < 3; ++axis) {
            sides[static_cast<size_t>(axis) * 2] = rows[3] + rows[axis];
            sides[static_cast<size_t>(axis) * 2 + 1] = rows[3] - rows[axis];
        }
        for (Vec4& side : sides) side /= std::max(glm::length(Vec3(side)), 1e-12f);
    }

    bool shows(Vec3 center, float radius) const {
        return std::ranges::all_of(sides, [&](const Vec4& side) { return glm::dot(Vec3(side), center) + side.w > -radius; });
    }

private:
    std::array<Vec4, 6> sides;
};

}  // namespace

void DrawList::gather() {
    items.clear();
    for (const auto& [serial, renderer] : AwakeRenderers::all()) {
        if (!renderer->isAwake() || !renderer->material) continue;
        if (!renderer->billboards && (!renderer->mesh || renderer->mesh->indices.empty())) continue;
        const SceneObject& object = renderer->object();
        const Affine& place = object.world();
        const Material* material = renderer->material.get();
        Mesh* mesh = renderer->billboards ? nullptr : renderer->mesh.get();
        items.push_back({.place = &place,
                         .renderer = renderer,
                         .mesh = mesh,
                         .material = material,
                         .center = mesh ? place.point(mesh->box.center()) : place.origin,
                         .queue = static_cast<uint16_t>(material->queue()),
                         .layer = object.layer(),
                         .isSmall = !mesh || (mesh->corners.size() <= mostSmallCorners && !material->shader->usesNormals)});
    }
}

void DrawList::prepare(const View& view) {
    choose(view);
    sort();
    reserve();
    joined.clear();
    instances.clear();
    cornerCount = indexCount = 0;
    for (const Key& key : keys) {
        const Item& item = items[key.item];
        Batch& batch = batchFor(item, view.isShadow);
        if (!item.isSmall)
            addPlace(item);
        else if (item.mesh)
            addTriangles(item);
        else
            addBillboards(item, view);
        batch.count = static_cast<uint32_t>(item.isSmall ? indexCount : instances.size()) - batch.first;
    }
    constexpr size_t fewBatches = 24;
    if (joined.size() > fewBatches && !view.isShadow) joinAcross(view);
}

Bounds DrawList::shadowedBounds(LayerMask layers) const {
    Bounds bounds;
    bool isCast = false, isCaught = false;
    for (const Item& item : items) {
        const bool casts = item.renderer->castsShadows, catches = item.renderer->receivesShadows;
        if ((!casts && !catches) || !item.mesh || !layers.has(item.layer)) continue;
        bounds.add(transformed(item.mesh->box, *item.place));
        isCast |= casts;
        isCaught |= catches;
    }
    return isCast && isCaught ? bounds : Bounds();
}

void DrawList::choose(const View& view) {
    const Frustum frustum(view.toDevice);
    keys.clear();
    for (size_t index = 0; index < items.size(); ++index) {
        const Item& item = items[index];
        if (!view.layers.has(item.layer)) continue;
        if (view.isShadow && !item.renderer->castsShadows) continue;
        if (!item.isSmall) {
            const Mat3& basis = item.place->basis;
            const float scale = std::max({glm::dot(basis[0], basis[0]), glm::dot(basis[1], basis[1]), glm::dot(basis[2], basis[2])});
            if (!frustum.shows(item.center, std::sqrt(scale) * glm::length(item.mesh->box.size()) * 0.5f)) continue;
        }
        uint64_t order = uint64_t{item.queue} << 48;
        if (view.isShadow)
            order = item.isSmall ? 0 : item.mesh->group;
        else if (item.queue > lastUnsortedQueue)
            order |= uint64_t{~ascending(glm::dot(view.forward, item.center - view.eye))} << 16;
        else
            order |= uint64_t{item.material->group} << 32 | uint64_t{item.mesh ? item.mesh->group : 0u} << 16;
        keys.push_back({order, static_cast<uint32_t>(index)});
    }
}

// By one digit after the other, from the last; equal keys keep their order. Digits that all keys share cost nothing.
void DrawList::sort() {
    constexpr int digitBits = 11, digitCount = 6;
    constexpr uint64_t digitMask = (1u << digitBits) - 1;
    std::array<std::array<uint32_t, digitMask + 1>, digitCount> counts{};
    for (const Key& key : keys)
        for (int digit = 0; digit < digitCount; ++digit)
            ++counts[static_cast<size_t>(digit)][key.order >> (digit * digitBits) & digitMask];

    sortedKeys.resize(keys.size());
    for (int digit = 0; digit < digitCount; ++digit) {
        auto& places = counts[static_cast<size_t>(digit)];
        const int shift = digit * digitBits;
        if (keys.empty() || places[keys.front().order >> shift & digitMask] == keys.size()) continue;
        uint32_t place = 0;
        for (uint32_t& count : places) place += std::exchange(count, place);
        for (const Key& key : keys) sortedKeys[places[key.order >> shift & digitMask]++] = key;
        keys.swap(sortedKeys);
    }
}

void DrawList::reserve() {
    size_t mostCorners = 0, mostIndices = 0;
    for (const Key& key : keys) {
        const Item& item = items[key.item];
        if (!item.isSmall) continue;
        mostCorners += item.mesh ? item.mesh->corners.size() : item.renderer->billboards->size() * 4;
        mostIndices += item.mesh ? item.mesh->indices.size() : item.renderer->billboards->size() * std::size(quadTriangles);
    }
    if (streamed.size() < mostCorners) streamed.resize(mostCorners + mostCorners / 2);
    if (triangles.size() < mostIndices) triangles.resize(mostIndices + mostIndices / 2);
}

DrawList::Batch& DrawList::batchFor(const Item& item, bool isShadow) {
    Mesh* mesh = item.isSmall ? nullptr : item.mesh;
    const Material* material = isShadow ? nullptr : item.material;
    const bool mirrored = mesh && isMirrored(*item.place);
    const bool receives = item.renderer->receivesShadows;
    if (!joined.empty()) {
        Batch& last = joined.back();
        if (last.mesh == mesh && last.isMirrored == mirrored && last.receivesShadows == receives &&
            (last.material == material || last.material->looksLike(*material)))
            return last;
    }
    return joined.emplace_back(Batch{.material = material,
                                     .mesh = mesh,
                                     .first = static_cast<uint32_t>(mesh ? instances.size() : indexCount),
                                     .isMirrored = mirrored,
                                     .receivesShadows = receives});
}

void DrawList::addTriangles(const Item& item) {
    const std::vector<Mesh::Corner>& from = item.mesh->readyCorners();
    const Affine& place = *item.place;
    Mesh::Corner* to = streamed.data() + cornerCount;
    for (const Mesh::Corner& corner : from) *to++ = {place.point(corner.position), corner.uv, corner.color};

    const std::vector<uint16_t>& indices = item.mesh->indices;
    uint32_t* index = triangles.data() + indexCount;
    const auto first = static_cast<uint32_t>(cornerCount);
    for (const uint16_t corner : indices) *index++ = first + corner;
    if (item.material->shader->cull != Cull::None && isMirrored(place))
        for (uint32_t* triangle = triangles.data() + indexCount; triangle < index; triangle += 3)
            std::swap(triangle[0], triangle[1]);
    cornerCount += from.size();
    indexCount += indices.size();
}

void DrawList::addBillboards(const Item& item, const View& view) {
    for (const Billboard& board : *item.renderer->billboards) {
        Vec3 across = view.right * board.width, upwards = view.up * board.height;
        if (board.along != Vec3(0.0f)) {
            across = normalizedOrZero(glm::cross(board.along, view.forward)) * board.width;
            upwards = board.along;
        } else if (board.angle != 0.0f) {
            const float sine = std::sin(board.angle * radiansPerDegree), cosine = std::cos(board.angle * radiansPerDegree);
            across = (view.right * cosine - view.up * sine) * board.width;
            upwards = (view.right * sine + view.up * cosine) * board.height;
        }
        const Vec3 corner = board.position - (across + upwards) * 0.5f;
        const Rect& picture = board.picture;
        const uint32_t color = packed(board.color);
        Mesh::Corner* to = streamed.data() + cornerCount;
        to[0] = {corner + upwards, {picture.x, picture.y + picture.height}, color};
        to[1] = {corner + upwards + across, {picture.x + picture.width, picture.y + picture.height}, color};
        to[2] = {corner, {picture.x, picture.y}, color};
        to[3] = {corner + across, {picture.x + picture.width, picture.y}, color};
        for (const uint32_t index : quadTriangles) triangles[indexCount++] = static_cast<uint32_t>(cornerCount) + index;
        cornerCount += 4;
    }
}

void DrawList::addPlace(const Item& item) {
    const Mat3& basis = item.place->basis;
    const Vec3& origin = item.place->origin;
    Place& place = instances.emplace_back();
    for (int row = 0; row < 3; ++row)
        place.rows[static_cast<size_t>(row)] = {basis[0][row], basis[1][row], basis[2][row], origin[row]};
}


// Rows of a list (frame, icon, frame, icon ...) give a batch each, though no row touches the next: a batch may be drawn
// together with an earlier one that looks alike if it touches nothing that is drawn in between.
void DrawList::joinAcross(const View& view) {
    areas.clear();
    for (uint32_t index = 0; index < joined.size(); ++index) {
        Area area = areaOf(joined[index], view);
        area.leader = leaderFor(index, area);
        if (area.leader != index) areas[area.leader].add(area);
        areas.push_back(area);
    }

    // A leader's triangles and those of its followers now stand side by side.
    uint32_t place = 0;
    for (uint32_t index = 0; index < joined.size(); ++index)
        if (!joined[index].mesh) areas[areas[index].leader].indexCount += joined[index].count;
    for (Area& area : areas) area.firstIndex = std::exchange(place, place + area.indexCount);
    movedTriangles.resize(std::max(movedTriangles.size(), triangles.size()));
    uint32_t leaders = 0;
    for (uint32_t index = 0; index < joined.size(); ++index) {
        Batch batch = joined[index];
        Area& leader = areas[areas[index].leader];
        if (!batch.mesh) {
            std::copy_n(triangles.begin() + batch.first, batch.count, movedTriangles.begin() + leader.firstIndex);
            batch.first = std::exchange(leader.firstIndex, leader.firstIndex + batch.count);
            batch.count = leader.indexCount;
        }
        if (areas[index].leader == index) joined[leaders++] = batch;
    }
    joined.resize(leaders);
    triangles.swap(movedTriangles);
}

bool DrawList::Area::touches(const Area& other) const {
    return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y && other.low.y < high.y;
}

void DrawList::Area::add(const Area& other) {
    low = glm::min(low, other.low);
    high = glm::max(high, other.high);
}

DrawList::Area DrawList::areaOf(const Batch& batch, const View& view) const {
    if (batch.mesh) return {.low = Vec2(-1e30f), .high = Vec2(1e30f)};
    Area area;
    for (uint32_t index = batch.first; index < batch.first + batch.count; ++index) {
        const Vec4 corner = view.toDevice * Vec4(streamed[triangles[index]].position, 1.0f);
        const Vec2 seen = Vec2(corner) / std::max(corner.w, 1e-6f);
        area.low = glm::min(area.low, seen);
        area.high = glm::max(area.high, seen);
    }
    return area;
}

uint32_t DrawList::leaderFor(uint32_t index, const Area& area) const {
    constexpr uint32_t furthest = 32;
    const Batch& batch = joined[index];
    if (batch.mesh) return index;
    for (uint32_t other = index; other-- > 0 && index - other <= furthest;) {
        if (areas[other].leader != other) continue;  // it is drawn with an earlier one
        const Batch& earlier = joined[other];
        if (!earlier.mesh && earlier.receivesShadows == batch.receivesShadows && earlier.material->looksLike(*batch.material))
            return other;
        if (areas[other].touches(area)) break;
    }
    return index;
}
