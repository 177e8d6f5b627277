// What pop-ups, panels and headers are put together from. Heights count from the panel's middle.
#pragma once

#include <functional>
#include <limits>
#include <string>
#include <string_view>

#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/UIO_ChoiceRow.h"

// A pop-up's frame, in the middle of the screen; what lies behind it is dimmed and out of reach. That begins 50 behind
// the frame: whatever it opens over has to lie deeper, or fingers would feel that through it.
void buildPopup(UIO_SlicedPanel& popup, std::string_view title, Vec2 size, float depth);
void showPopup(UIO_SlicedPanel& popup, bool movesIn = true);  // above all else, with everything that is on it

void addCloseButton(UIO_SlicedPanel& popup, std::function<void()> close);  // in the upper right corner
void addDivider(UIO_SlicedPanel& panel, float y, const Color& color = Palette::gcol_btnBlue);
UIO_StretchedPanel& addTitleBar(UIO_SlicedPanel& panel, std::string_view title, float bottom,
                                const Color& color = Palette::gcol_btnBlue);  // with a centred title

// Puts headings, rows and other parts of a panel under one another, from its title downwards. Each says the gap above
// it, and the rest follows.
class PanelStack {
public:
    explicit PanelStack(UIO_SlicedPanel& panel) : panel(panel), end(panel.objTitle()->lBorderBottom()) {}

    void addHeading(std::string_view text, float gap);
    UIO_ChoiceRow& addChoices(const UIO_ChoiceRow::Choices& choices, float gap);
    void add(RVBaseObject& part, float gap, float depth = -5.0f);  // in the middle

    float bottom() const { return end; }  // in the panel

private:
    UIO_SlicedPanel& panel;
    float end;
};

// A text in front of what it is written on.
struct TextLook {
    std::string_view font = Palette::font_subHeading;
    Color color = Palette::gcol_btnBlue;
    stringAlignment alignment = stringAlignment::left;
    stringVerticalAlignment vertAlignment = stringVerticalAlignment::top;
    float lineWidth = std::numeric_limits<float>::max();  // words that reach beyond it wrap
};
RVSpriteString& addText(RVBaseObject& parent, std::string_view text, Vec2 place, const TextLook& look = {});

// A line such as "RANGE   600", hanging below that height of its parent. One without a value is only a title.
struct StatItem {
    std::string_view name;
    std::string value;
    Color color;
    std::string_view icon = "";  // in front of the value
    float inset = 0.0f;
    float width = 0.0f;  // 0: the parent's
};
UIO_StretchedPanel& createStatItemRow(RVBaseObject& parent, float top, const StatItem& item);

// A sprite in its own colours that fades in with what it lies on: transitions leave out what has no colour at all.
RVBaseObject* createFadingSprite(RVUIScreenBase& screen, std::string_view name);
