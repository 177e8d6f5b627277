// The game's side of the player's account: where the service's two buttons stand, and what the game does while the
// service's own screens lie over it. There is one, in the first scene.
#pragma once

#include "engine/scene/SceneObject.h"

class CVPlusHelper : public Component {
public:
    // The menus put the anchors where the buttons shall stand, and then say which they want.
    static void PutBeside(SceneObject* anchor, const SceneObject& control, Vec3 distance, float scale = 1.0f);
    static void SetButtonsActive(bool isProfileActive, bool isInboxActive);
    static bool IsCVPOverlayActive() { return _instance && _instance->_isCVPOverlayActive; }

    static SceneObject* ProfileAnchor() { return anchor(&CVPlusHelper::_profileAnchor, "ProfileAnchor"); }
    static SceneObject* InboxAnchor() { return anchor(&CVPlusHelper::_inboxAnchor, "InboxAnchor"); }

    void SDKActive(bool isActive);  // pauses the music

    void onCreate() override;
    void onEnable() override;
    void onDisable() override;

private:
    static SceneObject* anchor(Ref<SceneObject> CVPlusHelper::*which, const char* name);

    inline static Ref<CVPlusHelper> _instance;

    Ref<SceneObject> _profileAnchor, _inboxAnchor;  // they go with the menu that they were put on
    bool _isCVPOverlayActive = false;
};
