// Coins and gems, each behind its icon: what the player has, or what something costs. Its place is its right end, from
// which it grows to the left.
#pragma once

#include "framework/screens/RVSpriteString.h"

class UIO_CurrencyClip : public RVBaseObject {
public:
    // Builds it; a second call changes none of the sums. Those that the player does not have can be red.
    void setCurrencyDisplay(int coins, int gems, bool compactMode, bool useRedTextAgainstGameDataVals);
    void UpdateCurrency(int coins, int gems);
    void setCoinColor(const Color& color);
    void setGemColor(const Color& color);

    float borderLeft() const override { return x() - w(); }
    float lBorderLeft() const override { return lx() - w(); }
    float borderRight() const override { return x(); }
    float lBorderRight() const override { return lx(); }

private:
    bool _compactMode = false;
    Ref<RVBaseObject> _coinIcon, _gemIcon;
    Ref<RVSpriteString> _numCoins, _numGems;
};
