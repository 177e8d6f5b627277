// A bar of two parts from a template. The part named barBottom hangs from the upper end and grows with the share.
#pragma once

#include "framework/sprites/RVBaseObject.h"

class RVVerticalPercentageBar : public RVBaseObject {
public:
    void init() override;

    void setPercentage(float share);  // 0 shows barTop alone, 1 barBottom alone
    void setTopColor(const Color& color);
    void setBottomColor(const Color& color);

    float w() const override { return _baseWidth; }
    float h() const override { return _baseHeight; }

    void fields(Fields& f) override;

private:
    Ref<SceneObject> barTop, barBottom;
    Color topColor, bottomColor;
    float _baseHeight = 0.0f, _baseWidth = 0.0f;
};
