// A sprite shown in part, as health bars and dials need it. Made with createCustomSprite.
#pragma once

#include "framework/sprites/RVBaseObject.h"

enum class FillType {
    Horizontal,  // from the left; inverted: from the right
    Vertical,    // from below; inverted: from above
    Radial90,    // about the lower left corner, from the lower edge; inverted: from the left edge
    Radial180,   // about the middle of the lower edge, from the left; inverted: from the right
    Radial360,   // about the centre, from the top to the left; inverted: to the right, as a clock runs
};

class UIO_FilledSprite : public RVBaseObject {
public:
    void Fill(FillType type, float amount, bool invert = false);
    float FillAmount() const { return _fillAmount; }  // 0 to 1

    void setVisible(bool visible) override;

private:
    void showOrHide();

    float _fillAmount = 1.0f;
};
