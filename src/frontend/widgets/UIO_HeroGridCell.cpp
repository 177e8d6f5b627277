/*
 * Builds a hero's card from a titled frame, a framed portrait, the class and level, and a strip of
 * figures. initGridCell drives it, and its order matters, since later parts are placed by the
 * edges of earlier ones: the class text needs the portrait's frame, and the figures need that
 * frame, the portrait and the class text. The portrait's frame and the strip lie one step of
 * inFront before the card, the portrait and the figures two. Without a hero's record the building
 * stops after the outer frame.
 */
#include "frontend/widgets/UIO_HeroGridCell.h"

#include <algorithm>
#include <fmt/format.h>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "engine/platform/Device.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Figures.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "framework/widgets/UIO_NotificationCircle.h"
#include "frontend/widgets/ClassPortraits.h"
#include "frontend/widgets/DamageLook.h"
#include "gamedata/kinds/Resistance.h"
#include "gamedata/player/AchievementManager.h"

namespace {

constexpr float inFront = -5.0f;
constexpr float apart = 10.0f;  // texts and figures, at least

// Three cards fill a panel; what a notch cuts off its height is taken from each.
constexpr float cardHeight = 197.5f;
float shareOfNotch() {
    // Device sizes are in pixels and cards in UI units, hence the division by the scale. With 100
    // pixels cut off at a scale of 2, each card gives up 0.3 * 100 / 2 = 15 units.
    const float cutOff = static_cast<float>(Device::height()) - Device::safeArea().height;
    return 0.3f * cutOff / UI_MenuSystem::UIScale();
}

// On a hero's card the plainest kind of damage shows; everywhere else it is the rarest.
DamageLook lookOf(const GE_BaseWeapon* weapon) {
    // A hero without a weapon gets the impact look. Energy is what remains after the other two, so
    // it also stands for a weapon that has no damage of any kind.
    if (!weapon || weapon->physicalDamage > 0.0f) return {"gIconImpact", Palette::gcol_dmgImpact};
    if (weapon->fireDamage > 0.0f) return {"gIconFire", Palette::gcol_dmgFire};
    return {"gIconEnergy", Palette::gcol_dmgEnergy};
}

}  // namespace

void UIO_HeroGridCell::initGridCell(GE_BaseHero* hero, float width, bool compactMode) {
    _compactMode = compactMode;
    if (hero) heroData = hero->datafile;
    _frame = uiScreen()->createCustomObject<UIO_SlicedPanel>("HeroName");
    _frame->initObject(heroData ? "gFrameWithThinTitle" : "gFrame",
                       heroData ? RVTools::ToUpper(heroData->heroName()) : "", width, cardHeight - shareOfNotch(),
                       Palette::gcol_btnBlue);
    _frame->object().setParent(&object());
    _frame->LPZ();
    // A null hero leaves a new card without a record, so this return also keeps *hero below from
    // being reached with null.
    if (!heroData) return;
    constexpr float titleInset = 9.0f;
    heroname()->fitInto(width - 2.0f * titleInset);

    if (heroData->IsDead()) heroData->ReviveHero();
    createPortrait();
    createClassAndLevel();
    createFigures(*hero);

    // A negative teamIndex means that he is in no team, and his values then count towards no
    // achievement.
    const bool isEmployed = heroData->teamIndex >= 0;
    if (!isEmployed) return;
    // Gets the full base health, while the card itself shows at most 9999.
    AchievementManager::AchievementHighHP(hero->healthBase);
    if (const GE_BaseWeapon* weapon = hero->weapon()) AchievementManager::AchievementHighDPS(weapon->dps());
}

void UIO_HeroGridCell::createPortrait() {
    _portrait = createFadingSprite(*uiScreen(), cellPortraitOf(heroData->heroClass));
    _portrait->object().setParent(&object());
    // The portrait loses exactly the height that the card lost: with 15 units to give up and a
    // height of 150 the scale is 0.9, which leaves 135. It is set before the position, which is
    // worked out from the scaled size.
    _portrait->object().setLocalScale(1.0f - shareOfNotch() / _portrait->h());  // the room below it stays
    _portrait->object().setLocalPosition({_frame->lBorderLeft() + 3.0f + _portrait->w2(),
                                          _frame->lBorderTop() - _frame->titleBarHeight() - 1.0f - _portrait->h2(),
                                          2.0f * inFront});
    constexpr float rim = 2.0f;
    _portraitFrame = uiScreen()->createCustomObject<UIO_SlicedPanel>("Portrait frame");
    // The frame is filled, so it must lie behind the portrait, of which it shows only a rim of 2
    // units on each side.
    _portraitFrame->initObject("gFrameFilled", "", _portrait->w() + 2.0f * rim, _portrait->h() + 2.0f * rim,
                               Palette::gcol_btnBlue);
    _portraitFrame->object().setParent(&object());
    _portraitFrame->object().setLocalPosition({_portrait->lx(), _portrait->ly(), inFront});
    auto* badge = uiScreen()->setNotificationOnObject<UIO_NotificationCircle>(
        *_portrait, heroData->getNumUnspentSkillPoints(), false, true);
    badge->setLy(badge->ly() + 12.0f);  // over nothing else: figures or buttons begin right below the portrait
}

void UIO_HeroGridCell::createClassAndLevel() {
    const std::string text = fmt::format("{}{}LVL {}", classNameInCapitals(heroData->heroClass),
                                         _compactMode ? "\n" : " ", heroData->getHeroLevel());
    // The wide card's height is the same expression that createFigures uses for the health, which
    // puts both on one line. Change them together.
    const float y = _compactMode ? _portrait->lBorderTop() - 25.0f : _portrait->ly() + 0.15f * _portrait->h();
    _classAndLevel = addText(*this, text, {_portraitFrame->lBorderRight() + 8.0f, y}, {.font = Palette::font_body});
}

void UIO_HeroGridCell::setColor(const Color& color) {
    _frame->setColor(color);
    // An empty card has no portrait frame and no class text, so only its outer frame takes the
    // colour. The card must have been built before.
    if (!heroData) return;
    _portraitFrame->setColor(color);
    heroname()->setColor(color);
    _classAndLevel->setColor(color);
}

void UIO_HeroGridCell::createFigures(const GE_BaseHero& hero) {
    RVBaseObject* strip = uiScreen()->createSpriteNamed("gBriefingStats");
    strip->object().setParent(&object());
    constexpr float side = 2.0f, corner = 5.0f;  // of the frame's own lines, which stay in sight
    const float right = _frame->lBorderRight() - side, bottom = _frame->lBorderBottom() + corner;
    // The compact strip spans the card and fills what is left below the portrait's frame. The wide
    // one begins at the right of that frame, keeps its own height and ends level with the frame's
    // bottom.
    const float left = _compactMode ? _frame->lBorderLeft() + side : _portraitFrame->lBorderRight();
    const float height = _compactMode ? _portraitFrame->lBorderBottom() - bottom : strip->h();
    strip->object().setLocalScale({(right - left) / strip->w(), height / strip->h(), 1.0f});
    strip->object().setLocalPosition(
        {(left + right) * 0.5f, (_compactMode ? bottom : _portraitFrame->lBorderBottom()) + strip->h2(), inFront});
    RVMeshUtil::setMeshColorOnGameObject(strip->object(), Palette::gcol_btnBlue);

    const auto resistance = [](float multiplyer) { return fmt::format("{}%", resistancePercent(multiplyer)); };
    const GE_BaseWeapon* weapon = hero.weapon();
    const DamageLook damage = lookOf(weapon);
    const float badgeRoom = _compactMode ? 0.0f : 14.0f;  // where the portrait's badge reaches over the strip
    const float column = (strip->w() - badgeRoom) * 0.25f;
    // Starts half a column before the first one, because addColumn moves on before it places
    // anything. On a wide card with a strip of 214 units a column is (214 - 14) / 4 = 50 wide, and
    // the centres lie 39, 89, 139 and 189 from the strip's left end.
    Vec2 place(strip->lBorderLeft() + badgeRoom - column * 0.5f, strip->ly());
    const auto addColumn = [&](std::string_view icon, std::string_view figure, const Color& color) {
        place.x += column;
        addFigure(place, column - apart, icon, figure, color);
    };
    addColumn(damage.icon, wholeText(weapon ? weapon->dps() : 0.0f), damage.color);
    addColumn("gIconImpactResist", resistance(hero.phys_dmg_multiplyer), Palette::gcol_dmgImpact);
    addColumn("gIconEnergyResist", resistance(hero.energy_dmg_multiplyer), Palette::gcol_dmgEnergy);
    addColumn("gIconFireResist", resistance(hero.fire_dmg_multiplyer), Palette::gcol_dmgFire);

    constexpr float mostShown = 9999.0f;
    // Only the height changes here: place.x still holds the centre of the last column, so the
    // health stands above the fire resistance.
    place.y = _compactMode ? strip->lBorderTop() + 25.0f : _portrait->ly() + 0.15f * _portrait->h();
    const float health = addFigure(place, 1.5f * column, "gHealthIcon", wholeText(std::min(hero.healthBase, mostShown)),
                                   Palette::gcol_healthGreen);
    const bool isBesideHealth = !_compactMode;
    // The class text gives way to the health, up to 10 units before it. On the compact card the
    // two are at different heights and need no such limit.
    if (isBesideHealth) _classAndLevel->fitInto(health - apart - _classAndLevel->lx());
}

// Icon and text are centred together, and smaller where there is little room. Returns where they begin.
float UIO_HeroGridCell::addFigure(Vec2 place, float room, std::string_view iconName, std::string_view figure,
                                  const Color& color) {
    constexpr float gap = 4.0f, rightInset = 7.0f;
    RVBaseObject* icon = createFadingSprite(*uiScreen(), iconName);
    icon->object().setParent(&object());
    RVSpriteString& text = addText(*this, figure, place, {.font = Palette::font_body, .color = color});
    // An icon of 20, the gap of 4 and a text of 56 make 80, so a room of 40 halves the icon and
    // the text. The gap keeps its size, which is why the length is measured again after scaling.
    const float size = std::min(room / (icon->w() + gap + text.w()), 1.0f);
    icon->object().setLocalScale(size);
    text.object().setLocalScale(size);
    const float length = icon->w() + gap + text.w();
    // Centred on the place unless that would come closer than 7 units to the card's right edge. On
    // a card 300 wide, a figure 60 long at 125 would begin at 95, but is moved to 150 - 7 - 60 =
    // 83.
    const float left = std::min(place.x - length * 0.5f, w() * 0.5f - rightInset - length);
    icon->object().setLocalPosition({left + icon->w2(), place.y, 2.0f * inFront});
    text.object().setLocalPosition({left + icon->w() + gap, place.y, 2.0f * inFront});
    return left;
}
