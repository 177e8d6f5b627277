// The card of one hero: his portrait, class and level, damage, resistances and health. An empty one is only a frame.
#pragma once

#include "framework/screens/UIO_SlicedPanel.h"
#include "gamedata/player/HeroTeam.h"

class GE_BaseHero;

class UIO_HeroGridCell : public RVBaseObject {
public:
    // Builds it, once, for a hero's model. The compact one has its figures below the portrait instead of beside it.
    // Whoever gets a card is alive again, wherever he lay dead.
    void initGridCell(GE_BaseHero* hero, float width, bool compactMode);

    void setColor(const Color& color);  // of its frames and titles, while a finger is on it

    HeroRecord heroData;  // none on an empty card
    RVSpriteString* heroname() const { return _frame->objTitle(); }
    RVBaseObject* portrait() const { return _portrait.get(); }

    float w() const override { return _frame ? _frame->w() : 1.0f; }
    float h() const override { return _frame ? _frame->h() : 1.0f; }

private:
    void createPortrait();
    void createClassAndLevel();
    void createFigures(const GE_BaseHero& hero);
    float addFigure(Vec2 place, float room, std::string_view icon, std::string_view text, const Color& color);

    bool _compactMode = false;
    Ref<UIO_SlicedPanel> _frame, _portraitFrame;
    Ref<RVBaseObject> _portrait;
    Ref<RVSpriteString> _classAndLevel;
};

// Stands for a hero who can be hired.
class UIO_HeroRecruitBtn : public RVBaseObject {
public:
    HeroRecord heroData;
};
