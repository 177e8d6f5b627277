// Shows a text of any script, with mark-up (engine/text/TextLayout.h tells which): for people, in every language.
//
//     auto* news = createCustomObject<UIO_RichText>("news");
//     news->onLink = [](const std::string& address) { openAddress(address); };
//     news->setText("<b>Welcome back.</b> Read <link=\"https://...\">what is new</link>!", {.width = 500.0f});
//
// It has its size at once; its letters are drawn in the background and are there some frames later, as sharp as the
// screen allows. While nobody sees them they take no memory.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/TextLayout.h"
#include "framework/sprites/RVBaseObject.h"

class ListScroll;

class UIO_RichText : public RVBaseObject {
public:
    // Its place is the middle of it. Without a font in its look it is the interface's body text.
    void setText(std::string_view markup, const RichTextLook& look = {});
    void show(std::shared_ptr<const TextLayout> text);  // one that was laid out in the background, as long ones should
    const TextLayout* layout() const { return text.get(); }  // none while there is no text

    void setColor(const Color& color);           // its own colours are multiplied with it
    void setWindow(std::optional<Rect> window);  // shows only that part, which counts as the links' areas do

    // Both before the text. Without onLink, links are only text. On a page that moves, its scroll hears of the touches.
    std::function<void(const std::string& address)> onLink;
    ListScroll* scroll = nullptr;

    bool drawsAtOnce = false;  // for a few letters that must not be late, as while they are typed
    bool isBeingDrawn() const { return drawing.isRunning(); }

    void setVisible(bool visible) override;
    void onEnable() override;
    void onDisable() override;
    void onStep() override;

private:
    struct Strip {
        Rect area;
        Ref<MeshRenderer> picture;
    };

    void draw();
    Routine drawInBackground(std::shared_ptr<const TextLayout> drawn, float scale);
    void add(TextLayout::Strip strip);
    void letGo();
    void dropStrips();
    void align();
    void place(const Strip& strip) const;
    void makeLinksTouchable();

    std::shared_ptr<const TextLayout> text;
    std::vector<Strip> strips;
    std::vector<Ref<RVBaseObject>> linkAreas;
    std::optional<Rect> window;
    Color tint{};
    float drawnScale = 0.0f;  // pixels a unit
    Vec2 shift;               // from its place to the next whole pixel
    RoutineRef drawing;
};
