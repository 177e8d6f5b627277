// A list of rows, one below the other, behind a window: a finger or the mouse wheel scrolls it.
//
//     auto* list = createCustomObject<UIO_VerticalItemList>("levels");
//     list->build(500.0f, 600.0f);
//     list->addItem(*row);
//     list->scroll.addButton(*row, [=] { list->toggleItem(*row); });
#pragma once

#include <vector>

#include "framework/widgets/ListScroll.h"
#include "framework/widgets/UIO_ListItem.h"

class UIO_VerticalItemList : public RVBaseObject {
public:
    void build(float width, float height);  // of the window; its place is the middle

    // Rows, the first one on top. They go with the list, and are taken as they are: complete.
    void addItem(UIO_ListItem& row);
    void clearItems();
    int numItems() const { return static_cast<int>(_itemList.size()); }
    UIO_ListItem* item(int index) const { return _itemList[static_cast<size_t>(index)].get(); }
    UIO_ListItem* getLastItem() const { return _itemList.empty() ? nullptr : _itemList.back().get(); }

    float getCombinedHeight() const;  // of all rows, without gaps

    void toggleItem(UIO_ListItem& row);  // opens it and closes all others, or closes it
    void collapseList();

    ListScroll scroll;
    float placeOf(int index) const;  // the scroll's offset that has this row in the middle of the window

    float gap = 8.0f;     // between rows
    float margin = 0.0f;  // above the first and below the last

    void onStep() override;

private:
    void arrange();
    void showOpeningRow();

    std::vector<Ref<UIO_ListItem>> _itemList;
};
