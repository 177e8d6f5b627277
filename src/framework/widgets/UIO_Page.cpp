#include "framework/widgets/UIO_Page.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/MaskLayer.h"

void UIO_Page::build(float width, float height, float newMargin) {
    margin = newMargin;
    _w = width;
    _h = height;
    content = uiScreen()->createCustomObject<UIO_Column>("pageContent");
    content->object().setParent(&object());
    content->LPZ();
    content->width = width - 2.0f * margin;
    arrange();
}

void UIO_Page::setHeight(float height) {
    if (height == _h) return;
    _h = height;
    if (window) window->destruct();
    arrange();
}

void UIO_Page::onStep() {
    scroll.step(*this);
    arrange();
}

void UIO_Page::arrange() {
    constexpr float rounding = 0.5f;
    const float hidden = neededHeight() - h();
    scroll.setLength(hidden > rounding ? hidden : 0.0f);
    if (hidden > rounding && !window) buildWindow();
    content->setLy(h2() - margin + (window ? scroll.offset() : 0.0f));
}

void UIO_Page::buildWindow() {
    window = uiScreen()->createCustomObject<RVBaseObject>("pageWindow");
    window->object().setParent(&object());
    constexpr float behind = 20.0f;  // so that a finger can scroll between the parts, too
    window->object().setLocalPosition({0.0f, 0.0f, behind});
    window->setW(w());
    window->setH(h());
    scroll.addGround(*window);
    hideAboveAndBelow(*window);
    moveToMaskLayer(*this);
}
