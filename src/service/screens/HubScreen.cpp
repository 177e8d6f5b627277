#include "service/screens/HubScreen.h"

#include <algorithm>

#include "framework/screens/GameHooks.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/widgets/UIO_Toggle.h"
#include "service/screens/ServiceOverlay.h"
#include "service/sounds/CVPlusAudioCues.h"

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

bool HubScreen::handleUp(int finger, Vec3 position) {
    const auto isPressed = [finger](const auto& entry) {
        return entry.second->currentPhase == interactionPhase::down && entry.second->touchID == finger;
    };
    if (const auto found = std::ranges::find_if(_interactions, isPressed); found != _interactions.end())
        if (const RVBaseObject* control = found->second->parentObj.get()) {
            const std::string& name = control->object().name();  // "customObj_login"
            pressed = name.substr(name.find('_') + 1);
        }
    return RVUIScreenBase::handleUp(finger, position);
}

void HubScreen::playClick(const SfxItem& sound, const RVBaseObject* control) {
    if (sound.name.empty() || !CVPlusAudioCues::Instance()) return;
    if (dynamic_cast<const UIO_Toggle*>(control))
        CVPlusAudioCues::PlayButtonToggle();
    else if (sound.name == gameHooks().negativeSound().name)
        CVPlusAudioCues::PlayButtonCloseBackCancelNo();
    else
        CVPlusAudioCues::PlayButtonGeneric();
}

void HubScreen::layOutAgain() {
    closeScreen();
    openScreen();
}

std::string_view HubScreen::screenName() const {
    fullName = screenKey + (isPortrait() ? "_portrait" : "_landscape");
    return fullName;
}
