#include "framework/widgets/UIO_VerticalItemList.h"

#include <algorithm>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/MaskLayer.h"

void UIO_VerticalItemList::build(float width, float height) {
    setW(width);
    setH(height);
    // Between the rows a finger can scroll, too.
    constexpr float behind = 20.0f;
    auto* ground = uiScreen()->createCustomObject<RVBaseObject>("listGround");
    ground->object().setParent(&object());
    ground->object().setLocalPosition({0.0f, 0.0f, behind});
    ground->setW(width);
    ground->setH(height);
    scroll.addGround(*ground);
    hideAboveAndBelow(*this);
    moveToMaskLayer(*this);
}

void UIO_VerticalItemList::addItem(UIO_ListItem& row) {
    row.object().setParent(&object());
    row.LPZ();
    row.object().setLayerOfAll(object().layer());
    _itemList.emplace_back(row);
    arrange();
}

void UIO_VerticalItemList::clearItems() {
    for (const Ref<UIO_ListItem>& row : _itemList)
        if (row) row->destruct();
    _itemList.clear();
    scroll.setLength(0.0f);
    scroll.jumpTo(0.0f);
}

void UIO_VerticalItemList::toggleItem(UIO_ListItem& row) {
    const bool opens = !row.isExpanded;
    collapseList();
    row.isExpanded = opens;
}

void UIO_VerticalItemList::collapseList() {
    for (const Ref<UIO_ListItem>& row : _itemList) row->isExpanded = false;
}

float UIO_VerticalItemList::placeOf(int index) const { return scroll.offset() - item(index)->ly(); }

void UIO_VerticalItemList::onStep() {
    scroll.step(*this);
    arrange();
    showOpeningRow();
}

// A row that grows beyond the window's lower edge takes the list with it, as far as its title stays in sight.
void UIO_VerticalItemList::showOpeningRow() {
    for (const Ref<UIO_ListItem>& row : _itemList) {
        if (!row->isExpanded || row->expansionLevel() == 1.0f) continue;
        const float hidden = margin - h2() - row->lBorderBottom(), above = h2() - margin - row->lBorderTop();
        if (std::min(hidden, above) <= 0.0f) return;
        scroll.jumpTo(scroll.offset() + std::min(hidden, above));
        return arrange();
    }
}

void UIO_VerticalItemList::arrange() {
    float top = h2() - margin + scroll.offset();
    for (const Ref<UIO_ListItem>& row : _itemList) {
        row->setLy(top - row->h() * 0.5f);
        top -= row->h() + gap;
    }
    const float gaps = gap * static_cast<float>(std::max(numItems() - 1, 0));
    scroll.setLength(getCombinedHeight() + gaps + 2.0f * margin - h());
}

float UIO_VerticalItemList::getCombinedHeight() const {
    float height = 0.0f;
    for (const Ref<UIO_ListItem>& row : _itemList) height += row->h();
    return height;
}
