#include "framework/widgets/UIO_RichText.h"

#include <algorithm>
#include <utility>

#include "engine/routines/Later.h"
#include "engine/routines/Turns.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/ListScroll.h"
#include "framework/widgets/PixelGrid.h"

namespace {

// A page of news has dozens of texts, each drawn by a thread of its own: two at a time are enough.
Turns turns(2);

}  // namespace

void UIO_RichText::setText(std::string_view markup, const RichTextLook& look) {
    RichTextLook own = look;
    if (own.font.empty()) own.font = Palette::font_body;
    if (own.linkColor == Color()) own.linkColor = Palette::gcol_btnBlue;
    show(markup.empty() ? nullptr : TextLayout::of(markup, own));
}

void UIO_RichText::show(std::shared_ptr<const TextLayout> shown) {
    text = std::move(shown);
    _w = text ? text->size().x : 0.0f;
    _h = text ? text->size().y : 0.0f;
    makeLinksTouchable();
    if (!text || drawsAtOnce) return draw();
    drawing.stop();
    drawnScale = 0.0f;  // drawn in its next step, when it stands where it belongs, perhaps far from the screen
}

void UIO_RichText::setColor(const Color& color) {
    tint = color;
    for (const Strip& strip : strips) RVMeshUtil::setMeshColor(*strip.picture, tint);
}

void UIO_RichText::setWindow(std::optional<Rect> shown) {
    window = shown;
    for (const Strip& strip : strips) place(strip);
}

void UIO_RichText::setVisible(bool visible) {
    if (visible == this->visible()) return;
    RVBaseObject::setVisible(visible);
    for (const Ref<RVBaseObject>& area : linkAreas) area->setVisible(visible);
    draw();
}

void UIO_RichText::onEnable() { draw(); }
void UIO_RichText::onDisable() { letGo(); }

void UIO_RichText::onStep() {
    if (!text || !visible()) return;
    if (const float scale = isNearScreen(*this) ? pixelsPerUnit(*this) : 0.0f; drawnScale != scale) draw();
    align();
}

void UIO_RichText::letGo() {
    drawing.stop();
    drawnScale = 0.0f;
    dropStrips();
}

void UIO_RichText::dropStrips() {
    for (const Strip& strip : std::exchange(strips, {}))
        if (strip.picture) strip.picture->object().destroy();
}

void UIO_RichText::draw() {
    if (!text || !visible() || !isAwake() || !isNearScreen(*this)) return letGo();
    drawing.stop();
    drawnScale = pixelsPerUnit(*this);
    if (!drawsAtOnce) {
        drawing = startRoutine(*this, drawInBackground(text, drawnScale));
        return;
    }
    dropStrips();
    for (TextLayout::Strip& strip : text->draw(drawnScale)) add(std::move(strip));
}

// What was there stays until the new text comes.
Routine UIO_RichText::drawInBackground(std::shared_ptr<const TextLayout> drawn, float scale) {
    const auto made = std::make_shared<std::vector<TextLayout::Strip>>();
    const auto work = [=] {
        const Turns::Turn turn(turns);
        *made = drawn->draw(scale);
    };
    co_await inBackground(work);
    for (TextLayout::Strip& strip : *made) {
        while (!maySend(strip.image)) co_await nextFrame();
        if (&strip == made->data()) dropStrips();
        add(std::move(strip));
    }
}

void UIO_RichText::add(TextLayout::Strip strip) {
    constexpr int textQueue = 4000;  // texts lie over all sprites
    auto& picture = SceneObject::create("letters", &object()).add<MeshRenderer>();
    picture.material = Material::create("letters", "Custom/Effects");
    picture.material->setQueue(textQueue);
    picture.material->setTexture("_MainTex", Texture::fromImage("letters", std::move(strip.image)));
    picture.mesh = Mesh::create();
    strips.push_back({strip.area, picture});
    place(strips.back());
}

// On whole pixels, wherever it moves: between two of them letters are blurred.
void UIO_RichText::align() {
    const Vec2 corner(borderLeft(), borderTop());
    const Vec2 needed = toWholePixel(*this, corner) - corner;
    if (glm::distance(needed, shift) < 0.001f) return;
    shift = needed;
    for (const Strip& strip : strips) place(strip);
}

void UIO_RichText::place(const Strip& strip) const {
    const Rect& area = strip.area;
    Vec2 from(area.x, area.y), to(area.x + area.width, area.y + area.height);
    if (window) {
        from = glm::max(from, Vec2(window->x, window->y));
        to = glm::max(from, glm::min(to, Vec2(window->x + window->width, window->y + window->height)));
    }
    const Vec2 corner = Vec2(_w * -0.5f, _h * 0.5f) + shift;
    const auto at = [&](float x, float y) { return Vec3(corner.x + x, corner.y - y, 0.0f); };
    const auto share = [&](float x, float y) {
        return Vec2((x - area.x) / area.width, 1.0f - (y - area.y) / area.height);
    };
    Mesh& mesh = *strip.picture->mesh;
    mesh.setVertices(std::array{at(from.x, from.y), at(to.x, from.y), at(from.x, to.y), at(to.x, to.y)});
    mesh.setUVs(std::array{share(from.x, from.y), share(to.x, from.y), share(from.x, to.y), share(to.x, to.y)});
    if (mesh.triangles().empty()) mesh.setTriangles(quadTriangles);
    if (!mesh.hasColors()) mesh.setColor(tint);
}

void UIO_RichText::makeLinksTouchable() {
    for (const Ref<RVBaseObject>& area : std::exchange(linkAreas, {}))
        if (area) area->destruct();
    if (!text || !onLink) return;
    constexpr size_t mostAreas = 30;  // on a screen nobody could tell more of them apart
    for (const TextLink& link : text->links()) {
        if (linkAreas.size() >= mostAreas) return;
        for (const Rect& area : link.areas) {
            auto* touched = uiScreen()->createCustomObject<RVBaseObject>("link");
            touched->object().setParent(&object());
            touched->object().setLocalPosition(
                {area.x + area.width * 0.5f - w2(), h2() - area.y - area.height * 0.5f, -1.0f});
            touched->setW(area.width);
            touched->setH(area.height);
            const auto open = [this, address = link.address] { onLink(address); };
            onClickIn(scroll, *touched, open, {.reach = 1.1f});
            linkAreas.emplace_back(*touched);
        }
    }
}
