// From the last shot to the next screen: a moment of silence, the rating with its rewards, and what the heroes learned.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/math/Math.h"
#include "engine/scene/Ref.h"
#include "framework/screens/RVSpriteString.h"
#include "framework/screens/UIO_SlicedPanel.h"

class UI_Screen_Gameplay;

class EndOfMatch {
public:
    explicit EndOfMatch(UI_Screen_Gameplay& screen) : screen(screen) {}
    void onOpen() { stage = Stage::none; }
    void onStep();
    void onClose();

    void setEndMatch(bool won, int rating);  // from now on nothing else is on the screen
    bool goOn();                             // CONTINUE, or the back key; false as long as the match goes on

    Color uiColor() const;  // blue for a success, red for a defeat
    Color uiBgColor() const;

private:
    enum class Stage { none, silence, rating, experience };

    void heroSpeaks() const;

    // the rating
    void createWinRatingPanel();
    void addReward(UIO_SlicedPanel& frame, std::string_view icon, int amount, float x);
    void addEndlessScore(float middle);

    // what the heroes learned
    void createCharacterXPPanel();
    void endScreenContinue();
    void restartGame();

    // parts of both
    void createPanel(std::string_view title);
    RVBaseObject& addButton(std::string_view label, const Color& color, float place, std::function<void()> act);
    RVSpriteString& addText(std::string_view text, std::string_view font, float y);
    void showPanel();

    bool isGood() const;  // won, or endless, which is never lost

    UI_Screen_Gameplay& screen;
    Stage stage = Stage::none;
    float seconds = 0.0f;  // since the last shot
    bool won = false;
    int stars = 0;
    Ref<UIO_SlicedPanel> panel;
    Ref<RVBaseObject> content;  // what comes in from below
};
