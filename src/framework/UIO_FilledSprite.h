// A sprite shown in part, as health bars and dials need it. Made with createCustomSprite.
#pragma once

#include "framework/RVBaseObject.h"

enum class FillType {
    Horizontal,  // from the left; inverted: from the right
    Vertical,    // from below; inverted: from above
    Radial90,    // about the lower left corner
    Radial180,   // about the middle of the lower edge
    Radial360,   // about the centre, from the top; inverted: clockwise
};

class UIO_FilledSprite : public RVBaseObject {
public:
    void Fill(FillType type, float amount, bool invert = false);
    float FillAmount() const { return _fillAmount; }  // 0 to 1

    void setVisible(bool visible) override;

private:
    float _fillAmount = 1.0f;
};
