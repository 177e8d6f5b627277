// The card of something that the HQ can do.
#pragma once

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "hud/widgets/UIO_BaseSelectableHUDElement.h"

class UIO_HQInventoryCard : public UIO_BaseSelectableHUDElement {
public:
    // Made by the card's creator. They follow the card, and go with it.
    Ref<GE_BaseActiveAbility> ability;
    Ref<RVBaseObject> effectIcon, cancelIcon;

    void destruct() override;
    void onStep() override;
};
