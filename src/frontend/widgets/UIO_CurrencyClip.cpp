#include "frontend/widgets/UIO_CurrencyClip.h"

#include "framework/Palette.h"
#include "framework/RVUIScreenBase.h"
#include "framework/UI_Transition_Item.h"
#include "gamedata/GE_GameData.h"

namespace {

constexpr Color white{1.0f, 1.0f, 1.0f, 1.0f}, tooMuch{1.0f, 0.0f, 0.0f, 1.0f};

}  // namespace

std::string moneyText(int amount) {
    std::string text = std::to_string(amount);
    for (int place = static_cast<int>(text.size()) - 3; place > (amount < 0 ? 1 : 0); place -= 3)
        text.insert(static_cast<size_t>(place), 1, ',');
    return text;
}

void UIO_CurrencyClip::setCurrencyDisplay(int coins, int gems, bool compactMode, bool useRedTextAgainstGameDataVals) {
    _compactMode = compactMode;
    const auto addIcon = [&](std::string_view sprite, float pulseOffset) {
        RVBaseObject* icon = uiScreen()->createSpriteNamed(sprite);
        icon->object().setParent(&object());
        icon->LPZ();
        icon->object().setLocalScale(iconScale());
        UI_Transition_Item::SetPulseAnimation({&icon->object()}, pulseOffset, 1.1f);
        return icon;
    };
    const auto addFigure = [&](std::string_view name) {
        auto* figure = uiScreen()->createCustomObject<RVSpriteString>(name);
        figure->object().setParent(&object());
        figure->LPZ();
        figure->alignment = stringAlignment::right;
        return figure;
    };
    _numGems = addFigure("currencyClip_Gems");
    _gemIcon = addIcon("gGemIcon", 0.2f);
    _numCoins = addFigure("currencyClip_Coins");
    _coinIcon = addIcon("gCoinGoldIcon", 0.3f);

    UpdateCurrency(coins, gems);
    if (!useRedTextAgainstGameDataVals) return;
    if (GE_GameData::getNumHeroCoins() < coins) setCoinColor(tooMuch);
    if (GE_GameData::getNumGems() < gems) setGemColor(tooMuch);
}

void UIO_CurrencyClip::UpdateCurrency(int coins, int gems) {
    const std::string_view font = _compactMode ? Palette::font_subHeading : Palette::font_heading;
    _numCoins->setString(moneyText(coins), font, white);
    _numGems->setString(moneyText(gems), font, white);
    setCoinColor(white);
    setGemColor(white);

    constexpr float gap = 5.0f;
    const float gemWidth = _gemIcon->baseW() * iconScale(), coinWidth = _coinIcon->baseW() * iconScale();
    _gemIcon->setLx(-_numGems->stringWidth() - gap - gemWidth * 0.5f);
    _numCoins->setLx(_gemIcon->lx() - gemWidth);
    _coinIcon->setLx(_numCoins->lx() - _numCoins->stringWidth() - gap - coinWidth * 0.5f);
    setW(coinWidth * 0.5f - _coinIcon->lx());
    setH(_coinIcon->baseH() * iconScale());
}

void UIO_CurrencyClip::setCoinColor(const Color& color) { _numCoins->setColor(color); }
void UIO_CurrencyClip::setGemColor(const Color& color) { _numGems->setColor(color); }
