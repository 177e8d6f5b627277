// Which screens of the service are open over the game: full screens, of which only the last is seen, and pop-ups, which
// all are, over the full ones. While any is open, or the inbox or a page of the web, the game stands still.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/time/Time.h"
#include "service/core/ServiceHub.h"

class SceneObject;

class ScreenStack {
public:
    void PushScreen(ServiceScreen& screen, bool isPopup, std::string_view screen_name = "",
                    std::string_view direction = "push");
    void PopScreen();                           // the last pop-up; without one, the last full screen
    void ReplaceScreen(ServiceScreen& screen);  // for hosts
    void DestroyScreen(ServiceScreen& screen);  // wherever it lies; full screens stay while there are pop-ups
    void ResetScreens();

    bool isOver() const;  // a screen has the last word: no other opens any more

    ServiceScreen* PeekScreen() const;
    bool IsLastScreen() const { return CountScreen() + CountPopup() == 1; }
    bool IsAnyScreenActive() const;
    std::string currentScreen() const;  // for events: "loginscreen"; empty: the game's own
    int CountScreen() const { return static_cast<int>(mainScreenStack.size()); }
    int CountPopup() const { return static_cast<int>(popupStack.size()); }

    // What lies over the game without a place in the stacks says when it comes and goes.
    void viewOpened();
    void viewClosed();

    // An event of its own for each view that opens. Stacked screens do it by themselves.
    void reportView(std::string_view direction, std::string_view screen_class, std::string_view screen_name);

    // The service's two buttons on the game's menus: at an anchor, or none.
    void SetProfileButtonActive(SceneObject* profileAnchor, SceneObject* inboxAnchor,
                                std::optional<bool> shadow = std::nullopt,
                                std::optional<bool> shadowProfile = std::nullopt,
                                std::optional<bool> shadowInbox = std::nullopt);

protected:
    ~ScreenStack() = default;
    virtual void tellGame(bool isOverlayActive) = 0;

private:
    using Stack = std::vector<ServiceScreen*>;

    void settle();  // after something has closed

    Stack mainScreenStack, popupStack;
    int otherViews = 0;
    std::string last_screen_class, last_screen_name;
    TimeScaleFactor gameSpeed{"service"};
};
