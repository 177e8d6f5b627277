/*
 * Builds pop-ups with news for one hero on a common ground that three kinds fill differently.
 * BuildUnlockPanel works from the bottom up and notes the areas it leaves free: footer, news and
 * stage. showItem and the initGridCell methods place their content by these areas, so the panel
 * must be built first. The weapon and suit cells hand their model to showItem, which fits it into
 * the stage; the skill cell writes a message there instead.
 */
#include "frontend/widgets/UIO_BaseUnlockCell.h"

#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Figures.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "framework/widgets/UIO_NotificationCircle.h"
#include "frontend/widgets/ClassPortraits.h"
#include "frontend/widgets/DamageLook.h"
#include "frontend/widgets/HeroModel.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

// The box fits the model as it is turned and scaled at this moment, so it has to be taken anew
// after either changes.
Bounds boxOf(const SceneObject& model) {
    Bounds box;
    for (const MeshRenderer* renderer : model.getAllBelow<MeshRenderer>()) box.add(renderer->bounds());
    return box;
}

}  // namespace

void UIO_BaseUnlockCell::BuildUnlockPanel(const HeroRecord& hero, std::string_view frameTitle, std::string_view title,
                                          Answers answers) {
    RVUIScreenBase& screen = *uiScreen();
    const float side = screen.innerPaddingSide(), gap = screen.innerPaddingVertical();
    _frame = screen.createCustomObject<UIO_SlicedPanel>("Unlock Frame");
    _frame->initObject(frameTitle.empty() ? "gFrame" : "gFrameWithTitle", frameTitle, 700.0f, 500.0f,
                       Palette::gcol_btnBlue, 0.0f, 0.0f, Palette::font_heading);
    constexpr float besideClose = 80.0f;
    // Room for the close button is kept on both sides, not just on its own, so that the title can
    // stay centred: a frame 700 wide leaves it 540.
    if (RVSpriteString* name = _frame->objTitle()) name->fitInto(_frame->w() - 2.0f * besideClose);
    _frame->centerTextHorizontally();
    _frame->object().setParent(&object());
    _frame->LPZ();
    setW(_frame->w());
    setH(_frame->h());
    screen.CreatePanelUnderlay(*_frame, Palette::gcol_deepBlue, Palette::gcol_btnBlue);
    const float left = -_frame->w2(), right = _frame->w2(), bottom = -_frame->h2();

    RVBaseObject* view =
        screen.createLabeledRectangularBtn("VIEW", {.color = Palette::gcol_btnOrange, .font = Palette::font_heading});
    view->object().setParent(&_frame->object());
    view->object().setLocalPosition({right - side - view->w2(), bottom + gap + view->h2(), -10.0f});
    onClick(*view, std::move(answers.view), {.sound = BruntkeepAssets::sfx().sfx_uiPositive, .reach = 1.2f});
    UI_Transition_Item::TemplateButton(view->object(), true, 0.3f);
    addCloseButton(*_frame, std::move(answers.close));

    // The footer is what VIEW leaves free in the lowest line. In a frame 700 wide, with a padding
    // of 20 and a button 160 wide, the button spans 170 to 330 and the footer -350 to 150.
    footer = {left, view->lBorderLeft() - side, bottom, view->lBorderTop() + gap};
    addUprightDivider(footer.right, footer.bottom, footer.top);
    addDivider(*_frame, footer.top);
    // Must come before the next divider and the title bar: it sets news, and both stand on its
    // upper edge.
    createHero(hero, footer.top);
    addDivider(*_frame, news.top);
    const UIO_StretchedPanel& bar = addTitleBar(*_frame, title, news.top);
    // A frame with a title loses the height of that bar from the stage, or the model would reach
    // into it.
    const float titleHeight = frameTitle.empty() ? 0.0f : _frame->titleBarHeight();
    stage = {left, right, bar.lBorderTop(), _frame->h2() - titleHeight};
}

void UIO_BaseUnlockCell::createHero(const HeroRecord& hero, float bottom) {
    constexpr float rim = 5.0f, classWidth = 150.0f;
    RVBaseObject* portrait = createFadingSprite(*uiScreen(), cellPortraitOf(hero->heroClass));
    portrait->object().setParent(&_frame->object());
    portrait->object().setLocalScale(0.8f);
    portrait->object().setLocalPosition({rim + portrait->w2() - _frame->w2(), bottom + rim + portrait->h2(), -5.0f});
    uiScreen()->setNotificationOnObject<UIO_NotificationCircle>(*portrait, hero->getNumUnspentSkillPoints(), false,
                                                                true);
    const float top = portrait->lBorderTop() + rim, afterPortrait = portrait->lBorderRight() + rim;
    // News gets the rest of the line, which is as high as the portrait with a rim below and above.
    // With a portrait 90 wide in a frame 700 wide, the class name has -250 to -100 and news -100
    // to 350.
    news = {afterPortrait + classWidth, _frame->w2(), bottom, top};
    addUprightDivider(afterPortrait, bottom, top);
    addUprightDivider(news.left, bottom, top);
    // A long class name is fitted into 130 of the 150 units, which keeps it off the dividers on
    // both sides.
    addText(*_frame, classNameInCapitals(hero->heroClass), {afterPortrait + classWidth * 0.5f, portrait->ly()},
            {.alignment = stringAlignment::center})
        .fitInto(classWidth - 4.0f * rim);
}

// The divider's sprite lies flat, so the wanted height goes in as its length and a quarter turn
// sets it upright.
void UIO_BaseUnlockCell::addUprightDivider(float x, float bottom, float top) {
    auto* divider = uiScreen()->createCustomObject<UIO_StretchedPanel>("Divider");
    divider->initObject("gDividerHorThick", "", top - bottom, Palette::gcol_btnBlue);
    divider->object().setParent(&_frame->object());
    divider->object().setLocalPosition({x, (top + bottom) * 0.5f, -10.0f});
    divider->object().setLocalEuler({0.0f, 0.0f, 90.0f});
}

// Measures the item twice: once turned, to find its scale, and once scaled, to find its middle.
// The order of these steps can't be changed, since each box depends on the step before.
void UIO_BaseUnlockCell::showItem(RVBaseObject& item, const Quat& turn, std::string_view description) {
    RVBaseObject* burst = uiScreen()->createSpriteNamed("gCellBurst");
    burst->object().setParent(&_frame->object());
    burst->object().setLocalScale({stage.width() / burst->w(), stage.height() / burst->h(), 1.0f});
    burst->object().setLocalPosition(Vec3(stage.middle(), 1.0f));

    SceneObject& model = item.object();
    model.setParent(&_frame->object());
    model.setLayerOfAll(_frame->object().layer());
    model.setLocalPosition({});
    model.setRotation(turn);
    const Vec3 size = boxOf(model).size();
    // The smaller factor keeps the whole item within 80 per cent of the stage. On a stage of 700
    // by 300, an item of 2 by 1 could grow by 280 or 240 and gets 240. The factor replaces the old
    // scale, so it is right for an item that comes in at scale 1.
    model.setLocalScale(std::min(0.8f * stage.width() / size.x, 0.8f * stage.height() / size.y));
    // The model's origin need not be its middle. If the box's centre lies 30 to the right of the
    // origin, the origin goes 30 to the left of the stage's middle.
    const Vec3 offset = boxOf(model).center() - model.position();
    model.setLocalPosition({stage.middle().x - offset.x, stage.middle().y - offset.y, -150.0f});

    addText(*_frame, description, news.middle(),
            {.font = Palette::font_body,
             .alignment = stringAlignment::center,
             .vertAlignment = stringVerticalAlignment::center,
             .lineWidth = news.width() - 20.0f});
}

void UIO_UnlockWeaponCell::initGridCell(const HeroRecord& hero, GE_BaseWeapon& weapon, Answers answers) {
    if (!hero) return;
    BuildUnlockPanel(hero, "", RVTools::ToUpper(weapon.weaponName) + " - AVAILABLE!", std::move(answers));
    const Quat barrelToTheRight = glm::inverse(fromEuler({0.0f, -90.0f, -90.0f}));  // as in its owner's hand
    // The right-hand turn works first: the barrel is laid to the right, and then the weapon is
    // tilted towards a livelier view.
    showItem(weapon, fromEuler({10.0f, 25.0f, 10.0f}) * barrelToTheRight, weapon.weaponDescription);

    const float y = footer.middle().y;
    const RVSpriteString& label =
        addText(frame(), "DAMAGE:", {footer.left + 20.0f, y}, {.font = Palette::font_heading});
    // The weapon goes by its object's name, not by the weaponName that the player reads. The man
    // who tries it is destructed when this method ends, so his figures must be read before that.
    const WeaponTrial trial(frame(), hero, weapon.object().name());
    // If nobody could be made to hold it, the line ends after its label.
    if (!trial.weapon()) return;
    const DamageLook damage = damageLookOf(trial.weapon());
    // x marks where the next part starts. With a label that ends at -150, an icon 40 wide spans
    // -140 to -100 and the figure starts at -95; without an icon it starts at -140.
    float x = label.lx() + label.w() + 10.0f;
    if (!damage.icon.empty()) {
        RVBaseObject* icon = createFadingSprite(*uiScreen(), damage.icon);
        icon->object().setParent(&frame().object());
        icon->object().setLocalScale(1.33f);
        icon->object().setLocalPosition({x + icon->w2(), y, -5.0f});
        x = icon->lBorderRight() + 5.0f;
    }
    addText(frame(), exactText(trial.weapon()->dps()), {x, y}, {.font = Palette::font_heading, .color = damage.color});
}

void UIO_UnlockArmourCell::initGridCell(const HeroRecord& hero, GE_BaseArmour& armour, Answers answers) {
    if (!hero) return;
    BuildUnlockPanel(hero, "", RVTools::ToUpper(armour.armourName) + " - AVAILABLE!", std::move(answers));
    // A suit has no figure to show, so nothing is written into the footer.
    showItem(armour, fromEuler({0.0f, 200.0f, 0.0f}), armour.armourDescription);
}

void UIO_UnlockSkillCell::initGridCell(const HeroRecord& hero, Answers answers) {
    if (!hero) return;
    BuildUnlockPanel(hero, RVTools::ToUpper(hero->heroName()), "NEW SKILL POINTS AVAILABLE", std::move(answers));
    addText(frame(),
            "Has earned some skill points!\n\nThey can be used to improve his power ups and abilities, turning him "
            "into an unstoppable killing machine and potential 'Employee of the Month'!",
            stage.middle(),
            {.alignment = stringAlignment::center,
             .vertAlignment = stringVerticalAlignment::center,
             .lineWidth = stage.width() - 40.0f});

    RVBaseObject* circle = uiScreen()->createSkillCircle(hero->getNumUnspentSkillPoints(), 1.0f);
    circle->object().setParent(&frame().object());
    // The label moves left by half of what the circle and the gap take, so that the pair is
    // centred. With a label of 200 and a circle of 40 it spans -125 to 75 around the middle, and
    // the circle 85 to 125.
    const RVSpriteString& label =
        addText(frame(), "SKILL POINTS:", news.middle() - Vec2((circle->w() + 10.0f) * 0.5f, 0.0f),
                {.font = Palette::font_heading, .color = Palette::white, .alignment = stringAlignment::center});
    // A centred text has its lx in the middle, so half its width leads to its right edge.
    circle->object().setLocalPosition({label.lx() + label.w() * 0.5f + 10.0f + circle->w2(), label.ly(), -5.0f});

    addText(frame(), "[See the number on the portrait? That means your hero has skill points to spend]",
            {footer.left + 20.0f, footer.middle().y},
            {.font = Palette::font_body,
             .vertAlignment = stringVerticalAlignment::center,
             .lineWidth = footer.width() - 40.0f});
}
