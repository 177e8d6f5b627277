/*
 * Builds a shop row for a weapon or a suit: title, icon, price and button first, then the figures
 * of the piece. build must come before showFigures, which places its content by the icon and, for
 * suits, moves the button. The texts of the opened part are stacked from the top down, each one
 * starting where the last one ended. The final end sets how far the row opens.
 */
#include "frontend/team/UIO_GearRow.h"

#include <cmath>
#include <fmt/format.h>

#include "battle/core/heroes/GE_BaseArmour.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Figures.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/widgets/DamageLook.h"
#include "frontend/widgets/UIO_CurrencyClip.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/kinds/Resistance.h"

// All places count from the middle of the row's title bar.

namespace {

constexpr float rowHeight = 125.0f, titleBar = 30.0f;
// 15 - 125 = -110, the lower edge of the closed row and the place where the opened part begins.
constexpr float closedEnd = titleBar * 0.5f - rowHeight;
constexpr float margin = 10.0f;
constexpr Color gold{1.0f, 0.92156863f, 0.015686275f, 1.0f};

}  // namespace

std::string gearIconNamed(const std::string& sprite) {
    return RVAtlasLoader::checkSpriteExists(sprite) ? sprite : "gIconNotFound";
}

void UIO_GearRow::build(UIO_VerticalItemList& list, const Offer& offer, std::function<void()> take) {
    // Exclusive wins over equipped here, so a gift keeps its gold title even while it is worn; the
    // equipped colour then shows only in the setColor call below.
    const Color& titleColor = offer.isExclusive  ? gold
                              : offer.isEquipped ? Palette::gcol_btnBlue
                                                 : Palette::gcol_uiTeal;
    buildBox(offer.title, list.w(), titleColor);
    setColor(offer.isEquipped ? Palette::gcol_btnOrange : titleColor);
    // Nothing opens yet: the extra height stays 0 until showFigures has measured its texts.
    setHeights(rowHeight, 0.0f);

    _itemIcon = addIcon(gearIconNamed(offer.icon), {0.0f, 0.0f}, Palette::white);
    _itemIcon->setLx(_itemIcon->w2() - w() * 0.5f + 5.0f);
    // The middle between the title bar and the closed end, (-110 - 15) / 2 = -62.5. The button and
    // the figures take their height from this icon.
    _itemIcon->setLy((closedEnd - titleBar * 0.5f) * 0.5f);
    createPrice(offer);
    createButton(list, offer, std::move(take));
}

// Fills the right end of the title bar and then fits the title into what is left. An exclusive
// piece shows its mark instead of a price; one that is owned or equipped shows neither, and its
// title may run almost to the row's edge.
void UIO_GearRow::createPrice(const Offer& offer) {
    float left = w() * 0.5f;
    if (offer.isExclusive) {
        const RVSpriteString& mark = addText(header(), offer.exclusiveMark, {w() * 0.5f - margin, 0.0f},
                                             {.color = gold, .alignment = stringAlignment::right});
        // The mark is aligned to the right, so its position is its right end and its width leads
        // back to its left one. In a row 600 wide, a mark of 80 ends at 290 and begins at 210, and
        // the title must end by 200.
        left = mark.lx() - mark.w();
    } else if (!offer.isFree()) {
        auto& price = *uiScreen()->createCustomObject<UIO_CurrencyClip>("costDisplay");
        price.object().setParent(&header().object());
        price.object().setLocalPosition({w() * 0.5f - 15.0f, 0.0f, -5.0f});
        price.setCurrencyDisplay(offer.price.coins, offer.price.gems, true, true);
        left = price.lBorderLeft();
    }
    RVSpriteString& title = *header().objTitle();
    title.fitInto(left - margin - title.lx());
}

void UIO_GearRow::createButton(UIO_VerticalItemList& list, const Offer& offer, std::function<void()> take) {
    // toPay is an empty price for a piece that is free, so only one still to be bought is measured
    // against its real price.
    const bool canTake = !offer.isEquipped && Progress::canPay(offer.toPay());
    // Equipped is asked first because isFree is true for it as well, and it would otherwise read
    // SELECT.
    const std::string_view label = offer.isEquipped ? "EQUIPPED" : offer.isFree() ? "SELECT" : "PURCHASE";
    ButtonLook look{.color = Palette::white};
    if (offer.isEquipped)
        look = {.color = Palette::gcol_btnTextLabelDarkBlue, .labelColor = Palette::gcol_btnBlue};
    else if (!canTake)
        look = {.color = Palette::gcol_healthRed, .labelColor = Palette::white};
    if (!canTake) look.sprite = "gRectangularBtnB";
    look.height = 0.8f;
    button = uiScreen()->createLabeledRectangularBtn(label, look);
    // Belongs to the opened part, unlike the icon and the price, which hang on the header.
    button->object().setParent(&expandedContent().object());
    button->object().setLocalPosition({w() * 0.5f - button->w2() - margin, _itemIcon->ly(), -25.0f});

    const SoundEffectsList& sounds = BruntkeepAssets::sfx();
    if (!canTake) take = [] {};  // the tap must not reach the row, which it would close
    // A button that cannot be used is registered all the same, but without a sound and without
    // growing. isCostly follows the price alone, so it is also set when the player cannot pay.
    list.scroll.addButton(*button, std::move(take),
                          {.sound = !canTake         ? SfxItem()
                                    : offer.isFree() ? sounds.sfx_uiPositive
                                                     : sounds.sfx_uiCoins,
                           .reach = 1.2f,
                           .isCostly = !offer.isFree(),
                           .growth = canTake ? 1.07f : 1.0f});
}

// leftMiddle is the middle of the icon's left edge. Half the width is added here, so callers can
// line icons up without knowing how wide they are.
RVBaseObject& UIO_GearRow::addIcon(std::string_view sprite, Vec2 leftMiddle, const Color& color) {
    RVBaseObject& icon = *uiScreen()->createSpriteNamed(sprite);
    icon.object().setParent(&header().object());
    icon.object().setLocalPosition({leftMiddle.x + icon.w2(), leftMiddle.y, -5.0f});
    RVMeshUtil::setMeshColorOnGameObject(icon.object(), color);
    return icon;
}

// Writes one block of text across the row and returns where the next one may begin, a margin below
// this one's end.
float UIO_GearRow::write(std::string_view text, float top, std::string_view font, const Color& color) {
    RVSpriteString& written = addText(expandedContent(), text, {margin - w() * 0.5f, 0.0f},
                                      {.font = font, .color = color, .lineWidth = w() - 2.0f * margin});
    // The text is first put at height 0, where its upper border tells how far it reaches above its
    // own position. Taking that off top brings the upper border to top exactly.
    written.setLy(top - written.lBorderTop());
    return written.lBorderBottom() - margin;
}

// Turns an end place into extra height: for -200 it is -110 + 200 + 5 = 95, with 5 left free at
// the bottom.
void UIO_GearRow::endAt(float bottom) { setHeights(rowHeight, closedEnd - bottom + 5.0f); }

// weapons

void UIO_GearRow::showFigures(const GE_BaseWeapon& weapon) {
    const DamageLook look = damageLookOf(&weapon);
    // A weapon without a damage icon gets no figures and no description, and its row keeps the
    // extra height of 0 from build.
    if (look.icon.empty()) return;
    RVBaseObject& icon = addIcon(look.icon, {_itemIcon->lBorderRight() + 20.0f, _itemIcon->ly()}, look.color);
    icon.object().setLocalScale(1.33f);
    addText(header(), exactText(weapon.dps()), {icon.lBorderRight() + 12.0f, icon.ly()},
            {.font = Palette::font_heading, .color = look.color});

    float top = write(weapon.weaponDescription, closedEnd, Palette::font_subHeading, Palette::gcol_uiTeal);
    // Each call moves top to the end of its own line, so the order of the calls is the order on
    // screen.
    const auto addStat = [&](std::string_view name, std::string value) {
        top =
            createStatItemRow(
                expandedContent(), top,
                {.name = name, .value = std::move(value), .color = Palette::gcol_uiTeal, .inset = margin, .width = w()})
                .lBorderBottom();
    };
    addStat("RANGE", wholeText(weapon.range));
    addStat("CRITICAL", percentText(weapon.criticalChance()));
    addStat("SPLASH", wholeText(weapon.AOERadius()));
    endAt(top);
}

// suits

void UIO_GearRow::showFigures(const GE_BaseArmour& armour) {
    // Shifts the button from where build left it, from -62.5 to -85.5. The shift is relative, so
    // this may run only once for each build.
    button->setLy(button->ly() - 23.0f);  // below the resistances
    const float left = _itemIcon->lBorderRight() + 5.0f;
    const float line = _itemIcon->ly() + 18.0f, secondLine = _itemIcon->ly() - 18.0f;
    float x = left;
    // Puts an icon and its text at x and moves x past them, so the next figure on the same line
    // follows 15 further right.
    const auto addFigure = [&](std::string_view sprite, std::string_view text, float y, const Color& color) {
        const RVBaseObject& icon = addIcon(sprite, {x, y}, Palette::white);
        const RVSpriteString& figure =
            addText(header(), text, {icon.lBorderRight() + 5.0f, y}, {.font = Palette::font_body, .color = color});
        x = figure.lx() + figure.w() + 15.0f;
    };
    const auto resistance = [](float multiplier) { return fmt::format("{}%", resistancePercent(multiplier)); };
    addFigure("gIconImpactResist", resistance(armour.getPhysicalMultiplier()), line, Palette::gcol_dmgImpact);
    addFigure("gIconEnergyResist", resistance(armour.getEnergyMultiplier()), line, Palette::gcol_dmgEnergy);
    addFigure("gIconFireResist", resistance(armour.getFireMultiplier()), line, Palette::gcol_dmgFire);
    // The health bonus starts a second line, so x goes back to the left.
    x = left;
    // Rounded down, so a bonus of 0.125 reads +12%.
    addFigure("gHealthIcon", fmt::format("Health: +{}%", std::floor(armour.getHealthBonus() * 100.0f)), secondLine,
              Palette::gcol_healthGreen);

    float top = write(armour.armourDescription, closedEnd, Palette::font_subHeading, Palette::gcol_uiTeal);
    for (const GE_BaseArmour::Bonus* bonus : armour.bonuses()) {
        // The first bonus of kind none ends the list; anything after it is not shown.
        if (bonus->stat == ENUM_armourBonusStat::none) break;
        std::string text = bonus->description.empty()
                               ? RVTools::ToSpaceSeparatedStringFromCamelCase(nameOf(bonus->stat))
                               : bonus->description;
        // A bonus of zero or less is written without a figure.
        if (bonus->value > 0.0f) text += fmt::format(": +{}%", exactText(bonus->value * 100.0f));
        top = write(text, top, Palette::font_body, Palette::white);
    }
    endAt(top);
}

void UIO_GearRow::onOpened() {
    // Calling an empty std::function throws, so a row whose owner set no handler must skip the
    // call.
    if (whenOpened) whenOpened();
}
void UIO_GearRow::onClosed() {
    if (whenClosed) whenClosed();
}
