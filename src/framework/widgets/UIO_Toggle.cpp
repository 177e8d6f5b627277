#include "framework/widgets/UIO_Toggle.h"

#include <algorithm>

#include "engine/scene/ControlListener.h"
#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/ListScroll.h"
#include "framework/widgets/UIO_RichText.h"

void UIO_Toggle::build(std::string_view label, float width, ListScroll* scroll) {
    constexpr float gap = 12.0f;
    box = uiScreen()->createSpriteNamed("gCheckBox");
    text = uiScreen()->createCustomObject<UIO_RichText>("toggleText");
    text->setText(label, {.color = Palette::white, .width = width - box->w() - gap, .align = TextAlign::Left});
    _w = width;
    _h = std::max(box->h(), text->h());
    for (RVBaseObject* part : {box.get(), static_cast<RVBaseObject*>(text.get())}) {
        part->object().setParent(&object());
        part->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    }
    box->setLx(box->w2() - w2());
    text->setLx(w2() - text->w2());
    setOn(false);

    const auto turn = [this] {
        setOn(!on);
        for (ControlListener* listener : object().getAll<ControlListener>()) listener->onChanged();
        if (onChange) onChange(on);
    };
    onClickIn(scroll, *this, turn,
              {.sound = gameHooks().positiveSound(), .reach = 1.05f, .isSwitch = true, .grows = box.get()});
}

void UIO_Toggle::setOn(bool isOn) {
    on = isOn;
    box->setCurrentFrame(on ? 1 : 0);
    RVMeshUtil::setMeshColorOnGameObject(box->object(), on ? Palette::gcol_btnOrange : Palette::gcol_btnBlue);
}
