/*
 * Builds a list row in one of two forms and, for the second, animates its height. A panel is a
 * single frame of fixed height; a box is a title bar with stretched sides, ground and bottom,
 * which arrangeBGItems refits whenever the height changes. Setting isExpanded is enough to open or
 * close a box: onStep notices it, tells the subclass and moves openness towards its goal.
 */
#include "framework/widgets/UIO_ListItem.h"

#include <cmath>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"

void UIO_ListItem::buildPanel(std::string_view title, float width, float panelHeight, const Color& color) {
    auto& panel = *uiScreen()->createCustomObject<UIO_SlicedPanel>("row");
    panel.initObject("gFrameWithThinTitle", title, width, panelHeight, color);
    takePanel(panel);
}

// The row takes its height from the panel and gets no content, by which onStep knows that it can't
// grow.
void UIO_ListItem::takePanel(UIO_SlicedPanel& panel) {
    headerObj = panel;
    panel.object().setParent(&object());
    panel.LPZ();
    height = panel.h();
}

void UIO_ListItem::buildBox(std::string_view title, float width, const Color& titleColor) {
    constexpr float titleBar = 30.0f;
    constexpr Color inside{0.01f, 0.04f, 0.12f, 0.8f};
    headerObj = uiScreen()->createCustomObject<UIO_SlicedPanel>("listItemHeader");
    headerObj->initObject("gFrameFilled", title, width, titleBar, titleColor, 0.0f, -12.5f);
    headerObj->object().setParent(&object());
    headerObj->LPZ();

    ground = addPart("gWhiteSquare");
    ground->object().setLocalPosition({0.0f, 0.0f, 5.0f});
    RVMeshUtil::setMeshColorOnGameObject(ground->object(), inside);
    sideAObj = addPart("gShopItemSide");
    sideBObj = addPart("gShopItemSide");
    BottomObj = addPart("gShopItemBottom");
    // Each side stands flush with an end of the title bar, half its own width inwards.
    sideAObj->setLx(sideAObj->w2() - headerObj->w2());
    sideBObj->setLx(headerObj->w2() - sideBObj->w2());
    BottomObj->object().setLocalScale({width / BottomObj->w(), 1.0f, 1.0f});

    content = uiScreen()->createCustomObject<RVBaseObject>("expandedStateContent");
    content->object().setParent(&object());
    content->LPZ();
    content->object().setActive(false);
    arrangeBGItems();
}

RVBaseObject& UIO_ListItem::addPart(std::string_view sprite) {
    RVBaseObject& part = *uiScreen()->createSpriteNamed(sprite);
    part.object().setParent(&object());
    part.LPZ();
    return part;
}

void UIO_ListItem::setColor(const Color& color) {
    headerObj->setColor(color);
    // A row with a plain panel has none of these parts, so only its header is coloured.
    for (const Ref<RVBaseObject>& part : {sideAObj, sideBObj, BottomObj})
        if (part) RVMeshUtil::setMeshColorOnGameObject(part->object(), color);
}

// For rows made by buildBox only, since arrangeBGItems uses the box's parts without checking for
// them.
void UIO_ListItem::setHeights(float closed, float more) {
    closedHeight = closed;
    moreWhenOpen = more;
    arrangeBGItems();
}

// Everything is placed around the row's middle. With 125 closed, 200 more, openness 0.5 and a
// header 30 high, the height is 225 and the header's middle lies at 97.5. The sides are 196 high
// at -14.5, so they end at the lower edge, -112.5, and reach 1 under the title bar.
void UIO_ListItem::arrangeBGItems() {
    height = closedHeight + moreWhenOpen * openness;
    headerObj->setLy((height - headerObj->h()) * 0.5f);
    content->setLy(headerObj->ly());

    const float sideHeight = height - headerObj->h() + 1.0f;  // they reach under the title bar
    for (const Ref<RVBaseObject>& side : {sideAObj, sideBObj}) {
        // Scaled from the sprite's base height, not its present one, so repeated calls don't build
        // on each other.
        side->object().setLocalScale({1.0f, sideHeight / side->baseH(), 1.0f});
        side->setLy((sideHeight - height) * 0.5f);
    }
    BottomObj->setLy(BottomObj->h2() - height * 0.5f);
    ground->object().setLocalScale({w() / ground->baseW(), sideHeight / ground->baseH(), 1.0f});
    ground->setLy(sideAObj->ly());
    if (touchBox) touchBox->setSize({w(), height, 1.0f});
}

BoxCollider* UIO_ListItem::addCustomBoxCollider() {
    touchBox = object().add<BoxCollider>();
    touchBox->setSize({w(), height, 1.0f});
    return touchBox.get();
}

void UIO_ListItem::onStep() {
    if (!content) return;
    // Told once for each change, before the first step of growth, so onOpened can still set the
    // heights it will grow to.
    if (isExpanded != wasExpanded) {
        wasExpanded = isExpanded;
        isExpanded ? onOpened() : onClosed();
    }
    const float goal = isExpanded ? 1.0f : 0.0f;
    if (openness == goal) return;
    // The exponent makes the pace independent of the frame rate: one step of 2 leaves 0.25 of the
    // way, as do two steps of 1. Closing leaves 0.8 for each step of 1, so it is slower than
    // opening.
    const float left = std::pow(isExpanded ? 0.5f : 0.8f, RVTime::deltaPUI);  // of the way, after this frame
    openness = goal + (openness - goal) * left;
    // The way left only ever shrinks by a share, so the end is set outright; after that the early
    // return spares the layout.
    if (std::abs(openness - goal) < 0.005f) openness = goal;
    constexpr float roomForContent = 0.9f;
    // Content appears once the box is nearly open, and goes as soon as it begins to close, so it
    // doesn't stick out of a small box.
    content->object().setActive(isExpanded && openness > roomForContent);
    arrangeBGItems();
}
