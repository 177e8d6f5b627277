// Coins and gems, each behind its icon: what the player has, or what something costs. Its place is its right end, from
// which it grows to the left.
#pragma once

#include "framework/RVSpriteString.h"

class UIO_CurrencyClip : public RVBaseObject {
public:
    // Builds it, once. Red sums are more than the player has.
    void setCurrencyDisplay(int coins, int gems, bool compactMode, bool useRedTextAgainstGameDataVals);
    void UpdateCurrency(int coins, int gems);
    void setCoinColor(const Color& color);
    void setGemColor(const Color& color);

    float borderLeft() const override;
    float lBorderLeft() const override;
    float borderRight() const override;
    float lBorderRight() const override;

private:
    void arrange();

    bool _compactMode = false;
    Ref<RVBaseObject> _coinIcon, _gemIcon;
    Ref<RVSpriteString> _numCoins, _numGems;
};
