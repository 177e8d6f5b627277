/*
 * Stacks parts downwards from the column's own place, which is its upper edge, and reports the
 * height they take. The list of entries is the only record of what stands in it; each add puts a
 * part at its end and then lays out the whole list anew. Nothing here watches the parts, so a
 * change of size or visibility shows only after the next arrange.
 */
#include "framework/widgets/UIO_Column.h"

#include <algorithm>
#include <utility>

#include "framework/screens/RVUIScreenBase.h"

namespace {

constexpr float gapInRow = 12.0f;

// Most parts stand where they did: moving them costs more than all else here.
void moveTo(RVBaseObject& part, Vec2 place) {
    constexpr float rounding = 0.001f;
    if (glm::distance(place, {part.lx(), part.ly()}) < rounding) return;
    part.setLx(place.x);
    part.setLy(place.y);
}

}  // namespace

void UIO_Column::add(RVBaseObject& part, const Place& place) {
    part.object().setParent(&object());
    part.object().setLayerOfAll(object().layer());
    part.setLz(-1.0f);
    entries.push_back({part, place});
    arrange();
}

// The parts are centred as a group inside a new object, which the column then treats as one part.
// Two parts 100 wide give a row of 212, so their middles lie at -56 and 56.
void UIO_Column::addRow(std::initializer_list<RVBaseObject*> parts, const Place& place) {
    auto* row = uiScreen()->createCustomObject<RVBaseObject>("row");
    // Starts one gap below zero, because the loop adds a gap for each part, though gaps stand only
    // between them.
    float rowWidth = -gapInRow, rowHeight = 0.0f;
    for (const RVBaseObject* part : parts) {
        rowWidth += part->w() + gapInRow;
        rowHeight = std::max(rowHeight, part->h());
    }
    row->setW(rowWidth);
    row->setH(rowHeight);
    float left = rowWidth * -0.5f;
    for (RVBaseObject* part : parts) {
        part->object().setParent(&row->object());
        part->object().setLocalPosition({left + part->w2(), 0.0f, 0.0f});
        left += part->w() + gapInRow;
    }
    add(*row, place);
}

// In a row of 600 each half is 294, which leaves the 12 between them.
float UIO_Column::halfOf(float rowWidth) { return (rowWidth - gapInRow) * 0.5f; }

void UIO_Column::clear() {
    // The list is emptied before the parts end, so anything that reaches the column meanwhile
    // finds no dying parts in it.
    for (const Entry& entry : std::exchange(entries, {}))
        if (entry.part) entry.part->destruct();
    arrange();
}

// Heights of 50 and 30 with a gap of 14 span 0 to -50 and -64 to -94, so the column is 94 high.
// Skipped parts add neither height nor gap, and stay in the list for the next call.
void UIO_Column::arrange() {
    float end = 0.0f;
    for (const Entry& entry : entries) {
        RVBaseObject* part = entry.part.get();
        if (!part || !part->visible() || !part->object().isActive()) continue;
        // Still zero until a part with height was placed, which is how the first one goes without
        // its gap.
        if (end < 0.0f) end -= entry.place.gap;
        const float side = (width - part->w()) * 0.5f;
        const float left = entry.place.align == ColumnAlign::Left    ? -side
                           : entry.place.align == ColumnAlign::Right ? side
                                                                     : 0.0f;
        moveTo(*part, {left, end + part->ly() - part->lBorderTop()});  // wherever a part has its own place
        end -= part->h();
    }
    _w = width;
    _h = -end;
}
