/*
 * Runs two routines side by side. askServers waits for the remote configuration, checks the
 * version and signs the player in; playSplash watches requiredVersion, forceUpdate and isSettled
 * to decide when the veil may fall and the game may begin. Both go on while the screen is hidden,
 * so late answers still count after the player has left it.
 */
#include "service/screens/loadingScreen.h"

#include <utility>

#include "engine/time/Time.h"
#include "framework/screens/UI_Transition_Item.h"
#include "service/core/LastErrorShown.h"
#include "service/screens/SplashVeil.h"
#include "service/screens/mainMenu.h"

namespace {

// What this device can say of signing in by itself, before any server answers.
std::string_view knownOutcome() {
    if (SignIn::isSignedIn()) return "";
    if (SignIn::GetUuidCloud().empty()) return "autologin_error_no_uuid";
    return SignIn::HasSignedOut() ? "autologin_error_signed_out" : "autologin_error_custom_token";
}

}  // namespace

void loadingScreen::createScreenArrangement() {
    if (forceUpdate) return;  // a notice has the screen for itself
    RVBaseObject* emblem = createSpriteNamed("gServiceEmblem");
    emblem->object().add<UI_Transition_Item>().SetFadeMove(0.0f, {0.0f, -20.0f}, 0.9f, splashSeconds * 0.6f);
}

void loadingScreen::onStart() {
    startTime = Time::real();
    // Set before the routines start, for playSplash may pass it on before signIn() has run.
    outcome = knownOutcome();
    theService().reportView("push", "main", screenName());
    startRoutine(*this, askServers(), WhileHidden::GoOn);
    startRoutine(*this, playSplash(), WhileHidden::GoOn);
}

double loadingScreen::secondsShown() const { return Time::real() - startTime; }

Routine loadingScreen::askServers() {
    const auto hasAnswer = [] { return theService().IsRemoteConfigCompleted(); };
    const auto isDue = [=, this] { return hasAnswer() || secondsShown() >= longestSeconds; };
    co_await until(isDue);
    // After 0.8 seconds without an answer this checks what the configuration holds by then, which
    // lets playSplash go on. The check is repeated once the answer is there.
    checkVersion();
    co_await until(hasAnswer);
    const auto mayInterrupt = [] { return theService().mayInterrupt(); };
    if (mayInterrupt()) checkVersion();
    if (forceUpdate) co_return;
    const auto isReady = [] { return theService().IsInit(); };
    co_await until(isReady);
    co_await signIn();
    if (!SignIn::isSignedIn()) CorvellNakamaManager::SessionAuth();
    // Lets playSplash leave before longestSeconds.
    isSettled = true;
    co_await until(mayInterrupt);
    checkVersion();
}

void loadingScreen::checkVersion() {
    const std::string required = RemoteConfiguration::GetRemoteConfigString("required_app_version");
    // An empty optional equals no string, not even an empty one, so the first call always gets
    // past this line. Later calls do so only when the required version has changed.
    if (requiredVersion == required) return;
    requiredVersion = required;
    const bool wasForced = std::exchange(forceUpdate, RemoteConfiguration::DoVersionCheck(required));
    if (wasForced && !forceUpdate) mainMenu::Instance()->closeNotice();
    // The arrangement depends on forceUpdate, so it is made again only when that has changed.
    if (wasForced != forceUpdate && isShown()) layOutAgain();
    if (!forceUpdate) return;
    EmitEvent(ServiceEvents::loading_interrupted{
        .context = "force_update",
        .is_signed_in = SignIn::isSignedIn(),
        .last_error = LastErrorShown::get(),
        .loading_time = static_cast<float>(secondsShown()),
    });
}

Routine loadingScreen::signIn() {
    corvellPlusSystem& service = theService();
    outcome = knownOutcome();
    if (!SignIn::isSignedIn()) {
        const std::string uuid = SignIn::GetUuidCloud();
        if (uuid.empty() || SignIn::HasSignedOut()) co_return;
        const Task<void> token = service.GetCustomToken(uuid);
        co_await token;
        if (service.GetLastErrorCode() != AuthError::None) co_return;

        if (SignIn::isSignedIn() || SignIn::HasSignedOut()) co_return;  // he was faster
        // Set before the wait, so that a failure leaves the right outcome behind.
        outcome = "autologin_error_signin";
        const Task<void> signingIn = service.SigninWithCustomToken();
        co_await signingIn;
        if (service.GetLastErrorCode() != AuthError::None) co_return;
        outcome = "autologin_success";
    }
    // Reached by a player who was signed in already as well as by one who is now; every failure
    // has returned before.
    mainMenu::Instance()->SendLoginFunnelAnalytic();
    service.announceLogin();
}

Routine loadingScreen::playSplash() {
    const auto mayGoOn = [this] {
        // Settled after 0.3 seconds, the splash still lasts 0.5; settled after 0.6, it ends then;
        // otherwise it ends at 0.8, provided that a version was checked and no update is forced.
        if (secondsShown() < splashSeconds || !requiredVersion || forceUpdate) return false;
        return isSettled || secondsShown() >= longestSeconds;
    };
    SplashVeil& veil = mainMenu::Instance()->screen<SplashVeil>();
    // A forced update can turn up while the veil falls. Then the veil is taken away and the wait
    // begins again, until a later check lifts the demand.
    do {
        co_await until(mayGoOn);
        co_await veil.fall();
        if (forceUpdate) veil.hide();  // the answer came meanwhile
    } while (forceUpdate);
    ToLandingOrHub(outcome);
}

void loadingScreen::ToLandingOrHub(std::string_view context) {
    EmitEvent(ServiceEvents::loading_completed{
        .context = std::string(context),
        .is_signed_in = SignIn::isSignedIn(),
        .loading_output = "to_hub",
        .loading_time = static_cast<float>(secondsShown()),
        .pending_email = !EmailLinks::GetPendingEmailLink().empty(),
    });
    mainMenu::Instance()->ToHubScreen(false);
}
