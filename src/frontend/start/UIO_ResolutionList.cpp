#include "frontend/start/UIO_ResolutionList.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/GE_Settings.h"
#include "framework/tools/RVTools.h"
#include "frontend/base/MaskLayer.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr int columns = 3, visibleRows = 4;

bool isLargeEnough(const Resolution& resolution) {
    return static_cast<float>(resolution.width) >= GE_Settings::MinResolution.x &&
           static_cast<float>(resolution.height) >= GE_Settings::MinResolution.y;
}

void setButtonColor(const RVBaseObject& button, const Color& color) {
    RVMeshUtil::setMeshColorOnGameObject(*button.object().find("gameSprite_gRectangularBtnA"), color);
}

}  // namespace

bool isSameSize(const Resolution& a, const Resolution& b) { return a.width == b.width && a.height == b.height; }

void UIO_ResolutionList::build(float width, float height, const std::vector<Resolution>& offered,
                               const Resolution& chosen) {
    setW(width);
    setH(height);
    _resolution = chosen;
    _resContainer = uiScreen()->createCustomObject<RVBaseObject>("resolutions");
    _resContainer->object().setParent(&object());
    _resContainer->LPZ();
    std::ranges::copy_if(offered, std::back_inserter(_validResolutions), isLargeEnough);
    for (int index = 0; index < std::ssize(_validResolutions); ++index) _resButtons.emplace_back(createButton(index));
    if (!_resButtons.empty()) {
        const float pitch = _resButtons.front()->h() + uiScreen()->innerPaddingVertical();
        const float length = _resButtons.front()->lBorderTop() - _resButtons.back()->lBorderBottom();
        _yStack = std::min(visibleRows * pitch - length, 0.0f);
    }

    // Between the buttons a finger can scroll, too.
    uiScreen()->setObjectInteraction(*this, [this](RVUIInteraction& interaction) { ScrollResButtons(interaction); });
    createOccluder(1.0f);
    createOccluder(-1.0f);
    moveToMaskLayer(*this);
}

RVBaseObject& UIO_ResolutionList::createButton(int index) {
    RVUIScreenBase& screen = *uiScreen();
    const Resolution& shown = _validResolutions[static_cast<size_t>(index)];
    RVBaseObject& button = *screen.createLabeledRectangularBtn(
        fmt::format("{}x{}", shown.width, shown.height), "", "",
        isSameSize(shown, _resolution) ? Palette::gcol_btnOrange : Palette::gcol_btnBlue, Palette::gcol_deepBlue);
    button.object().setParent(&_resContainer->object());
    const auto column = static_cast<float>(index % columns), row = static_cast<float>(index / columns);
    constexpr float margin = 5.0f;
    button.object().setLocalPosition({(column - 1.0f) * 1.2f * button.w(),
                                      h2() - margin - button.h2() - row * (button.h() + screen.innerPaddingVertical()),
                                      -10.0f});
    screen.setObjectInteraction(button, [this](RVUIInteraction& interaction) { SetResolution(interaction); },
                                {.sound = BruntkeepAssets::sfx().sfx_uiSubtleClick, .reach = 1.1f, .intVal = index});
    return button;
}

// Hides what has scrolled out of the window, and keeps fingers off it.
void UIO_ResolutionList::createOccluder(float side) {
    RVBaseObject* occluder = uiScreen()->createSpriteNamed("gWhiteSquare");
    occluder->meshRenderer()->material = BruntkeepAssets::instance()->mat_maskOccluder;
    occluder->object().setParent(&object());
    occluder->object().setLocalScale({w() / occluder->w(), 100.0f, 1.0f});
    occluder->object().setLocalPosition({0.0f, side * (h2() + occluder->h2()), -50.0f});
    uiScreen()->setObjectInteraction(*occluder, {});
}

void UIO_ResolutionList::SetResolution(RVUIInteraction& interaction) {
    ScrollResButtons(interaction);
    if (!wasClicked(interaction)) return;
    _resolution = _validResolutions[static_cast<size_t>(interaction.intVal)];
    for (const Ref<RVBaseObject>& button : _resButtons) setButtonColor(*button, Palette::gcol_btnBlue);
    setButtonColor(*_resButtons[static_cast<size_t>(interaction.intVal)], Palette::gcol_btnOrange);
}

void UIO_ResolutionList::ScrollResButtons(const RVUIInteraction& interaction) {
    if (interaction.currentPhase == interactionPhase::down) {
        _dragPending = true;
        _dragSpeed = 0.0f;
    }
    if (interaction.currentPhase == interactionPhase::up || interaction.currentPhase == interactionPhase::upOutside)
        _dragPending = false;
}

void UIO_ResolutionList::handleMoved(Vec3 movement) {
    if (_dragPending) _dragSpeed = movement.y / UI_MenuSystem::UIScale();
}

void UIO_ResolutionList::handleMouseWheel(float steps, Vec3 pointer) {
    constexpr float unitsPerStep = 32.0f;
    const Vec2 place = Vec2(RVTools::getCentroidalScreenPosition(pointer)) / UI_MenuSystem::UIScale();
    const bool isOnIt = std::abs(place.x - x()) < w2() && std::abs(place.y - y()) < h2();
    if (isOnIt) _dragSpeed = -unitsPerStep * steps;
}

void UIO_ResolutionList::onStep() {
    _dragSpeed *= _dragPending ? 0.75f : 0.9f;
    _scrollPos = std::clamp(_scrollPos - _dragSpeed, _yStack, 0.0f);
    _resContainer->setLy(-_scrollPos);
}
