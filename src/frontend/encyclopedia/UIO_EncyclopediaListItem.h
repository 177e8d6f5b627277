// A row of the encyclopedia's list: a topic, a hero class, a tower or an enemy.
#pragma once

#include <string>
#include <string_view>

#include "framework/widgets/UIO_ListItem.h"

class UIO_EncyclopediaListItem : public UIO_ListItem {
public:
    void InitItem(float width, std::string_view iconName, std::string_view title);
    void ColorItem(const Color& color);  // with its title

    std::string itemID;  // of a topic its file's name; else a class, a kind of tower or an enemy's template
    std::string itemDisplayName;
};
