// A row of the list of what a hero's class can do: he can be given what he has learned. Opened, it tells what it does.
#pragma once

#include <functional>

#include "framework/widgets/UIO_VerticalItemList.h"
#include "gamedata/kinds/GE_HeroSkill.h"

class UIO_AbilityRow : public UIO_ListItem {
public:
    enum class State { NotLearned, Learned, Equipped };
    void build(UIO_VerticalItemList& list, const GE_HeroSkill& ability, State state, std::function<void()> select);
};
