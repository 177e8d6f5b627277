// Tells who made the game, from bottom to top. A finger or the mouse wheel scrolls, too, and logos lead to the web;
// whoever just watches to the end gets a medal.
#pragma once

#include "framework/widgets/ListScroll.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

struct XmlElement;

class UI_Screen_Credits : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void goBackHandler() override;
    void onStep() override;

private:
    // The column grows downwards; data/credits tells what is in it.
    void createColumn(const XmlElement& credits);
    void AddLogo(const XmlElement& group);
    void AddCreditsContent(const XmlElement& group);
    void add(RVBaseObject& line, float gap);
    RVBaseObject& createLine(std::string_view text, std::string_view font);

    void scrollByItself();

    Ref<RVBaseObject> window, _creditsContainer;
    float _yStack = 0.0f;  // the column's end, in the container
    ListScroll scroll;
    float _scrollStartDelay = 0.0f, _scrollEndDelay = 0.0f;  // seconds left
    float scrolledByHand = 0.0f;                             // units
    inline static bool _creditsScrolled = false;             // skipped some of it, or has the medal
};
