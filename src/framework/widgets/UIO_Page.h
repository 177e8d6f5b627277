// A page behind a window: as long as it must be, and scrolled by a finger or the wheel if it is longer than that.
//
//     auto* page = createCustomObject<UIO_Page>("post");
//     page->build(600.0f, 500.0f);
//     auto* text = createCustomObject<UIO_RichText>("body");
//     text->scroll = &page->scroll;  // for its links: a finger that moves the page touches none of them
//     text->setText(body, {.width = page->column().width});
//     page->column().add(*text);
//
// A screen has room for one that scrolls in each column: of two above each other, each would hide the other's content.
#pragma once

#include "framework/widgets/ListScroll.h"
#include "framework/widgets/UIO_Column.h"

class UIO_Page : public RVBaseObject {
public:
    void build(float width, float height, float margin = 14.0f);  // of the window; its place is the middle
    void setHeight(float height);
    float neededHeight() const { return content->h() + 2.0f * margin; }  // to show all of it

    UIO_Column& column() const { return *content; }  // what the page holds
    ListScroll scroll;

    void onStep() override;

private:
    void arrange();
    void buildWindow();

    float margin = 0.0f;
    Ref<UIO_Column> content;
    Ref<RVBaseObject> window;  // none while everything fits
};
