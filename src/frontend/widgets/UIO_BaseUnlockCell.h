// Pop-ups that tell of news for one hero: a weapon or a suit that he can afford, or skill points to spend. VIEW leads
// there.
#pragma once

#include <functional>

#include "framework/screens/UIO_SlicedPanel.h"
#include "gamedata/player/HeroTeam.h"

class GE_BaseArmour;
class GE_BaseWeapon;

class UIO_BaseUnlockCell : public RVBaseObject {
public:
    struct Answers {
        std::function<void()> view, close;
    };

protected:
    // Once. The frame's title may be empty; then there is more room for a model.
    void BuildUnlockPanel(const HeroRecord& hero, std::string_view frameTitle, std::string_view title, Answers answers);

    // What a kind fills: the place for a model or a message, the line right of the hero, and the lowest line.
    struct Area {
        float left, right, bottom, top;

        Vec2 middle() const { return {(left + right) * 0.5f, (bottom + top) * 0.5f}; }
        float width() const { return right - left; }
        float height() const { return top - bottom; }
    };
    Area stage, news, footer;

    void showItem(RVBaseObject& item, const Quat& turn, std::string_view description);
    UIO_SlicedPanel& frame() const { return *_frame; }

private:
    void createHero(const HeroRecord& hero, float bottom);
    void addUprightDivider(float x, float bottom, float top);

    Ref<UIO_SlicedPanel> _frame;
};

// The models become part of the pop-up.
class UIO_UnlockWeaponCell : public UIO_BaseUnlockCell {
public:
    void initGridCell(const HeroRecord& hero, GE_BaseWeapon& weapon, Answers answers);
};

class UIO_UnlockArmourCell : public UIO_BaseUnlockCell {
public:
    void initGridCell(const HeroRecord& hero, GE_BaseArmour& armour, Answers answers);
};

class UIO_UnlockSkillCell : public UIO_BaseUnlockCell {
public:
    void initGridCell(const HeroRecord& hero, Answers answers);
};
