// What a hero learned in a mission: a bar that runs from his old experience to the new, once for each level he gains,
// and each time faster. Who fell has none.
#pragma once

#include "framework/screens/RVSpriteString.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/widgets/UIO_NotificationCircle.h"
#include "gamedata/player/HeroTeam.h"

class UIO_HeroXpGainCell : public RVBaseObject {
public:
    void initGridCell(const HeroRecord& hero, const Color& textColor, float width, int gained);  // he has it already
    void onStep() override;

private:
    struct Span {
        float from = 0.0f, to = 0.0f;  // shares of a level
    };
    Span spanOf(int level) const;
    void createFrame(float width);
    void createBar();
    void writeLabel(std::string_view text, const Color& color);
    void writeClass();
    void showShare(float share);
    void tick(float step);
    void levelUp();
    void beginNextLevel();

    HeroRecord hero;
    Color textColor;
    int xpBefore = 0, xpAfter = 0;
    int level = 1;  // for which the bar runs

    Ref<UIO_SlicedPanel> frame;
    Ref<RVBaseObject> portrait, bar, fill;
    Ref<RVSpriteString> classText, label;
    Ref<UIO_NotificationCircle> skillPoints;

    // The bar's seconds are shorter from level to level.
    Span span;
    float barSpeed = 1.0f;
    float barSeconds = 0.0f, secondsToTick = 0.0f;
    float secondsToNextLevel = 0.0f;  // 0: none comes
};
