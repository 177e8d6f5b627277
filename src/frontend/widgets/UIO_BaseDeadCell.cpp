/*
 * Builds a pop-up about a dead hero from the bottom up: the answer's button, the message between
 * two dividers, the title bar, and the model in the room that is left. Each part takes its place
 * from the upper edge of the one below, so the order of the steps matters. The revive cell
 * supplies the texts and then lays its own label, gem and price over the button.
 */
#include "frontend/widgets/UIO_BaseDeadCell.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/FingerTurns.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/widgets/HeroModel.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UIO_BaseDeadCell::BuildDeadPanel(const HeroRecord& hero, const DeadPanel& panel) {
    // After this return there is no frame and no button, so button() must not be used;
    // initGridCell makes the same test for itself before it goes on.
    if (!hero) return;
    heroData = hero;
    RVUIScreenBase& screen = *uiScreen();
    _frame = screen.createCustomObject<UIO_SlicedPanel>("Unlock Frame");
    _frame->initObject("gFrame", "", 700.0f, 500.0f, Palette::gcol_uiRed);
    _frame->object().setParent(&object());
    _frame->LPZ();
    setW(_frame->w());
    setH(_frame->h());
    screen.CreatePanelUnderlay(*_frame, Palette::gcol_deepRed, Palette::gcol_uiRed);

    _btnYes = screen.createFittedLabeledRectangularBtn(
        panel.answer, *_frame,
        {.color = Palette::gcol_btnOrange, .font = Palette::font_heading, .inset = 2.0f * screen.innerPaddingSide()});
    // Heights count from the frame's middle. In a frame 500 high, a button 80 high with a padding
    // of 20 has its centre at 40 + 20 - 250 = -190.
    _btnYes->object().setLocalPosition({0.0f, _btnYes->h2() + screen.innerPaddingVertical() - _frame->h2(), -10.0f});
    onClick(*_btnYes, panel.act, {.sound = BruntkeepAssets::sfx().sfx_uiPositive, .reach = 1.1f});

    const float messageBottom = _btnYes->lBorderTop() + screen.innerPaddingVertical();
    constexpr float messageHeight = 100.0f;
    const float messageTop = messageBottom + messageHeight;
    addDivider(*_frame, messageBottom, Palette::gcol_uiRed);
    addDivider(*_frame, messageTop, Palette::gcol_uiRed);
    addText(*_frame, panel.message, {0.0f, (messageBottom + messageTop) * 0.5f},
            {.font = Palette::font_body,
             .color = Palette::gcol_uiRed,
             .alignment = stringAlignment::center,
             .vertAlignment = stringVerticalAlignment::center,
             .lineWidth = _frame->w() - 40.0f});

    UIO_StretchedPanel& title = addTitleBar(*_frame, panel.title, messageTop, Palette::gcol_uiRed);
    createHero(title.lBorderTop());
}

void UIO_BaseDeadCell::createHero(float bottom) {
    const float top = _frame->h2(), height = top - bottom;
    // An empty object as wide as the frame takes the finger and the model turns, so a drag needn't
    // begin on the hero himself.
    auto* area = uiScreen()->createCustomObject<RVBaseObject>("heroArea");
    area->object().setParent(&_frame->object());
    area->object().setLocalPosition({0.0f, (top + bottom) * 0.5f, -25.0f});
    area->setW(_frame->w());
    area->setH(height);

    GE_BaseHero* hero = createHeroModel(*_frame, heroData);
    // Without a model the pop-up keeps its texts and its button, so the player can still answer.
    if (!hero) return;
    // In a room 300 high he stands 39 above the title bar and is at most 234 tall, which leaves 27
    // above his head.
    poseHeroModel(*hero, {0.0f, bottom + 0.13f * height, -200.0f}, 0.78f * height);  // guns hang below his feet
    turnWithFinger(*area, hero->object());
}

void UIO_UnlockReviveCell::initGridCell(const HeroRecord& hero, std::function<void()> act) {
    if (!hero) return;
    GE_GameData::GenerateNewBulletinSeeds();
    // No answer is given here, so the button comes without words of its own and the row below
    // becomes its face.
    BuildDeadPanel(hero, {.title = RVTools::ToUpper(hero->heroName()) + " IS DEAD",
                          .message = GE_GameData::GetRandomFreeReviveMessage(),
                          .act = std::move(act)});

    // The button's face: what it would cost.
    const TextLook dark{.color = Palette::gcol_btnTextLabelDarkBlue};
    constexpr Vec2 place{0.0f, ButtonLook::labelRise};
    RVSpriteString& label = addText(button(), "FREE REVIVE", place, dark);
    RVSpriteString& price = addText(button(), "x0", place, {.font = Palette::font_heading, .color = dark.color});
    RVBaseObject* gem = createFadingSprite(*uiScreen(), "gGemIcon");
    gem->object().setParent(&button().object());
    constexpr float gap = 10.0f;
    // The row is centred by starting half its width left of the middle. With a label of 200, a gem
    // of 40 and a price of 30 the width is 280: the label starts at -140, the gem's centre is at
    // 90 and the price starts at 112.
    const float width = label.w() + gap + gem->w() + price.w();
    label.setLx(-0.5f * width);
    gem->object().setLocalPosition({label.lx() + label.w() + gap + gem->w2(), place.y, -5.0f});
    price.setLx(gem->lBorderRight() + 2.0f);
}
