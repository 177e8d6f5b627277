// Greets a hero whose class has just opened. The player may shuffle his name, and hires him.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "gamedata/kinds/HeroClasses.h"

class UI_Screen_NewTeamMember : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    // Whom the screen greets when it opens next; he waits until he is hired.
    static void SetPendingUnlock(ENUM_HeroClass heroClass) { _pendingClass = heroClass; }

    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void goBackHandler() override { proceed(); }  // nobody is sent away
    void onStep() override;

private:
    void createClassRow(UIO_SlicedPanel& frame, float bottom);
    float createDescription(UIO_SlicedPanel& frame, float top);  // returns where it ends
    void createFirstAbility(UIO_SlicedPanel& frame, float top);
    void createNameAndButtons(UIO_SlicedPanel& frame, float top);

    void randomizeName();
    void showName(bool unique);
    void greet();
    void proceed();
    void hire();

    inline static ENUM_HeroClass _pendingClass = ENUM_HeroClass::UNUSED;

    std::string _heroName;
    Ref<RVSpriteString> _heroNameObj;
    float _nameRoom = 0.0f;            // longer names are drawn smaller
    float _nameRandomizeTimer = 0.0f;  // seconds of shuffling left
    bool _nameResting = false;         // the shuffle has ended
    bool _didGreeting = false;
    bool _heroConfirmed = false;
};
