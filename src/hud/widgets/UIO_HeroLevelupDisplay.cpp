/*
 * Lays out a hero's portrait, a progress bar and the experience earned in this mission from left
 * to right. Each part is placed by the edge of the one before it, so the order of the steps
 * matters. The record must hold a hero, as it is used unchecked, and the values are read once and
 * do not follow later changes.
 */
#include "hud/widgets/UIO_HeroLevelupDisplay.h"

#include <fmt/format.h>

#include "framework/screens/RVSpriteString.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/RVVerticalPercentageBar.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UIO_HeroLevelupDisplay::initObject(const HeroRecord& hero) {
    constexpr float gap = 5.0f;
    _heroData = hero;
    const auto add = [this](RVBaseObject& part, float x) {
        part.object().setParent(&object(), Reparent::KeepLocalPlace);
        part.object().setLocalPosition({x, 0.0f, 0.0f});
    };
    RVBaseObject& portrait = *uiScreen()->createSpriteNamed(hero->getPortraitSprite());
    portrait.object().setLocalScale(0.5f);
    add(portrait, 0.0f);

    // The bar is made upright, and lies on its side here.
    const Template& upright = BruntkeepAssets::instance()->ui_verticalPercentageBar;
    auto& bar = *uiScreen()->createTypedObjectFromPrefab<RVVerticalPercentageBar>(upright);
    bar.setPercentage(hero->calculateProgressToNextLevel());
    bar.object().setLocalEuler({0.0f, 0.0f, 90.0f});
    // Turned by 90 degrees, the bar's height runs along the row. With the portrait's edge at 30
    // and a bar 100 high, its middle is at 30 + 50 + 5 = 85, and the text goes to 85 + 50 + 5 =
    // 140.
    add(bar, portrait.lBorderRight() + bar.h2() + gap);

    auto& earned = *uiScreen()->createCustomObject<RVSpriteString>("xpEarned");
    earned.vertAlignment = stringVerticalAlignment::center;
    earned.setString(fmt::format("XP: {}", hero->xp - hero->xpAtStartOfMission), Palette::font_subHeading,
                     Palette::gcol_btnOrange);
    add(earned, bar.lx() + bar.h2() + gap);
}
