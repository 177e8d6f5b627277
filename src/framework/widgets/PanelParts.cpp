/*
 * Builds the parts that pop-ups and panels share: frames, bars, texts, rows and buttons. Each part
 * is created on the screen of its panel, made a child of it and placed in its coordinates, with a
 * smaller z lying further in front. A pop-up is built first, then filled, and shown last.
 * PanelStack keeps a running lower edge, from which it places one part after another.
 */
#include "framework/widgets/PanelParts.h"

#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/MaskLayer.h"

namespace {

// A bar as wide as the panel.
UIO_StretchedPanel& addBar(UIO_SlicedPanel& panel, std::string_view sprite, std::string_view title, Vec3 place,
                           const Color& color = Palette::gcol_btnBlue, std::string_view font = {}) {
    auto& bar = *panel.uiScreen()->createCustomObject<UIO_StretchedPanel>(sprite);
    bar.initObject(sprite, title, panel.w(), color, 0.0f, 0.0f, font);
    bar.object().setParent(&panel.object());
    bar.object().setLocalPosition(place);
    return bar;
}

}  // namespace

void buildPopup(UIO_SlicedPanel& popup, std::string_view title, Vec2 size, float depth) {
    popup.initObject("gFrameWithTitle", title, size.x, size.y, Palette::gcol_btnBlue, 0.0f, 0.0f,
                     Palette::font_heading);
    popup.object().setLocalPosition({0.0f, 0.0f, depth});
    popup.uiScreen()->CreatePanelUnderlay(popup, Palette::gcol_deepBlue, Palette::gcol_btnBlue);
}

// Call it once the pop-up is complete, since moveToMaskLayer() takes along only what is on it by
// then. The templates are set up before the trigger that starts them. Without movesIn the trigger
// still runs, for parts such as the close button bring transitions of their own.
void showPopup(UIO_SlicedPanel& popup, bool movesIn) {
    moveToMaskLayer(popup);
    if (movesIn) {
        UI_Transition_Item::TemplatePanelPopup({&popup.object()});
        UI_Transition_Item::TemplateTextSlide(popup.objTitle()->object());
    }
    UI_Transition_Item::Trigger(popup.object(), eTriggerType::intro);
}

void addCloseButton(UIO_SlicedPanel& popup, std::function<void()> close) {
    RVBaseObject* button = createFadingSprite(*popup.uiScreen(), "gBtnClose");
    button->object().setParent(&popup.object());
    // Its edges meet the pop-up's: at 450 wide, a button of 40 has its middle at 225 - 20 = 205.
    button->object().setLocalPosition({popup.w2() - button->w2(), popup.h2() - button->h2(), -10.0f});
    onClick(*button, std::move(close), {.sound = gameHooks().negativeSound(), .reach = 2.0f});
    UI_Transition_Item::TemplateButton(button->object(), true, 0.2f);
}

// The part needs its final height by now, as it decides both its own place and where the next one
// begins. With the end at 100, a gap of 10 and a part 30 high, its middle comes to 75 and the end
// to 60.
void PanelStack::add(RVBaseObject& part, float gap, float depth) {
    end -= gap;
    part.object().setParent(&panel.object());
    part.object().setLocalPosition({0.0f, end - part.h2(), depth});
    end -= part.h();
}

void PanelStack::addHeading(std::string_view text, float gap) {
    // The place does not matter yet, add() sets it.
    UIO_StretchedPanel& bar = addBar(panel, "gTitleBarThin", text, {});
    bar.centerTextHorizontally();
    add(bar, gap);
}

UIO_ChoiceRow& PanelStack::addChoices(const UIO_ChoiceRow::Choices& choices, float gap) {
    auto* row = panel.uiScreen()->createCustomObject<UIO_ChoiceRow>("choices");
    // Before add(), since the row gets its height only from its buttons.
    row->build(choices);
    add(*row, gap, -70.0f);
    return *row;
}

void addDivider(UIO_SlicedPanel& panel, float y, const Color& color) {
    addBar(panel, "gDividerHorThick", "", {0.0f, y, -10.0f}, color);
}

UIO_StretchedPanel& addTitleBar(UIO_SlicedPanel& panel, std::string_view title, float bottom, const Color& color) {
    UIO_StretchedPanel& bar = addBar(panel, "gTitleBar", title, {0.0f, bottom, -5.0f}, color, Palette::font_heading);
    // The bar was placed with its middle at bottom, as its height is known only once it exists.
    // This lifts it by half of that, so that its lower edge lies there.
    bar.setLy(bottom + bar.h2());
    // Leaves 20 units free on either side of the centred title.
    if (bar.objTitle()) bar.objTitle()->fitInto(bar.w() - 40.0f);
    bar.centerTextHorizontally();
    bar.centerTextVertically();
    return bar;
}

RVSpriteString& addText(RVBaseObject& parent, std::string_view text, Vec2 place, const TextLook& look) {
    auto& made = *parent.uiScreen()->createCustomObject<RVSpriteString>("text");
    made.alignment = look.alignment;
    made.vertAlignment = look.vertAlignment;
    made.lineWidth = look.lineWidth;
    made.object().setParent(&parent.object());
    made.object().setLocalPosition(Vec3(place, -5.0f));
    made.setString(text, look.font, look.color);
    return made;
}

// Builds the row in stages and returns as soon as there is nothing more to show: title, then
// value, then icon. An icon without a value is therefore left out.
UIO_StretchedPanel& createStatItemRow(RVBaseObject& parent, float top, const StatItem& item) {
    RVUIScreenBase& screen = *parent.uiScreen();
    constexpr float overlap = 2.0f;  // of the edges of neighbours
    auto& row = *screen.createCustomObject<UIO_StretchedPanel>("Damage Label");
    row.initObject("gItemRow", item.name, (item.width > 0.0f ? item.width : parent.w()) - item.inset + 1.0f,
                   item.color);
    row.object().setParent(&parent.object());
    // With top at 100, a row 40 high has its middle at 82, and its upper edge reaches 2 units
    // above top into the neighbour.
    row.object().setLocalPosition({0.0f, top - row.h2() + overlap, 0.0f});
    if (item.value.empty()) return row;

    const RVSpriteString& value =
        addText(row, item.value, {row.w2() - 7.0f, row.objTitle()->ly()},
                {.font = Palette::font_body, .color = item.color, .alignment = stringAlignment::right});
    if (item.icon.empty()) return row;

    RVBaseObject* icon = screen.createSpriteNamed(item.icon);
    icon->object().setParent(&row.object());
    // The value is aligned to the right, so its x is its right end and its width has to come off
    // as well. Ending at 180 and 50 wide, it puts an icon 20 wide at 180 - 50 - 6 - 10 = 114.
    icon->object().setLocalPosition({value.lx() - value.w() - 6.0f - icon->w2(), value.ly() - 5.0f, -5.0f});
    return row;
}

RVBaseObject* createFadingSprite(RVUIScreenBase& screen, std::string_view name) {
    RVBaseObject* sprite = screen.createSpriteNamed(name);
    RVMeshUtil::setMeshColorOnGameObject(sprite->object(), Palette::white);
    return sprite;
}
