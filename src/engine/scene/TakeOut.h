// For lists whose items call back: those that are due are taken out first, so that the calls may change the list.
#pragma once

#include <utility>
#include <vector>

template <class Item, class Test>
void takeOut(std::vector<Item>& list, const Test& isDue, std::vector<Item>& due) {
    auto place = list.begin();
    for (Item& item : list) {
        if (isDue(item))
            due.push_back(std::move(item));
        else if (Item& free = *place++; &free != &item)
            free = std::move(item);
    }
    list.erase(place, list.end());
}

template <class Item, class Test>
std::vector<Item> takeOut(std::vector<Item>& list, const Test& isDue) {
    std::vector<Item> due;
    takeOut(list, isDue, due);
    return due;
}
