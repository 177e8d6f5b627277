// For lists whose items call back: those that are due are taken out first, so that the calls may change the list.
#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

template <class Item, class Test>
std::vector<Item> takeOut(std::vector<Item>& list, const Test& isDue) {
    const auto first = std::stable_partition(list.begin(), list.end(), [&](const Item& item) { return !isDue(item); });
    std::vector<Item> due(std::make_move_iterator(first), std::make_move_iterator(list.end()));
    list.erase(first, list.end());
    return due;
}
