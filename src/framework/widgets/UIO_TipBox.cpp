#include "framework/widgets/UIO_TipBox.h"

#include <string>

#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/tools/Palette.h"

namespace {

void putInto(UIO_SlicedPanel& frame, RVBaseObject& part) {
    part.object().setParent(&frame.object());
    part.LPZ();
}

UIO_StretchedPanel& createDivider(UIO_SlicedPanel& frame, float width) {
    auto& line = *frame.uiScreen()->createCustomObject<UIO_StretchedPanel>("divider");
    line.initObject("gDividerHorThick", "", width, Palette::gcol_btnBlue);
    putInto(frame, line);
    return line;
}

}  // namespace

void UIO_TipBox::setTip(std::string_view unlockType, std::string_view unlockName, std::string_view body,
                        std::string_view icon) {
    RVUIScreenBase& screen = *uiScreen();
    UIO_SlicedPanel& frame = createFrame(unlockType, unlockName);
    const RVBaseObject& close = createCloseButton(frame);

    UIO_StretchedPanel& top = createDivider(frame, frame.w());
    top.setY(frame.borderTop() - frame.titleBarHeight());
    UIO_StretchedPanel& bottom = createDivider(frame, frame.w());
    bottom.setY(close.borderTop() + screen.innerPaddingVertical());

    // The icon stands in a square left of the text, as high as the room between the lines.
    UIO_StretchedPanel& side = createDivider(frame, top.y() - bottom.y());
    side.setX(frame.borderLeft() + side.w());
    side.setY((top.y() + bottom.y()) * 0.5f);
    side.object().setLocalEuler({0.0f, 0.0f, 90.0f});

    RVBaseObject& picture = *screen.createSpriteNamed(icon);
    putInto(frame, picture);
    picture.object().setLocalScale(1.5f);
    picture.setX(frame.borderLeft() + side.w() * 0.5f);
    picture.setY(side.y());

    auto& description = *screen.createCustomObject<RVSpriteString>("description");
    description.vertAlignment = stringVerticalAlignment::center;
    description.lineWidth = frame.w() - side.w() - 20.0f;
    description.setString(body, Palette::font_body, Palette::gcol_btnBlue);
    putInto(frame, description);
    description.setLx(side.lx() + 10.0f);
    description.setLy(picture.ly());
}

UIO_SlicedPanel& UIO_TipBox::createFrame(std::string_view unlockType, std::string_view unlockName) {
    auto& frame = *uiScreen()->createCustomObject<UIO_SlicedPanel>("Tip Panel");
    frame.object().setParent(&object());
    frame.initObject("gFrameWithTitle", std::string(unlockType) + " - ", 600.0f, 280.0f, Palette::gcol_btnBlue, 0.0f,
                     0.0f, Palette::font_heading);
    frame.LPZ();
    uiScreen()->CreatePanelUnderlay(frame, Palette::gcol_deepBlue, Palette::gcol_btnBlue);

    auto& name = *uiScreen()->createCustomObject<RVSpriteString>("tipName");
    name.setString(unlockName, Palette::font_heading, Palette::gcol_uiTeal);
    putInto(frame, name);
    name.setX(frame.objTitle()->borderRight() + 15.0f);
    name.setLy(frame.objTitle()->ly());
    return frame;
}

const RVBaseObject& UIO_TipBox::createCloseButton(UIO_SlicedPanel& frame) {
    RVUIScreenBase& screen = *uiScreen();
    RVBaseObject& close = *screen.createFittedLabeledRectangularBtn(
        "CLOSE", frame, {.color = Palette::gcol_btnOrange, .inset = screen.innerPaddingSide() * 2.0f});
    const float bottom = screen.innerPaddingVertical() - frame.h() * 0.5f;
    close.object().setLocalPosition({0.0f, bottom + close.h() * 0.5f, -10.0f});
    onClick(close, [this] { closeTip(); }, {.sound = gameHooks().negativeSound(), .reach = 1.25f});
    return close;
}

void UIO_TipBox::closeTip() {
    gameHooks().resumeGame();
    destruct();
}
