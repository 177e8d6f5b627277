#include "framework/widgets/UIO_TextButton.h"

#include <algorithm>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/widgets/ListScroll.h"
#include "framework/widgets/UIO_RichText.h"

namespace {

Color paled(const Color& color) { return mix(color, Palette::gcol_deepBlue, 0.5f); }

}  // namespace

void UIO_TextButton::build(std::string_view label, const Look& given, std::function<void()> onPress) {
    look = given;
    _w = look.width;
    _h = look.height;
    const auto addFrame = [&](std::string_view sprite, const Color& color) {
        auto* frame = uiScreen()->createCustomObject<UIO_SlicedPanel>("buttonFrame");
        frame->initObject(sprite, "", _w, _h, color);
        frame->object().setParent(&object());
        frame->LPZ();
        return frame;
    };
    raised = addFrame("gRectangularBtnA", look.color);
    sunk = addFrame("gTextField", paled(look.color));
    text = uiScreen()->createCustomObject<UIO_RichText>("buttonLabel");
    text->object().setParent(&object());
    setLabel(label);

    onClickIn(look.scroll, *this, std::move(onPress), {.sound = look.sound});
    show();
}

void UIO_TextButton::setLabel(std::string_view label) {
    constexpr float sidePadding = 14.0f, smallest = 0.75f;  // before it takes two lines
    ownLabel = label;
    RichTextLook letters{.font = std::string(look.font),
                         .color = interactable ? look.labelColor : paled(look.color),
                         .align = TextAlign::Center,
                         .mostLines = 1,
                         .isPlain = true};
    text->setText(ownLabel, letters);
    const float room = _w - 2.0f * sidePadding;
    if (text->w() > room) {
        const float share = room / text->w();
        letters.size = text->layout()->letterSize() * std::max(share, smallest);
        letters.width = room;
        if (share < smallest) letters.mostLines = 2;
        text->setText(ownLabel, letters);
    }
    text->object().setLocalPosition({0.0f, interactable ? ButtonLook::labelRise : 0.0f, -2.0f});
}

void UIO_TextButton::setInteractable(bool isInteractable) {
    if (interactable == isInteractable) return;
    interactable = isInteractable;
    if (!interactable) ScaleToBase();
    setLabel(ownLabel);
    show();
}

void UIO_TextButton::setVisible(bool visible) {
    RVBaseObject::setVisible(visible);
    text->setVisible(visible);
    show();
}

void UIO_TextButton::show() {
    raised->object().setActive(visible() && interactable);
    sunk->object().setActive(visible() && !interactable);
    if (auto* area = object().get<BoxCollider>()) area->setEnabled(visible() && interactable);
}
