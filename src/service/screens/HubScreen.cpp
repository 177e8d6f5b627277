#include "service/screens/HubScreen.h"

#include "framework/screens/UI_Transition_Item.h"
#include "service/screens/ServiceOverlay.h"

void HubScreen::init(RVCoreSystem* parentSystem) { RVUIScreenBase::init(parentSystem); }

void HubScreen::show() {
    if (isOpen) return;
    isOpen = true;
    object().setActive(true);
    ServiceOverlay::instance()->raise(*this);
    whenShown();
    if (!isOpen) return;  // it found nothing to show
    openScreen();
    UI_Transition_Item::Trigger(object(), eTriggerType::intro);
}

void HubScreen::hide() {
    if (!isOpen) return;
    isOpen = false;
    ServiceOverlay::instance()->drop(*this);
    closeScreen();
    object().setActive(false);
    whenHidden();
}

void HubScreen::layOutAgain() {
    closeScreen();
    openScreen();
}

std::string_view HubScreen::screenName() const {
    fullName = screenKey + (isPortrait() ? "_portrait" : "_landscape");
    return fullName;
}
