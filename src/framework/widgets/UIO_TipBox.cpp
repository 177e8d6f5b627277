#include "framework/widgets/UIO_TipBox.h"

#include <string>

#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/tools/Palette.h"

void UIO_TipBox::setTip(std::string_view unlockType, std::string_view unlockName, std::string_view body,
                        std::string_view icon) {
    RVUIScreenBase& screen = *uiScreen();
    const float padding = screen.innerPaddingVertical();

    auto* frame = screen.createCustomObject<UIO_SlicedPanel>("Tip Panel");
    frame->object().setParent(&object());
    frame->initObject("gFrameWithTitle", std::string(unlockType) + " - ", 600.0f, 280.0f, Palette::gcol_btnBlue, 0.0f,
                      0.0f, Palette::font_heading);
    frame->LPZ();
    screen.CreatePanelUnderlay(*frame, Palette::gcol_deepBlue, Palette::gcol_btnBlue);
    const auto inFrame = [&](RVBaseObject* part) {
        part->object().setParent(&frame->object());
        part->LPZ();
    };

    auto* name = screen.createCustomObject<RVSpriteString>("tipName");
    name->setString(unlockName, Palette::font_heading, Palette::gcol_uiTeal);
    inFrame(name);
    name->setX(frame->objTitle()->borderRight() + 15.0f);
    name->setLy(frame->objTitle()->ly());

    RVBaseObject* close = screen.createFittedLabeledRectangularBtn(
        "CLOSE", *frame, false, "", "", Palette::gcol_btnOrange, Palette::gcol_btnTextLabelDarkBlue,
        screen.innerPaddingSide() * 2.0f, 1.0f);
    close->object().setLocalPosition({0.0f, close->h() * 0.5f - frame->h() * 0.5f + padding, -10.0f});
    onClick(*close, [this] { closeTip(); }, {.sound = gameHooks().negativeSound(), .reach = 1.25f});

    const auto divider = [&](float width) {
        auto* line = screen.createCustomObject<UIO_StretchedPanel>("divider");
        line->initObject("gDividerHorThick", "", width, Palette::gcol_btnBlue);
        inFrame(line);
        return line;
    };
    auto* top = divider(frame->w());
    top->setY(frame->borderTop() - frame->titleBarHeight());
    auto* bottom = divider(frame->w());
    bottom->setY(close->borderTop() + padding);

    // The icon stands in a square left of the text, as high as the room between the lines.
    auto* side = divider(top->y() - bottom->y());
    side->setX(frame->borderLeft() + side->w());
    side->setY((top->y() + bottom->y()) * 0.5f);
    side->object().setLocalEuler({0.0f, 0.0f, 90.0f});

    RVBaseObject* picture = screen.createSpriteNamed(icon);
    inFrame(picture);
    picture->object().setLocalScale(1.5f);
    picture->setX(frame->borderLeft() + side->w() * 0.5f);
    picture->setY(side->y());

    auto* description = screen.createCustomObject<RVSpriteString>("description");
    description->vertAlignment = stringVerticalAlignment::center;
    description->lineWidth = frame->w() - side->w() - 20.0f;
    description->setString(body, Palette::font_body, Palette::gcol_btnBlue);
    inFrame(description);
    description->setLx(side->lx() + 10.0f);
    description->setLy(picture->ly());
}

void UIO_TipBox::closeTip() {
    gameHooks().resumeGame();
    destruct();
}
