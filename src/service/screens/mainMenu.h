// The way to every screen of the service, and from there to the game. It holds the screens, each made when it is needed
// first, and what they share: the spinner, the veil, the mix of sounds, and the counters of how players sign in.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "service/core/ServiceHub.h"
#include "service/core/corvellPlusSystem.h"
#include "service/screens/HubScreen.h"
#include "service/screens/ServiceButton.h"
#include "service/screens/ServiceOverlay.h"

class mainMenu : public Component, public ServiceHub {
public:
    static mainMenu* Instance();

    // A screen is a class with a `key`, which is its name in events: screen<loginScreen>().
    template <class Screen>
    Screen& screen();
    template <class Screen>
    void open(std::string_view screen_name = "") {
        theService().PushScreen(screen<Screen>(), false, screen_name);
    }
    template <class Popup>
    void openPopup(std::string_view screen_name = "") {
        theService().PushScreen(screen<Popup>(), true, screen_name);
    }

    static bool IsLandscape() { return !IsPortrait(); }
    static bool IsPortrait();

    void openAccount();  // or the way to one
    static void openInbox();
    static void showLinkIsOver();  // the link of an e-mail that signs nobody in any more

    // to the game: closes all screens of the service, and loads the game if it has not begun yet
    void ToHubScreen(bool doFadeIn);
    void ResetScreens();

    void ShowSpinningWheel(bool show);
    bool IsSpinningWheelActive();

    // Two mixes of sounds: under the service's screens the game is quieter, but there.
    static void SetAudioMixGame();
    static void SetAudioMixCVPlus();

    // How the player came to his account, since the game started.
    void SendLoginFunnelAnalytic() const;
    bool m_is_login_succeed = true, m_is_automatic_login = true;
    int m_numberOfLoginAttempts = 0, m_numberOfSignupAttempts = 0, m_numberOfSignUpSuccess = 0,
        m_numberOfResetPswdAttempts = 0, m_numberOfConfirmationsAttempts = 0, m_numberOfPrivacyClicks = 0,
        m_numberOfTermsClicks = 0, m_total_forced_gates_shown = 0;

    // what the rules ask for
    void showNotice(const Notice& notice) override;
    void closeNotice() override;
    void playErrorBanner() override;
    void showRegisterScreen(RegisterPanel panel) override;
    void showFeedbackForm() override;
    void ToUserJourneyScreen1() override;
    void ToUserJourneyScreenStats() override;
    void setProfileButton(SceneObject* anchor, bool hasShadow) override { profileButton.setAnchor(anchor, hasShadow); }
    void setInboxButton(SceneObject* anchor, bool hasShadow) override;

    void onCreate() override;
    void onStep() override { openForEmailLink(); }
    void onDestroy() override;

private:
    void openForEmailLink();
    Routine fadeToHub();
    void MyToHubScreen();

    inline static Ref<mainMenu> theOne;

    std::map<std::string_view, Ref<HubScreen>> screens;
    ServiceButton profileButton{"gServiceProfile", [this] { openAccount(); }}, inboxButton{"gServiceInbox", openInbox};
    bool hasGameBegun = false;  // the game has begun
    bool isLeaving = false;
};

template <class Screen>
Screen& mainMenu::screen() {
    Ref<HubScreen>& known = screens[Screen::key];
    if (!known) known = ServiceOverlay::instance()->addUIScreen<Screen>(Screen::key);
    return static_cast<Screen&>(*known);
}
