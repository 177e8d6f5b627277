/*
 * Shows the loading screen on creation and from then on leads between the service's screens and
 * the game. Every way to the game ends in MyToHubScreen, at once or after the veil has fallen; it
 * closes the screens and loads the first game scene if none has been loaded yet. The flag
 * hasGameBegun, set when such a scene is loaded, also holds back the links of e-mails, which are
 * looked for in each step.
 */
#include "service/screens/mainMenu.h"

#include "audio/SoundTable.h"
#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "framework/screens/GameHooks.h"
#include "service/backend/StoredKeys.h"
#include "service/core/LastErrorShown.h"
#include "service/core/QuivexManager.h"
#include "service/screens/InboxNotification.h"
#include "service/screens/InboxPopupScreen.h"
#include "service/screens/SpinningWheel.h"
#include "service/screens/SplashVeil.h"
#include "service/screens/WebPanel.h"
#include "service/screens/account/landingScreen.h"
#include "service/screens/account/screenProfile.h"
#include "service/screens/account/verificationScreen.h"
#include "service/screens/loadingScreen.h"
#include "service/sounds/CVPlusAudioCues.h"

namespace {

constexpr int firstGameScene = 1;

}  // namespace

mainMenu* mainMenu::Instance() {
    // onCreate sets theOne; a call that comes earlier searches the scene instead.
    if (!theOne) theOne = Scene::find<mainMenu>();
    return theOne.get();
}

void mainMenu::onCreate() {
    // Both pointers are set before the loading screen is shown, because its routines ask for
    // Instance().
    theOne = this;
    ServiceHub::instance = this;
    FirebaseAnalyticsManager::Instance().selectedObject = HubScreen::pressedControl;
    CVPlusAudioCues::place = object();
    m_total_forced_gates_shown = Preferences::getInt(storedKeys.totalGatesShown);
    screen<loadingScreen>().show();
    screen<InboxPopupScreen>();  // from now on posts can open it
    showWebPagesAsPanels();
    // The callback can outlive this object, so it holds a Ref and does nothing once that is empty.
    // Scenes below firstGameScene do not count as the game.
    Scene::onLoaded([hub = Ref(this)](int number) {
        if (!hub || number < firstGameScene || hub->hasGameBegun) return;
        logInfo("Scenes: the game has begun");
        hub->hasGameBegun = true;
    });
}

void mainMenu::onDestroy() {
    // Another instance may have registered since, and its pointer must stay.
    if (ServiceHub::instance == this) ServiceHub::instance = nullptr;
}

bool mainMenu::IsPortrait() { return Device::height() > Device::width(); }

// to the game

void mainMenu::ToHubScreen(bool doFadeIn) {
    // While the veil falls, further calls are ignored, or the screens would be reset twice.
    if (isLeaving) return;
    if (doFadeIn) {
        isLeaving = true;
        startRoutine(*this, fadeToHub());
    } else {
        MyToHubScreen();
    }
    SetAudioMixCVPlus();
}

Routine mainMenu::fadeToHub() {
    co_await screen<SplashVeil>().fall();
    MyToHubScreen();
}

void mainMenu::MyToHubScreen() {
    const corvellPlusSystem& service = theService();
    if (!service.IsRegistrationApp() && !service.GameName().empty()) GamesCatalogue::WriteInstalled(service.GameName());
    if (SignIn::isSignedIn()) {
        Preferences::setInt(storedKeys.previouslyLogged, 1);
        FirebaseAnalyticsManager::Instance().SetUserProperty(storedKeys.previouslyLogged, "1");
    }
    // This object stays in use after the game has begun, so the next way out with a fade must be
    // open again.
    isLeaving = false;
    ResetScreens();
    // If the game runs already, closing the screens is enough to return to it; loading the scene
    // would start it over.
    if (!hasGameBegun) Scene::load(firstGameScene);
}

void mainMenu::ResetScreens() {
    theService().ResetScreens();
    // The loading screen was shown with show() and the veil came with fall(), neither through
    // PushScreen, so they are hidden one by one.
    screen<SplashVeil>().hide();
    screen<loadingScreen>().hide();
    SetAudioMixGame();
}

void mainMenu::SetAudioMixGame() {
    if (!SoundTable::instance().useMix("game"))
        logError("AUDIO ERROR: Trying to set GAME mix snapshot where there is none provided");
}
void mainMenu::SetAudioMixCVPlus() {
    if (!SoundTable::instance().useMix("service"))
        logError("AUDIO ERROR: Trying to set CVPlus mix snapshot where there is none provided");
}

void mainMenu::ShowSpinningWheel(bool show) {
    if (show)
        screen<SpinningWheel>().show();
    else
        screen<SpinningWheel>().hide();
}

bool mainMenu::IsSpinningWheelActive() { return screen<SpinningWheel>().isShown(); }

void mainMenu::openAccount() {
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_profile");
    SignIn::isSignedIn() ? open<screenProfile>() : open<landingScreen>();
}

// The link of an e-mail can start the game, or come long after the screen that follows it was closed.
void mainMenu::openForEmailLink() {
    corvellPlusSystem& service = theService();
    // Returning here leaves the link as it is, so one that came too early is looked at again in
    // the next step.
    if (!service.IsEmailLink() || !hasGameBegun || !gameHooks().isLoaded() || service.isOver()) return;
    if (screen<verificationScreen>().isShown()) return;  // it takes the link
    // A link is of use only to a player who is not signed in and whose address is still kept as
    // pending.
    const bool isAwaited = !EmailLinks::GetPendingEmailLink().empty() && !SignIn::isSignedIn();
    if (isAwaited) {
        service.SetFromLoading(1);
        return open<verificationScreen>();
    }
    service.ResetEmailLink();  // or it would spoil his next way in
    // A player who is signed in loses nothing by the link, so it is dropped without a notice.
    if (!SignIn::isSignedIn()) showLinkIsOver();
}

void mainMenu::showLinkIsOver() {
    LastErrorShown::setTerm("Account/LinkIsOverBody");
    // The message box does not close by itself, so each answer has to see to it: this one clears
    // the service's screens before the login, the other calls closeNotice().
    const auto logIn = [] {
        theService().ResetScreens();
        SignIn::ShowLogin();
    };
    Instance()->showNotice({.title = Translation::GetTranslation("Account/LinkIsOverTitle"),
                            .text = Translation::GetTranslation("Account/LinkIsOverBody"),
                            .ok = Translation::GetTranslation("Account/LogIn"),
                            .cancel = Translation::GetTranslation("Account/Cancel"),
                            .onOk = logIn,
                            .onCancel = [] { Instance()->closeNotice(); },
                            .type = "error",
                            .context = "email_link_over"});
}

void mainMenu::openInbox() {
    // The number of unread posts becomes part of the name: with three, goto_inbox_rib(3).
    ServiceAnalytics::SendInteractionAnalyticsButton(
        fmt::format("goto_inbox_rib({})", QuivexManager::Instance()->UnreadCount()));
    theService().ShowRichInbox();
}

void mainMenu::setInboxButton(SceneObject* anchor, bool hasShadow) {
    // The unread mark is built only if setAnchor hands back a button to put it on.
    if (RVBaseObject* button = inboxButton.setAnchor(anchor, hasShadow))
        button->uiScreen()->createCustomObject<InboxNotification>("unread")->build(*button);
}

void mainMenu::SendLoginFunnelAnalytic() const {
    // The counters are sent as they stand and are not set back, so a later event includes what an
    // earlier one has reported.
    EmitEvent(ServiceEvents::total_login_funnel{
        .has_been_previously_logged = ServiceAnalytics::HasBeenPrevioslyLogged(),
        .is_automatic_login = m_is_automatic_login,
        .is_login_success = m_is_login_succeed,
        .login_attempts = m_numberOfLoginAttempts,
        .number_of_confirmations_attempts = m_numberOfConfirmationsAttempts,
        .number_of_privacy_clicks = m_numberOfPrivacyClicks,
        .number_of_signup_success = m_numberOfSignUpSuccess,
        .number_of_terms_clicks = m_numberOfTermsClicks,
        .signup_attempts = m_numberOfSignupAttempts,
    });
}
