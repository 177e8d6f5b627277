/*
 * Draws a unit's health as a radial fill in front of an empty ring, and refills it only when the
 * share has changed. build() makes the ring, and until then a step does nothing.
 */
#include "hud/widgets/UIO_HQHealthBar.h"

#include "framework/screens/RVUIScreenBase.h"

void UIO_HQHealthBar::build() {
    const auto addRing = [this](RVBaseObject* ring, float depth) {
        ring->object().setParent(&object());
        ring->object().setLocalPosition({0.0f, 0.0f, depth});
        return ring;
    };
    addRing(uiScreen()->createSpriteNamed("gHQLogoHealthEmpty"), -10.0f);
    _healthBar = uiScreen()->createCustomSprite<UIO_FilledSprite>("gHQLogoHealth");
    addRing(_healthBar.get(), -20.0f);
}

void UIO_HQHealthBar::onStep() {
    if (!followed || !_healthBar) return;
    const GE_BaseUnit* unit = followed->get();
    // A followed unit that is gone counts as 0, so the ring empties and does not stop at its last
    // share.
    const float health = unit ? unit->getHealthP() : 0.0f;
    if (health == _healthDisplay) return;
    _healthDisplay = health;
    _healthBar->Fill(FillType::Radial360, health, true);
}
