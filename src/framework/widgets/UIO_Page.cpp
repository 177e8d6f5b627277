#include "framework/widgets/UIO_Page.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/MaskLayer.h"

void UIO_Page::build(float width, float height, float newMargin) {
    margin = newMargin;
    _w = width;
    _h = height;
    auto* ground = uiScreen()->createCustomObject<RVBaseObject>("pageGround");
    ground->object().setParent(&object());
    constexpr float behind = 20.0f;
    ground->object().setLocalPosition({0.0f, 0.0f, behind});
    ground->setW(width);
    ground->setH(height);
    scroll.addGround(*ground);

    content = uiScreen()->createCustomObject<UIO_Column>("pageContent");
    content->object().setParent(&object());
    content->LPZ();
    content->width = width - 2.0f * margin;
    hideAboveAndBelow(*this);
    moveToMaskLayer(*this);
    arrange();
}

void UIO_Page::onStep() {
    scroll.step(*this);
    arrange();
}

void UIO_Page::arrange() {
    scroll.setLength(content->h() + 2.0f * margin - h());
    content->setLy(h2() - margin + scroll.offset());
}
