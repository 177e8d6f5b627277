// An ability on a hero's card: how far it has recharged, and whether it waits for its target.
#pragma once

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "hud/widgets/UIO_BaseSelectableHUDElement.h"

class UIO_FilledSprite;

class UIO_ActiveAbilityCard : public UIO_BaseSelectableHUDElement {
public:
    void build(GE_BaseActiveAbility& ability);
    void setPreviewed(bool previewed) { isPreviewed = previewed; }  // the pointer is on it

    float timerP() const { return ability ? ability->timerP() : 0.0f; }  // 1: it is ready

    Ref<GE_BaseActiveAbility> ability;

    BoxCollider* addCustomBoxCollider() override;
    void onStep() override;

private:
    void showCooldown();
    void showIcon();
    void tintIcon(const Color& color);

    Ref<UIO_FilledSprite> _frameOverlay;  // fills as it recharges
    Ref<RVBaseObject> effectIcon, cancelIcon;
    Color iconColor;
    float shownShare = 1.0f;
    bool _coolingDown = false;
    float _scalePulseTimer = 0.0f;  // seconds left of the joy that it is ready
    bool isPreviewed = false;
};
