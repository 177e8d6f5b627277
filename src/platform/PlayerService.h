// The player's account, friends and messages. Two buttons on our menus lead there, and its own screens lie over the
// game. src/service/ is one; the game plays without it as well.
#pragma once

#include <functional>
#include <string>
#include <string_view>

class SceneObject;

class PlayerService {
public:
    virtual ~PlayerService() = default;

    // Where the player is: the service may have something to show there, and says whether it does.
    static constexpr std::string_view PLACEMENT_MAIN_MENU_ID = "MainMenu", PLACEMENT_LEVEL_END_ID = "LevelEnd";
    virtual bool OnPlacement(std::string_view placement) = 0;
    virtual int AddPlayedGames() = 0;  // returns how many there are now

    // What the company decides from afar, by its key. Empty without a service, for an unknown key, and until the first
    // answer has come; from then on it is known at every start, and a newer answer holds from the next one that asks.
    static std::string remoteValue(std::string_view key) { return instance ? instance->valueFromAfar(key) : ""; }

    // Its buttons are children of these objects, which lie on a screen; none takes a button away.
    virtual void SetProfileButtonActive(SceneObject* profileAnchor, SceneObject* inboxAnchor) = 0;

    // Tells us when its screens come and go.
    std::function<void(bool isActive)> SDKOverlayActive = [](bool) {};
    virtual bool IsAnyScreenActive() const { return false; }  // whether one is there now

    inline static PlayerService* instance = nullptr;  // whoever is one names itself before the first scene

private:
    virtual std::string valueFromAfar(std::string_view) const { return {}; }
};
