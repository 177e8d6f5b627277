// A panel with a title in any language, as high as what stands on it: forms, notices, whole screens. If that is more
// than there is room for, its middle scrolls, and its foot stays in sight.
//
//     auto* sheet = createCustomObject<UIO_Sheet>("login");
//     sheet->build(title, {.width = 600.0f, .mostHeight = height() - 40.0f, .onClose = [this] { close(); }});
//     sheet->body().add(*text);
//     sheet->foot().add(*button);
//     sheet->settle();  // when all is there, and whenever something in it has another size
#pragma once

#include <functional>
#include <string_view>

#include "framework/tools/Palette.h"
#include "framework/widgets/UIO_Page.h"

class UIO_RichText;
class UIO_SlicedPanel;

class UIO_Sheet : public RVBaseObject {
public:
    struct Look {
        float width = 600.0f, mostHeight = 700.0f;
        float leastHeight = 0.0f;
        Color color = Palette::gcol_btnBlue;
        bool isPopup = false;             // what lies behind it is dimmed and out of reach
        std::function<void()> onClose{};  // a button in its upper right corner; none: no button
        std::function<void()> onBack{};   // the same in the upper left one
    };
    void build(std::string_view title, const Look& look);  // its place is the middle

    UIO_Column& body() const { return page->column(); }
    UIO_Column& foot() const { return *footColumn; }
    ListScroll* scroll() const { return &page->scroll; }  // for what can be touched in the body
    float innerWidth() const;                             // of both
    bool hasWholeTitle() const { return isTitleWhole; }   // else it ends in "..."

    void settle();

private:
    void buildFrame();

    Look look;
    Ref<UIO_SlicedPanel> frame;
    Ref<UIO_RichText> title;
    bool isTitleWhole = true;
    Ref<UIO_Page> page;
    Ref<UIO_Column> footColumn;
    Ref<RVBaseObject> closeButton, backButton;
};
