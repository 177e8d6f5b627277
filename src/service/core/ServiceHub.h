// What the service's rules ask of its screens, which lie above them.
#pragma once

#include <functional>
#include <string>
#include <string_view>

class SceneObject;

// A full screen or a pop-up, as the stack of open ones sees it. The screens live as long as the service does.
class ServiceScreen {
public:
    virtual ~ServiceScreen() = default;

    virtual void show() = 0;
    virtual void hide() = 0;
    virtual void comeForward() {}  // in front of all that are shown
    virtual bool isShown() const = 0;
    virtual std::string screenName() const = 0;        // "loginScreen_portrait"
    virtual bool isLastWord() const { return false; }  // the player can't go on: nothing opens over it, nor closes it
};

// A message with one or two buttons. It stays until one of its actions closes it (ScreenStack::PopScreen).
struct Notice {
    std::string title, text, ok;
    std::string cancel = {};  // none: no such button
    std::function<void()> onOk = {}, onCancel = {};
    std::string_view type = "notice";  // or "input" (the player decides), or "error"
    std::string_view context = {};     // for analytics: "logout_confirm"
    bool backKeyCancels = true;        // off where the player must take what is offered
    bool isLastWord = false;           // and what is offered leads out of the game
};

class ServiceHub {
public:
    virtual ~ServiceHub() = default;

    virtual void showNotice(const Notice& notice) = 0;
    virtual void closeNotice() = 0;      // whatever it says
    virtual void playErrorBanner() = 0;  // goes by itself

    enum class RegisterPanel { Login, SignUp };
    virtual void showRegisterScreen(RegisterPanel panel) = 0;
    virtual void showFeedbackForm() = 0;
    virtual void ToUserJourneyScreen1() = 0;      // its quiz
    virtual void ToUserJourneyScreenStats() = 0;  // the player's numbers

    // The service's two buttons on the game's menus, each a child of its anchor. One that is there stays as it is, and
    // goes without an anchor.
    virtual void setProfileButton(SceneObject* anchor, bool hasShadow) = 0;
    virtual void setInboxButton(SceneObject* anchor, bool hasShadow) = 0;

    inline static ServiceHub* instance = nullptr;  // none in tests without screens
};
