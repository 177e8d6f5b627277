// What the player owns of weapons or of armour: one item of each template, under numbers that are never used twice.
#pragma once

#include <algorithm>
#include <limits>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log/Log.h"
#include "framework/storage/RVLocalStorage.h"

// The numbers double as map keys, and nextNumber stays above each key in the map, so a newly added
// item goes to the end.
template <class Item>
class GearInventory {
public:
    const std::map<int, Item>& all() const { return items; }  // in the order in which they were bought

    Item* byNumber(int number) {
        const auto found = items.find(number);
        return found == items.end() ? nullptr : &found->second;
    }
    // The map is keyed by number, so a template has to be searched for item by item. The pointer
    // holds until that item is removed or the inventory is cleared.
    Item* byTemplate(std::string_view prefabName) {
        for (auto& [number, item] : items)
            if (item.prefabName == prefabName) return &item;
        return nullptr;
    }

    // Writes the number back into the caller's item and stores a copy. If the template is already
    // owned, the caller gets the owned item's number and the map stays as it is.
    void add(Item& item) {
        if (const Item* owned = byTemplate(item.prefabName)) {
            item.uniqueID = owned->uniqueID;
            return;
        }
        item.uniqueID = nextNumber++;
        items.emplace(item.uniqueID, item);
    }
    void remove(int number) { items.erase(number); }
    void clear() {
        items.clear();
        nextNumber = 0;
    }

    std::string serialize() const;
    void deserialize(std::string_view text);

private:
    std::map<int, Item> items;
    int nextNumber = 0;
};

template <class Item>
std::string GearInventory<Item>::serialize() const {
    std::vector<std::string> pieces;
    for (const auto& [number, item] : items) pieces.push_back(item.serialize());
    return joinTexts(pieces, '^');
}

template <class Item>
void GearInventory<Item>::deserialize(std::string_view text) {
    clear();
    std::vector<Item> unnumbered;
    for (const std::string& piece : splitText(text, '^')) {
        Item item;
        item.deserializeData(piece);
        if (item.prefabName.empty()) continue;
        const int number = item.uniqueID;
        // The highest int is refused too, because number + 1 below would overflow.
        if (number < 0 || number == std::numeric_limits<int>::max()) {
            // These wait until all stored numbers are known: with 0, 4 and -1 in the text, the
            // last item becomes 5.
            unnumbered.push_back(item);
            continue;
        }
        // emplace() keeps the item that came first under a number; a later one is logged and left
        // out.
        const auto [place, isNew] = items.emplace(number, item);
        if (!isNew)
            logError("already have an inventory item with key: {} (wdata.uniqueID{}) >>> ({})", number, item.prefabName,
                     place->second.prefabName);
        nextNumber = std::max(nextNumber, number + 1);
    }
    for (Item& item : unnumbered) add(item);  // owned all the same, whatever became of its number
}
