// A pop-up about a hero who died: his model, which a finger can turn, a message and one answer.
#pragma once

#include <functional>

#include "framework/screens/UIO_SlicedPanel.h"
#include "gamedata/player/HeroTeam.h"

class UIO_BaseDeadCell : public RVBaseObject {
public:
    struct DeadPanel {
        std::string title, message;
        std::string_view answer;
        std::function<void()> act;
    };
    void BuildDeadPanel(const HeroRecord& hero, const DeadPanel& panel);  // once; nothing without a hero

    HeroRecord heroData;

protected:
    RVBaseObject& button() const { return *_btnYes; }

private:
    void createHero(float bottom);

    Ref<UIO_SlicedPanel> _frame;
    Ref<RVBaseObject> _btnYes;
};

// He is alive again, and it cost nothing.
class UIO_UnlockReviveCell : public UIO_BaseDeadCell {
public:
    void initGridCell(const HeroRecord& hero, std::function<void()> act);
};
