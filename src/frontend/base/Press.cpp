#include "frontend/base/Press.h"

bool wasClicked(RVUIInteraction& interaction, float pressScale, RVBaseObject* grows) {
    constexpr float speed = 10.0f;
    if (!grows) grows = interaction.parentObj.get();
    const bool isClick = interaction.currentPhase == interactionPhase::up && interaction.canClick;
    if (grows) {
        if (interaction.currentPhase == interactionPhase::down) grows->ScaleBtn(pressScale, speed);
        if (isClick || interaction.hoverPhase == HoverPhase::Exit) grows->ScaleToBase();
    }
    return isClick;
}
