/*
 * Ties the player service to the game's sound and menus. The first component created claims the
 * instance, listens for the service's screens while it is enabled, and keeps the music paused as
 * long as one is open. The static calls of the menus reach the anchors through that instance, so
 * until it exists they get null anchors.
 */
#include "driver/CVPlusHelper.h"

#include "engine/log/Log.h"
#include "engine/platform/Window.h"
#include "framework/sounds/RVSoundManager.h"
#include "platform/PlayerService.h"

void CVPlusHelper::onCreate() {
    if (_instance) return object().destroy();
    _instance = this;
}

void CVPlusHelper::onEnable() {
    // The check for the instance keeps a second component, already on its way out, from taking
    // over the callback.
    if (!PlayerService::instance || _instance != this) return;
    PlayerService::instance->SDKOverlayActive = [this](bool isActive) { SDKActive(isActive); };
    SDKActive(PlayerService::instance->IsAnyScreenActive());  // one may have opened while the game was loading
}

void CVPlusHelper::onDisable() {
    // The callback holds a bare pointer to this component, so an empty function replaces it before
    // the component goes.
    if (PlayerService::instance && _instance == this) PlayerService::instance->SDKOverlayActive = [](bool) {};
}

void CVPlusHelper::SDKActive(bool isActive) {
    // A closing screen must not start the music while the window itself is in the background.
    if (RVSoundManager* sounds = RVSoundManager::instance()) sounds->pauseMusic(isActive || !Window::hasFocus());
    _isCVPOverlayActive = isActive;
}

void CVPlusHelper::PutBeside(SceneObject* anchor, const SceneObject& control, Vec3 distance, float scale) {
    if (!anchor) return;  // this game has no service
    // The same parent comes first, since the control's local position only means the same place
    // under it.
    anchor->setParent(control.parent());
    anchor->setLocalPosition(control.localPosition() + distance);
    anchor->setLocalScale(scale);
}

void CVPlusHelper::SetButtonsActive(bool isProfileActive, bool isInboxActive) {
    const auto name = [](bool value) { return value ? "True" : "False"; };
    logInfo("#CVPlusHelper# SetButtonsActive: Profile: {}, Inbox: {}", name(isProfileActive), name(isInboxActive));
    if (!PlayerService::instance) return;
    PlayerService::instance->SetProfileButtonActive(isProfileActive ? ProfileAnchor() : nullptr,
                                                    isInboxActive ? InboxAnchor() : nullptr);
}

SceneObject* CVPlusHelper::anchor(Ref<SceneObject> CVPlusHelper::*which, const char* name) {
    if (!_instance) return nullptr;
    Ref<SceneObject>& wanted = (*_instance).*which;
    if (!wanted) wanted = SceneObject::create(name, &_instance->object());
    return wanted.get();
}
