// The story so far: an animation with music. A tap shows the button that skips it.
#pragma once

#include "engine/time/Time.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

class UI_Screen_StoryIntro : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    inline static bool isReplay = false;  // the player has seen it, and returns to the level select

    void createScreenArrangement() override;
    void closeScreen() override;
    void goBackHandler() override { leave(); }
    void onStep() override;

private:
    void playTune() const override;
    void showSkip();
    void leave();  // once

    Ref<RVBaseObject> _btnSkip;
    float _introSeq = 0.0f;              // seconds
    TimeScaleFactor attention{"story"};  // 0 while the player looks at something else
    bool _runningSequence = false;
};
