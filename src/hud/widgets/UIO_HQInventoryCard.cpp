/*
 * Keeps two icons on the card's place and shows one of them, depending on whether the ability is
 * armed. Their places are set anew on every step, and they are destructed with the card.
 */
#include "hud/widgets/UIO_HQInventoryCard.h"

void UIO_HQInventoryCard::destruct() {
    for (const Ref<RVBaseObject>& icon : {effectIcon, cancelIcon})
        if (icon) icon->destruct();
    UIO_BaseSelectableHUDElement::destruct();
}

void UIO_HQInventoryCard::onStep() {
    UIO_BaseSelectableHUDElement::onStep();
    if (!effectIcon || !cancelIcon) return;
    const bool isArmed = ability && ability->activeEffectIsPrepped;
    effectIcon->setVisible(!isArmed);
    cancelIcon->setVisible(isArmed);
    effectIcon->object().setPosition(object().position() - Vec3(0.0f, 0.0f, 0.1f));
    cancelIcon->object().setPosition(effectIcon->object().position());
    cancelIcon->object().setLocalScale(effectIcon->object().localScale());
}
