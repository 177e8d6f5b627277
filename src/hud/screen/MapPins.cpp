// Keeps things of the screen over places on the map.
#include <algorithm>

#include "battle/field/BattleField.h"
#include "framework/screens/UI_MenuSystem.h"
#include "hud/screen/UI_Screen_Gameplay.h"

namespace {

// Once it is small enough, it is gone.
void shrink(SceneObject& item) {
    item.setLocalScale(item.localScale() * 0.9f);
    if (item.localScale().x < 0.05f) item.setActive(false);
}

void grow(SceneObject& item) {
    const float size = item.localScale().x;
    item.setLocalScale(size + (1.0f - size) * 0.1f);
    item.setActive(true);
}

}  // namespace

void UI_Screen_Gameplay::updateHUDItemLocationOnMapItem(Vec3 place, RVBaseObject& item, const Pin& pin) {
    const Vec2 seen = Vec2(BattleField::instance()->mapCamera().toScreen(place)) / UI_MenuSystem::UIScale();
    const Vec2 wanted = seen - Vec2(realWidth(), realHeight()) * 0.5f + Vec2(pin.offset);
    Vec2 shown = wanted;
    if (pin.keepInFrame) {
        constexpr float heroCards = 100.0f;  // stand at the left edge
        shown.x = std::clamp(wanted.x, leftBorder() + item.w() + heroCards, rightBorder() - item.w());
        shown.y = std::clamp(wanted.y, bottomBorder() + item.h(), topBorder() - item.h());
    }
    const bool isInFrame = shown == wanted;
    if (!isInFrame) {  // what points off the screen doesn't hide behind what stays on it
        const Vec2 half = Vec2(item.w(), item.h()) * 0.5f;
        shown.y = std::clamp(shown.y, bottomBorder() + messageHeight + half.y, topBorder() - topBar - half.y);
        shown.x = std::min(shown.x, rightOfRoom(shown.y - half.y) - half.x);
    }
    if (pin.hideInCenter) isInFrame ? shrink(item.object()) : grow(item.object());
    if (pin.hideOutOfCenter) isInFrame ? grow(item.object()) : shrink(item.object());
    item.object().setPosition({shown, shown.x * 0.01f - 95.0f});
}
