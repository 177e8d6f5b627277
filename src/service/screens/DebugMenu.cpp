#include "service/screens/DebugMenu.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/net/WebAddress.h"
#include "engine/platform/Device.h"
#include "engine/platform/Email.h"
#include "engine/storage/Preferences.h"
#include "service/backend/ServiceSettings.h"
#include "service/core/QuivexManager.h"
#include "service/screens/mainMenu.h"

namespace {

constexpr std::string_view DEBUG_CRASH_NATIVE = "debug_crash_native", deviceNumber = "vendor_id_number";

std::string orNone(const std::string& value) { return value.empty() ? "<none>" : value; }

// What the service itself has stored on this device; the player's games are not among it.
constexpr std::string_view ownKeys[] = {"country",
                                        "install_version",
                                        "lastPlayedDay",
                                        "rollingPlayedDay",
                                        "played_games",
                                        "utm_campaign",
                                        "referral_status",
                                        "userJourneys_seen",
                                        "experiment_variant",
                                        "has_signed_out",
                                        "credentials",
                                        "email_link",
                                        "verification_source",
                                        "allow_spam",
                                        "feedbackSent",
                                        "fcm_token_current",
                                        "fcm_token_previous",
                                        "fcm_token_uploaded_value",
                                        "fcm_token_uploaded_uuid",
                                        "fcm_token_uploaded_date",
                                        "fcm_prefix",
                                        "notification_permissions_attempt",
                                        "notification_permissions_status",
                                        "previouslyLogged",
                                        "totalGatesShown",
                                        "forceRegistration",
                                        "subscription_email",
                                        "qvxplus_read_messages",
                                        "nakama.session"};

}  // namespace

void DebugMenu::addButtonTo(HubScreen& screen) {
    if (!ServiceSettings::get().isDevelopment) return;
    RVBaseObject* button = screen.createSpriteNamed("gBtnOptions");
    constexpr float inFront = -60.0f;  // of what dims the game
    button->object().setLocalPosition(
        {screen.rightBorder() - button->w(), screen.topBorder() - button->h(), button->z() + inFront});
    onClick(*button, [] { mainMenu::Instance()->openPopup<DebugMenu>(); });
}

void DebugMenu::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Debug/Title", {.onClose = [this] { goBackHandler(); }});
    const auto add = [&](const std::string& label, std::function<void()> press) {
        auto* button = createCustomObject<UIO_TextButton>("debug");
        button->build(label, {.width = sheet.body().width, .height = 44.0f, .scroll = sheet.scroll()},
                      std::move(press));
        sheet.body().add(*button);
    };
    const int games = GamesCatalogue::GetPlayedGames();
    add(fmt::format("Crash native: {}", Preferences::getInt(DEBUG_CRASH_NATIVE) != 0 ? "Yes" : "No"),
        [this] { UiToggleCrashNative(); });
    add(fmt::format("Played games: {} (one more)", games), [=, this] { UiPlayedGamesSet(games + 1); });
    add("Played games: one less", [=, this] { UiPlayedGamesSet(games - 1); });
    for (const std::string_view placement :
         {PlayerService::PLACEMENT_MAIN_MENU_ID, PlayerService::PLACEMENT_LEVEL_END_ID})
        add(fmt::format("Placement {}", placement), [placement] { UiOnPlacementTrigger(placement); });
    add("Forget seen journeys", UiResetUserJourney);
    add("Force an interstitial", UiForceInterstitial);
    add("New device", [this] { startRoutine(*this, UiNewDevice(), WhileHidden::GoOn); });

    const CorvellNakamaManager& social = *CorvellNakamaManager::Instance();
    addText(sheet, fmt::format("User id: {}\nSocial id: {}\nSocial name: {}\nVendor id: {}",
                               orNone(SignIn::GetCurrentUserId()), orNone(social.CurrentUserId()),
                               orNone(social.CurrentUserName()), orNone(theService().GetVendorId())));
    sheet.settle();
}

void DebugMenu::goBackHandler() { theService().PopScreen(); }

void DebugMenu::UiToggleCrashNative() {
    Preferences::setInt(DEBUG_CRASH_NATIVE, Preferences::getInt(DEBUG_CRASH_NATIVE) == 0 ? 1 : 0);
    Preferences::flush();
    layOutAgain();
}

void DebugMenu::UiPlayedGamesSet(int count) {
    GamesCatalogue::SetPlayedGames(std::max(count, 0));
    layOutAgain();
}

void DebugMenu::UiOnPlacementTrigger(std::string_view placement) { theService().OnPlacement(placement); }

void DebugMenu::UiResetUserJourney() {
    Preferences::remove("userJourneys_seen");
    Preferences::flush();
}

void DebugMenu::UiForceInterstitial() {
    QuivexManager::Instance()->interstitials().ShowLocalInterstitial("local_interstitials/interstitial.html",
                                                                     {.campaignId = "mid_interstitial",
                                                                      .gamePromoted = "cvplus",
                                                                      .promoPlacement = "interstitial",
                                                                      .sub_placement = "debug_menu"},
                                                                     [] { logInfo("You clicked!"); });
}

Routine DebugMenu::UiNewDevice() {
    mainMenu::Instance()->ShowSpinningWheel(true);
    const int number = Preferences::getInt(deviceNumber);
    theService().SignOut(true, true, "new device");
    theService().LogoutMaster();
    for (const std::string_view own : ownKeys) Preferences::remove(own);
    Preferences::setInt(deviceNumber, number + 1);
    Preferences::flush();
    constexpr float secondsToRead = 3.0f;
    co_await realSeconds(secondsToRead);
    Device::quit();
}

void DebugMenu::UiViewUserDump() {
    if (++userDumpCounter < releaseViewUserDumpTaps) return;
    userDumpCounter = 0;
    openUserDump();
}

void DebugMenu::openUserDump() {
    const std::string body =
        fmt::format("Subscriber Address:    {}\r\nUser Identifier:       {}\r\nVendor Identifier:     {}\r\n",
                    SignIn::GetFirebaseUserEmail(), SignIn::GetCurrentUserId(), theService().GetVendorId());
    writeEmail(ServiceSettings::get().links.supportEmail, escapeForWeb("My User Data"), escapeForWeb(body));
}
