#include "service/screens/loadingScreen.h"

#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "framework/screens/UI_Transition_Item.h"
#include "service/core/LastErrorShown.h"
#include "service/screens/SplashVeil.h"
#include "service/screens/mainMenu.h"

void loadingScreen::createScreenArrangement() {
    if (forceUpdate) return;  // a notice has the screen for itself
    RVBaseObject* emblem = createSpriteNamed("gServiceEmblem");
    emblem->object().add<UI_Transition_Item>().SetFadeMove(0.0f, {0.0f, -20.0f}, 0.9f, splashSeconds * 0.6f);
}

void loadingScreen::onStart() {
    startTime = Time::real();
    theService().reportView("push", "main", screenName());
    startRoutine(*this, askServers(), WhileHidden::GoOn);
    startRoutine(*this, playSplash(), WhileHidden::GoOn);
}

Routine loadingScreen::askServers() {
    const auto knowsRemoteValues = [] { return theService().IsRemoteConfigCompleted(); };
    co_await until(knowsRemoteValues);
    forceUpdate =
        RemoteConfiguration::DoVersionCheck(RemoteConfiguration::GetRemoteConfigString("required_app_version"));
    if (forceUpdate) {
        layOutAgain();
        EmitEvent(ServiceEvents::loading_interrupted{
            .context = "force_update",
            .is_signed_in = SignIn::isSignedIn(),
            .last_error = LastErrorShown::get(),
            .loading_time = static_cast<float>(Time::real() - startTime),
        });
        co_return;
    }
    const auto isReady = [] { return theService().IsInit(); };
    co_await until(isReady);
    co_await signIn();
    if (!SignIn::isSignedIn()) CorvellNakamaManager::SessionAuth();
    isSettled = true;
}

Routine loadingScreen::signIn() {
    corvellPlusSystem& service = theService();
    if (!SignIn::isSignedIn()) {
        const std::string uuid = SignIn::GetUuidCloud();
        outcome = uuid.empty() ? "autologin_error_no_uuid" : "autologin_error_signed_out";
        if (uuid.empty() || SignIn::HasSignedOut()) co_return;

        outcome = "autologin_error_custom_token";
        const Task<void> token = service.GetCustomToken(uuid);
        co_await token;
        if (service.GetLastErrorCode() != AuthError::None) co_return;

        if (SignIn::isSignedIn() || SignIn::HasSignedOut()) co_return;  // he was faster
        outcome = "autologin_error_signin";
        const Task<void> signingIn = service.SigninWithCustomToken();
        co_await signingIn;
        if (service.GetLastErrorCode() != AuthError::None) co_return;
        outcome = "autologin_success";
    }
    mainMenu::Instance()->SendLoginFunnelAnalytic();
    service.announceLogin();
}

Routine loadingScreen::playSplash() {
    const auto since = [this] { return Time::real() - startTime; };
    const auto isOver = [=, this] {
        return since() >= splashSeconds && (isSettled || forceUpdate || since() >= longestSeconds);
    };
    co_await until(isOver);
    if (forceUpdate) co_return;  // the notice stays
    co_await mainMenu::Instance()->screen<SplashVeil>().fall();
    ToLandingOrHub(outcome);
}

void loadingScreen::ToLandingOrHub(std::string_view context) {
    EmitEvent(ServiceEvents::loading_completed{
        .context = std::string(context),
        .is_signed_in = SignIn::isSignedIn(),
        .loading_output = "to_hub",
        .loading_time = static_cast<float>(Time::real() - startTime),
        .pending_email = !EmailLinks::GetPendingEmailLink().empty(),
    });
    mainMenu::Instance()->ToHubScreen(false);
}
