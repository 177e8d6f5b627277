/*
 * Shows coins and gems in one line that is laid out from right to left, beginning at the object's
 * own place. setCurrencyDisplay creates figures and icons once; UpdateCurrency needs them, writes
 * the amounts and moves the parts, since a longer figure pushes all that stands left of it.
 */
#include "frontend/widgets/UIO_CurrencyClip.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/tools/Figures.h"
#include "framework/tools/Palette.h"
#include "gamedata/player/Progress.h"

namespace {

constexpr Color tooMuch{1.0f, 0.0f, 0.0f, 1.0f};

}  // namespace

void UIO_CurrencyClip::setCurrencyDisplay(int coins, int gems, bool compactMode, bool useRedTextAgainstGameDataVals) {
    _compactMode = compactMode;
    // A second call only changes the mode, which picks the font at the next UpdateCurrency; new
    // amounts have to go there.
    if (_gemIcon) return;
    // A pulse ends at the natural size, so small icons are small by what holds them.
    const auto addIcon = [&](std::string_view sprite, float pulseOffset) {
        auto* holder = uiScreen()->createCustomObject<RVBaseObject>("icon");
        holder->object().setParent(&object());
        holder->LPZ();
        RVBaseObject* icon = uiScreen()->createSpriteNamed(sprite);
        icon->object().setParent(&holder->object());
        icon->LPZ();
        UI_Transition_Item::SetPulseAnimation({&icon->object()}, pulseOffset, 1.1f);
        holder->setW(icon->w());
        holder->setH(icon->h());
        holder->object().setLocalScale(compactMode ? 0.8f : 1.0f);
        return holder;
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
    // Must follow UpdateCurrency, which paints both figures white; a later update therefore drops
    // the red. Having exactly the amount is enough: 100 coins against 100 stay white, 99 turn red.
    if (!useRedTextAgainstGameDataVals) return;
    if (Progress::getNumHeroCoins() < coins) setCoinColor(tooMuch);
    if (Progress::getNumGems() < gems) setGemColor(tooMuch);
}

void UIO_CurrencyClip::UpdateCurrency(int coins, int gems) {
    const std::string_view font = _compactMode ? Palette::font_subHeading : Palette::font_heading;
    _numCoins->setString(moneyText(coins), font, Palette::white);
    _numGems->setString(moneyText(gems), font, Palette::white);
    setCoinColor(Palette::white);
    setGemColor(Palette::white);

    constexpr float gap = 5.0f;
    // With a gem figure of 40, icons of 30 and a coin figure of 50, the gem's centre is at -60,
    // the coin figure ends at -90 and the coin's centre is at -160.
    _gemIcon->setLx(-_numGems->stringWidth() - gap - _gemIcon->w2());
    _numCoins->setLx(_gemIcon->lx() - _gemIcon->w());
    _coinIcon->setLx(_numCoins->lx() - _numCoins->stringWidth() - gap - _coinIcon->w2());
    // All parts lie left of zero, so the outermost edge with its sign turned is the width: 175 in
    // that example.
    setW(-_coinIcon->lBorderLeft());
    setH(_coinIcon->h());
}

void UIO_CurrencyClip::setCoinColor(const Color& color) { _numCoins->setColor(color); }
void UIO_CurrencyClip::setGemColor(const Color& color) { _numGems->setColor(color); }
