/*
 * Builds one row of a list as a filled panel with an upper-case title and an icon at its left end,
 * and recolours row and title together. InitItem has to run before ColorItem, which reaches for
 * the title of the row's panel.
 */
#include "frontend/encyclopedia/UIO_EncyclopediaListItem.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTools.h"

void UIO_EncyclopediaListItem::InitItem(float width, std::string_view iconName, std::string_view title) {
    constexpr float height = 64.0f, margin = 2.0f;  // the list's edge cuts one in half: so one sees that it goes on
    auto& frame = *uiScreen()->createCustomObject<UIO_SlicedPanel>("Frame");
    frame.initObject("gFrameFilled", RVTools::ToUpper(title), width, height, Palette::gcol_uiTeal, 60.0f, 0.0f);
    frame.centerTextVertically();
    takePanel(frame);
    RVSpriteString& text = *frame.objTitle();
    const float room = frame.w2() - 10.0f - text.lx();
    // A title wider than the room is shrunk in proportion: 300 units in a room of 240 get 0.8 of
    // the scale. A shorter one keeps its size.
    if (text.stringWidth() > room) text.baseScale *= room / text.stringWidth();
    text.object().setLocalScale(text.baseScale);

    RVBaseObject& icon = *uiScreen()->createSpriteNamed(iconName.empty() ? "gBtnEncyc" : iconName);
    icon.object().setParent(&object());
    icon.object().setLocalScale((height - 2.0f * margin) / icon.h());
    icon.object().setLocalPosition({icon.w2() - frame.w2() + margin, 0.0f, -5.0f});
}

void UIO_EncyclopediaListItem::ColorItem(const Color& color) {
    setColor(color);
    header().objTitle()->setColor(color);
}
