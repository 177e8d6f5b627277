#include "frontend/start/UIO_ResolutionList.h"

#include <algorithm>
#include <fmt/format.h>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/storage/GE_Settings.h"
#include "framework/widgets/MaskLayer.h"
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
        scroll.setLength(length - visibleRows * pitch);
    }

    // Between the buttons a finger can scroll, too.
    scroll.addGround(*this);
    hideAboveAndBelow(*this);
    moveToMaskLayer(*this);
}

RVBaseObject& UIO_ResolutionList::createButton(int index) {
    RVUIScreenBase& screen = *uiScreen();
    const Resolution& shown = _validResolutions[static_cast<size_t>(index)];
    RVBaseObject& button = *screen.createLabeledRectangularBtn(
        fmt::format("{}x{}", shown.width, shown.height),
        {.color = shown == _resolution ? Palette::gcol_btnOrange : Palette::gcol_btnBlue,
         .labelColor = Palette::gcol_deepBlue});
    button.object().setParent(&_resContainer->object());
    const auto column = static_cast<float>(index % columns), row = static_cast<float>(index / columns);
    constexpr float margin = 5.0f;
    button.object().setLocalPosition({(column - 1.0f) * 1.2f * button.w(),
                                      h2() - margin - button.h2() - row * (button.h() + screen.innerPaddingVertical()),
                                      -10.0f});
    scroll.addButton(button, [this, index] { SetResolution(index); },
                     {.sound = BruntkeepAssets::sfx().sfx_uiSubtleClick, .reach = 1.1f});
    return button;
}

void UIO_ResolutionList::SetResolution(int index) {
    _resolution = _validResolutions[static_cast<size_t>(index)];
    for (const Ref<RVBaseObject>& button : _resButtons) setButtonColor(*button, Palette::gcol_btnBlue);
    setButtonColor(*_resButtons[static_cast<size_t>(index)], Palette::gcol_btnOrange);
}

void UIO_ResolutionList::onStep() {
    scroll.step(*this);
    _resContainer->setLy(scroll.offset());
}
