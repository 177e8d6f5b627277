/*
 * Brings the games service up and takes it down. onCreate claims the single place, keeps the
 * object across scenes and adds the parts it needs. onStart then launches start, which waits for
 * the dependency check, does the local bookkeeping of version and played days, and goes on to
 * Firebase only if the check allows it. isChecked and isFirebaseReady record how far this has
 * come, so the service can be running without Firebase.
 */
#include "service/core/corvellPlusSystem.h"

#include <ctime>

#include "audio/AudioManager.h"
#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "service/backend/StoredKeys.h"
#include "service/core/QuivexManager.h"
#include "service/messaging/ReliableTimeManager.h"

namespace {

int dayNumber() {  // 2025001 for the first day of 2025
    // Taken from the local clock. The number grows across the turn of the year, from 2025365 to
    // 2026001, which the comparison in countPlayedDay relies on.
    const std::time_t moment = Time::now();
    const std::tm* today = std::localtime(&moment);
    constexpr int firstYear = 1900, daysPerYear = 1000;
    return (today->tm_year + firstYear) * daysPerYear + today->tm_yday + 1;
}

void setUserProperty(std::string_view name, std::string_view value) {
    FirebaseAnalyticsManager::Instance().SetUserProperty(name, value);
}

}  // namespace

corvellPlusSystem& theService() { return *corvellPlusSystem::Instance(); }
ServiceBase& serviceBase() { return theService(); }

corvellPlusSystem* corvellPlusSystem::Instance() {
    if (!theOne) theOne = Scene::find<corvellPlusSystem>();
    if (!theOne) logWarning("Unable to get instance of corvellPlusSystem. Are you booting with the sc_login scene?");
    return theOne.get();
}

void corvellPlusSystem::fields(Fields& f) { ownOptions.plainFields(f); }

void corvellPlusSystem::onCreate() {
    if (theOne) return object().destroy();  // the first one stays
    theOne = this;
    PlayerService::instance = this;
    Scene::keep(object());
    services = object().get<Backend>();
    if (!services) services = object().add<Backend>();
    object().add<ReliableTimeManager>();
    object().add<QuivexManager>();
    startSocialClient(object());
    FirebaseAnalyticsManager& analytics = FirebaseAnalyticsManager::Instance();
    // The analytics manager may outlive this object, so both questions go through a Ref that is
    // tested at each call, and they get empty answers once the service is gone.
    analytics.whoPlays = [service = Ref(this)] { return service ? service->playerFacts() : PlayerFacts{}; };
    analytics.currentScreen = [service = Ref(this)] { return service ? service->currentScreen() : ""; };
    constexpr int framesPerSecond = 60;
    Device::setTargetFrameRate(framesPerSecond);
    SetDeepLinkHandlers();
    askForReferral();
}

PlayerFacts corvellPlusSystem::playerFacts() const {
    return {.vendorId = GetVendorId(),
            .vendorIdScope = GetVendorIdScope(),
            .email = GetFirebaseUserEmail(),
            .countryCode = GetCountryCode(),
            .language = GetSystemLanguage()};
}

void corvellPlusSystem::onStart() {
    findCountry();
    startPlacements();
    startRoutine(*this, start(), WhileHidden::GoOn);
}

Routine corvellPlusSystem::start() {
    const Task<DependencyStatus> check = backend().checkDependencies();
    co_await check;
    // Set whatever the check found: IsInit waits for the check and the vendor id, not for
    // Firebase.
    isChecked = true;
    // Must come before countPlayedDay, which writes lastPlayedDay: by that key
    // rememberInstallVersion tells an old player from a new one. The other way round, a new
    // player's first start would be written down as "0.0.0".
    rememberInstallVersion();
    countPlayedDay();
    if (check.hasSucceeded() && check.value() == DependencyStatus::Available)
        initialiseFirebase();
    else
        logError("Could not resolve all Firebase dependencies: UnavailableOther");
}

void corvellPlusSystem::initialiseFirebase() {
    backend().crashReports->reportUncaughtAsFatal(true);
    followAccounts();
    get_cvid().onEnd(*this, [this](const Task<void>& identity) {
        if (!identity.hasSucceeded()) logWarning("the device has no vendor id: {}", identity.failure().message);
        // Runs after a failure too, so that a missing id doesn't hold up the queue.
        ProcessQueuedDeepLinks();  // some wait for it
    });
    backend().events->setUserProperty("is_dev", "0");
    startRoutine(*this, StartFetch(), WhileHidden::GoOn);
    FirebaseAnalyticsManager::Instance().OnFirebaseInitialize(backend());
    OnFirebaseInitialize.raise();
    isFirebaseReady = true;
    SetUtmCampaign();
    // The queue is worked off here as well as in the handler above, since the vendor id may come
    // before or after this point.
    ProcessQueuedDeepLinks();
}

void corvellPlusSystem::onDestroy() {
    // An empty handler takes the place of the old one, so that a later account change doesn't
    // reach an object that is gone.
    if (services) services->accounts->onChange = [] {};
    // The pointer may belong to another object, such as the one that a duplicate gave way to; then
    // it is left alone.
    if (PlayerService::instance == this) PlayerService::instance = nullptr;
}

void corvellPlusSystem::rememberInstallVersion() {
    if (!Preferences::has(storedKeys.installVersion)) {
        // Whoever has played before came with a version that did not write this down.
        Preferences::setText(storedKeys.installVersion,
                             Preferences::has(storedKeys.lastPlayedDay) ? "0.0.0" : Device::version());
        Preferences::flush();
    }
    setUserProperty(storedKeys.installVersion, Preferences::getText(storedKeys.installVersion));
}

void corvellPlusSystem::countPlayedDay() {
    const int today = dayNumber();
    // Counts days, not a streak: with 2025010 stored, a start on 2025013 adds 1, and a second
    // start that day adds nothing. With the clock set back, nothing is added until it passes the
    // stored day.
    if (Preferences::getInt(storedKeys.lastPlayedDay) < today) {
        Preferences::setInt(storedKeys.lastPlayedDay, today);
        Preferences::setInt(storedKeys.rollingPlayedDay, GetRollingPlayedDay() + 1);
        Preferences::flush();
    }
    setUserProperty(storedKeys.rollingPlayedDay, std::to_string(GetRollingPlayedDay()));
}

int corvellPlusSystem::GetRollingPlayedDay() { return Preferences::getInt(storedKeys.rollingPlayedDay); }

void corvellPlusSystem::SetProfileButtonActive(SceneObject* profileAnchor, SceneObject* inboxAnchor) {
    ScreenStack::SetProfileButtonActive(profileAnchor, inboxAnchor);
    // The inbox anchor alone decides this; the profile anchor has no say.
    setCalm(inboxAnchor != nullptr);  // on the menus
}

std::string corvellPlusSystem::GetGameName() { return theService().GameName(); }

void corvellPlusSystem::MuteAudio() {
    if (AudioManager* audio = AudioManager::Instance()) audio->SetAudioEnabled(false);
}
void corvellPlusSystem::UnmuteAudio() {
    if (AudioManager* audio = AudioManager::Instance()) audio->SetAudioEnabled(true);
}
