/*
 * Keeps a slot for each renderer that is awake and works out once a frame what views need of it.
 * Adding and removing only do the bookkeeping; refresh then merges newcomers into the list by
 * serial and remakes the items that may have changed. Sources and items are indexed by slot, while
 * entries give the order. Corners of small things are moved into the world in one shared array:
 * quads at a fixed place for their slot, the rest appended anew each time. What views read is
 * therefore good only after a refresh.
 */
#include "engine/render/Drawables.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <utility>

#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/SceneObject.h"

namespace {

// A mesh with exactly this many still counts as small.
constexpr size_t mostSmallCorners = 64;  // moving more of them costs more than a draw call

// Moves corners to a place in the world, all three coordinates at once.
class Mover {
public:
    // An affine place is twelve floats, the origin being the last three. Loading four from number
    // 9 would read past the end, so they are loaded from 8 and turned by one lane.
    explicit Mover(const Affine& place)
        : x(lanesAt(place, 0)),
          y(lanesAt(place, 3)),
          z(lanesAt(place, 6)),
          origin(__builtin_shuffle(lanesAt(place, 8), Order{1, 2, 3, 0})) {}

    void move(const Mesh::Corner& from, Mesh::Corner& to) const {
        const Vec3& at = from.position;
        const Lanes moved = x * at.x + y * at.y + z * at.z + origin;
        std::memcpy(static_cast<void*>(&to), &moved, sizeof moved);  // the fourth falls on the colour, which comes next
        // Must follow the copy above, which has just overwritten the colour.
        to.color = from.color;
        to.uv = from.uv;
    }

private:
    using Lanes [[gnu::vector_size(16)]] = float;
    using Order [[gnu::vector_size(16)]] = int;
    // The copies of sixteen bytes rely on both layouts: the colour right behind the position, and
    // no gaps in the place.
    static_assert(offsetof(Mesh::Corner, color) == sizeof(Vec3) && sizeof(Affine) == 12 * sizeof(float));

    static Lanes lanesAt(const Affine& place,
                         size_t number) {  // the fourth belongs to what comes next; nobody reads it
        Lanes lanes;
        std::memcpy(&lanes, reinterpret_cast<const char*>(&place) + number * sizeof(float), sizeof lanes);
        return lanes;
    }

    Lanes x, y, z, origin;
};

}  // namespace

Drawables Drawables::all;

// Reuses a free slot if there is one. Marking the renderer as moved makes the next refresh build
// its item, whatever the slot held before. Until then it is only among the arriving and no view
// sees it.
void Drawables::add(MeshRenderer& renderer) {
    uint32_t slot = static_cast<uint32_t>(sources.size());
    if (freeSlots.empty()) {
        sources.emplace_back();
        items.emplace_back();
    } else {
        slot = freeSlots.back();
        freeSlots.pop_back();
    }
    sources[slot] = {.renderer = &renderer, .arrival = static_cast<uint32_t>(arriving.size())};
    renderer.slot = slot;
    renderer.hasMoved = true;
    arriving.push_back({renderer.serial, slot});
}

// Without a window nothing ever settles, so those that still arrive must be as quick to leave.
void Drawables::remove(MeshRenderer& renderer) {
    freeSlots.push_back(renderer.slot);
    // One that hasn't settled yet is replaced by the last of the arriving, whose noted place must
    // change with it. A settled one is found by its serial, which works because entries stay
    // sorted; it only loses its slot, since the slot may be given away before the gap is closed.
    if (const uint32_t arrival = sources[renderer.slot].arrival; arrival != none) {
        arriving[arrival] = arriving.back();
        sources[arriving[arrival].slot].arrival = arrival;
        arriving.pop_back();
    } else {
        std::ranges::lower_bound(entries, renderer.serial, {}, &Entry::serial)->slot = none;
        hasGaps = true;
    }
}

// Pools switch hundreds of objects on and off each frame, so what stays is neither searched nor sorted.
void Drawables::settle() {
    // Gaps go before the merge: a renderer that left and came back has both a gap and an arrival
    // with the same serial.
    if (hasGaps) std::erase_if(entries, [](const Entry& entry) { return entry.slot == none; });
    hasGaps = false;
    if (!arriving.empty()) {
        // Sorting makes the noted places worthless, and from here on these renderers have to be
        // found among the entries.
        for (const Entry& entry : arriving) sources[entry.slot].arrival = none;
        std::ranges::sort(arriving, {}, &Entry::serial);
        merged.resize(entries.size() + arriving.size());
        std::ranges::merge(entries, arriving, merged.begin(), {}, &Entry::serial, &Entry::serial);
        entries.swap(merged);
        arriving.clear();
    }
    constexpr size_t fewSlots = 4096;
    // Both limits must be passed: 5000 slots with 1200 entries are numbered anew, with 1250 they
    // aren't. Afterwards there are just as many slots as entries.
    if (sources.size() > fewSlots && sources.size() > entries.size() * 4) numberAnew();
}

// After a crowd has gone its empty slots would be sent to the device for ever.
void Drawables::numberAnew() {
    // Runs only when nothing is arriving, so the entries name every slot in use. Each renderer
    // counts as moved because its item is blank now and a quad's corners belong to its slot
    // number.
    std::vector<Source> kept;
    for (Entry& entry : entries) {
        MeshRenderer& renderer = *sources[entry.slot].renderer;
        entry.slot = renderer.slot = static_cast<uint32_t>(kept.size());
        renderer.hasMoved = true;
        kept.push_back({.renderer = &renderer});
    }
    sources = std::move(kept);
    items.assign(sources.size(), {});
    freeSlots.clear();
}

void Drawables::refresh() {
    settle();
    // The count falls back to the fixed four per slot; small things that are no quads append
    // theirs again behind them.
    const size_t countBefore = std::exchange(cornerCount, sources.size() * 4);
    if (placed.size() < cornerCount) placed.resize(cornerCount * 2);
    for (const Entry& entry : entries)
        if (!isUnchanged(sources[entry.slot], items[entry.slot])) update(entry.slot);
    cornerChanges += cornerCount != countBefore;
}

// Small forms always fail here, since their corners are placed afresh at every refresh. Things
// without a mesh fail too. The tests for a material and a mesh stand before the reads that need
// them.
bool Drawables::isUnchanged(const Source& source, const Item& item) const {
    const MeshRenderer& renderer = *source.renderer;
    return !renderer.hasMoved && renderer.isAwake() && renderer.mesh.get() == source.mesh && renderer.material &&
           renderer.material->look == source.materialLook && renderer.queue == source.queue &&
           renderer.castsShadows == item.castsShadows && renderer.receivesShadows == item.receivesShadows &&
           renderer.object().layer() == item.layer && item.form != Form::Small && source.mesh &&
           source.mesh->changes == source.meshVersion;
}

// Corners moved in advance carry only position, colour and texture coordinates, so a shader that
// uses normals needs the mesh itself.
bool Drawables::isLarge(const Mesh& mesh, const Material& material) {
    return material.shader->usesNormals || mesh.corners.size() > mostSmallCorners;
}

void Drawables::update(uint32_t slot) {
    Source& source = sources[slot];
    Item& item = items[slot];
    MeshRenderer& renderer = *source.renderer;
    // Hidden until proven otherwise: the early return below leaves it so, and hasMoved stays as it
    // was.
    item.form = Form::Hidden;
    item.material = renderer.material.get();
    source.mesh = renderer.mesh.get();
    if (!renderer.isAwake() || !item.material || (!source.mesh && !renderer.billboards)) return;

    renderer.hasMoved = false;
    source.materialLook = item.material->look;
    source.queue = renderer.queue;
    const Affine& place = renderer.object().world();
    // A renderer's queue of 0 means that the material decides.
    item.queue = renderer.queue ? renderer.queue : static_cast<uint16_t>(item.material->queue());
    item.layer = renderer.object().layer();
    item.castsShadows = renderer.castsShadows;
    item.receivesShadows = renderer.receivesShadows;
    // Other items keep whatever bounds they had, so bounds may be relied on only for what takes
    // light or shadow.
    if (item.castsShadows || item.receivesShadows || item.material->shader->usesNormals)
        source.bounds = renderer.bounds();
    item.center = place.origin;
    if (renderer.billboards) {
        item.form = Form::Billboards;
        return;
    }
    Mesh& mesh = *renderer.mesh;
    source.meshVersion = mesh.changes;
    item.center = place.point(mesh.middle);
    if (isLarge(mesh, *item.material)) {
        item.form = Form::Large;
        return;
    }
    const std::span<const Mesh::Corner> from = mesh.readyCorners();
    // A quad that is culled takes the general way, because only there the winding of mirrored
    // things is put right.
    const bool isPlain = mesh.isQuad && item.material->shader->cull == Cull::None;
    item.form = isPlain ? Form::Quad : Form::Small;
    // Slot 5 owns corners 20 to 23, so a quad that stays unchanged needn't be written again.
    item.firstCorner = slot * 4;
    if (!isPlain) {
        item.firstCorner = static_cast<uint32_t>(cornerCount);
        cornerCount += from.size();
        if (placed.size() < cornerCount) placed.resize(cornerCount * 2);
    }
    const Mover mover(place);
    // Taken only after the array may have grown, which would move it.
    Mesh::Corner* to = placed.data() + item.firstCorner;
    bool isNew = false;
    for (const Mesh::Corner& corner : from) {
        Mesh::Corner moved;
        mover.move(corner, moved);
        // Compares with what lay there before, so placing the same corners again doesn't raise the
        // version.
        isNew |= moved != *to;
        *to++ = moved;
    }
    cornerChanges += isNew;
}

// Bounds of all visible casters and catchers together, but empty if either kind is missing, since
// then no shadow can be seen. Hidden items are left out first, as their flags may be old.
Bounds Drawables::shadowed(LayerMask layers) const {
    Bounds bounds;
    bool isCast = false, isCaught = false;
    for (const Entry& entry : entries) {
        const Item& item = items[entry.slot];
        if (item.form == Form::Hidden || (!item.castsShadows && !item.receivesShadows) || !layers.has(item.layer))
            continue;
        bounds.add(sources[entry.slot].bounds);
        isCast |= item.castsShadows;
        isCaught |= item.receivesShadows;
    }
    return isCast && isCaught ? bounds : Bounds();
}
