// Stands things one below the other, whatever their heights: the form of long pages.
//
//     auto* page = createCustomObject<UIO_Column>("page");
//     page->width = 600.0f;
//     page->add(*title, {.gap = 0.0f, .align = ColumnAlign::Center});
//     page->add(*text);
//     page->arrange();  // again whenever something in it has another size
//
// Its place is the middle of its upper edge, so that a page grows downwards.
#pragma once

#include <initializer_list>
#include <vector>

#include "framework/sprites/RVBaseObject.h"

enum class ColumnAlign { Left, Center, Right };

class UIO_Column : public RVBaseObject {
public:
    struct Place {
        float gap = 14.0f;  // above it, unless it is the first that is seen
        ColumnAlign align = ColumnAlign::Center;
    };
    float width = 400.0f;

    void add(RVBaseObject& part, const Place& place);
    void add(RVBaseObject& part) { add(part, {}); }
    void addRow(std::initializer_list<RVBaseObject*> parts, const Place& place);  // side by side
    static float halfOf(float rowWidth);                                          // for two that fill a row together
    void clear();                                                                 // and ends all that stands in it
    void arrange();                                                               // hidden parts take no room

    float borderTop() const override { return y(); }
    float borderBottom() const override { return y() - h(); }
    float lBorderTop() const override { return ly(); }
    float lBorderBottom() const override { return ly() - h(); }

private:
    struct Entry {
        Ref<RVBaseObject> part;
        Place place;
    };
    std::vector<Entry> entries;
};
