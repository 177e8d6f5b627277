/*
 * Builds a sheet of test buttons whose labels show the state of preferences, sign-in and social
 * account, and whose presses change that state or look it up. Labels are read only while the sheet
 * is built, so a handler that changes what one shows calls layOutAgain() afterwards. Two longer
 * actions run as routines and write on their own buttons what they are doing. Apart from the
 * sheet, a counter of taps leads to an e-mail with the player's identifiers.
 */
#include "service/screens/DebugMenu.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/net/WebAddress.h"
#include "engine/platform/Device.h"
#include "engine/platform/Email.h"
#include "engine/resources/Xml.h"
#include "engine/storage/Preferences.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/core/QuivexManager.h"
#include "service/screens/mainMenu.h"

namespace {

// The game only writes them, for whoever looks into the device's preferences.
constexpr std::string_view DEBUG_CRASH_NATIVE = "debug_crash_native", deviceNumber = "vendor_id_number";
constexpr const char* interstitialLabel = "Force an interstitial";

std::string orNone(const std::string& value) { return value.empty() ? "<none>" : value; }

// A page of the social server's console; none without a server.
std::string consolePage(std::string_view page) {
    // The page brings its own separator: "/u1/profile" ends in "/#/accounts/u1/profile", and
    // "?filter=u1" in "/#/accounts?filter=u1".
    const std::optional<WebAddress> server = WebAddress::parse(ServiceSettings::get().social.address);
    return server ? fmt::format("{}://{}:{}/#/accounts{}", server->scheme, server->host, server->port, page) : "";
}

}  // namespace

void DebugMenu::addButtonTo(HubScreen& screen) {
    if (!ServiceSettings::get().isDevelopment) return;
    RVBaseObject* button = screen.createSpriteNamed("gBtnOptions");
    // A screen's cameras stand at negative z and look towards positive z, so a negative offset
    // brings the button nearer to them.
    constexpr float inFront = -60.0f;  // of what dims the game, and later
    constexpr int afterDimming = 4600;
    if (auto* picture = button->object().getBelow<MeshRenderer>()) picture->ownMaterial().setQueue(afterDimming);
    button->object().setLocalPosition(
        {screen.rightBorder() - button->w(), screen.topBorder() - button->h(), button->lz() + inFront});
    onClick(*button, [] { mainMenu::Instance()->openPopup<DebugMenu>(); });
}

void DebugMenu::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet("Debug/Title", {.onClose = [this] { goBackHandler(); }});
    const float whole = sheet.body().width, half = UIO_Column::halfOf(whole);
    const auto create = [&](const std::string& label, float buttonWidth, std::function<void()> press) {
        auto* button = createCustomObject<UIO_TextButton>("debug");
        button->build(label, {.width = buttonWidth, .height = 50.0f, .scroll = sheet.scroll()}, std::move(press));
        return button;
    };
    const auto add = [&](const std::string& label, std::function<void()> press) {
        sheet.body().add(*create(label, whole, std::move(press)));
    };
    // The press keeps only a view of the name, so the text behind it must outlive the button.
    const auto placement = [&](std::string_view name) {
        return create(fmt::format("Placement {}", name), half, [name] { UiOnPlacementTrigger(name); });
    };

    add(fmt::format("Crash native: {}", Preferences::getInt(DEBUG_CRASH_NATIVE) != 0 ? "Yes" : "No"),
        [this] { UiToggleCrashNative(); });
    // The presses below capture this count as it is now: at 5 they set 6 and 4. The layout that
    // follows each press gives them their next numbers.
    const int games = GamesCatalogue::GetPlayedGames();
    sheet.body().addRow(
        {create(fmt::format("{} games, one more", games), half, [=, this] { UiPlayedGamesSet(games + 1); }),
         create("One less", half, [=, this] { UiPlayedGamesSet(games - 1); })},
        {});
    sheet.body().addRow(
        {placement(PlayerService::PLACEMENT_MAIN_MENU_ID), placement(PlayerService::PLACEMENT_LEVEL_END_ID)}, {});
    add("Forget seen journeys", UiResetUserJourney);

    const CorvellNakamaManager& social = *CorvellNakamaManager::Instance();
    add("User id: " + orNone(SignIn::GetCurrentUserId()), [this] { layOutAgain(); });
    add("Social id: " + orNone(social.CurrentUserId()), [this] { UiRefreshNakamaIdInfo(); });
    add("Social name: " + orNone(social.CurrentUserName()), [this] { UiRefreshNakamaUserInfo(); });
    add("Vendor id: " + orNone(theService().GetVendorId()), [this] { UiRefreshVendorIdInfo(); });
    // This button and the next are kept in members because their routines rename them after the
    // layout is done.
    interstitial =
        create(interstitialLabel, half, [this] { startRoutine(*this, UiForceInterstitial(), WhileHidden::GoOn); });
    newDevice = create("New device", half, [this] { askForNewDevice(); });
    sheet.body().addRow({interstitial.get(), newDevice.get()}, {});
    sheet.settle();
}

void DebugMenu::goBackHandler() { dismiss(); }

void DebugMenu::UiToggleCrashNative() {
    // Any value other than 0 counts as on, and turns to 0.
    Preferences::setInt(DEBUG_CRASH_NATIVE, Preferences::getInt(DEBUG_CRASH_NATIVE) == 0 ? 1 : 0);
    Preferences::flush();
    layOutAgain();
}

void DebugMenu::UiPlayedGamesSet(int count) {
    // "One less" at 0 games asks for -1, which is stored as 0.
    GamesCatalogue::SetPlayedGames(std::max(count, 0));
    layOutAgain();
}

void DebugMenu::UiOnPlacementTrigger(std::string_view placement) { theService().OnPlacement(placement); }

void DebugMenu::UiResetUserJourney() {
    Preferences::remove(storedKeys.journeysSeen);
    Preferences::flush();
}

void DebugMenu::UiRefreshNakamaIdInfo() {
    const std::string id = CorvellNakamaManager::Instance()->CurrentUserId();
    // Without an id no page is opened, but the sheet is still built anew, so that a sign-in since
    // the last layout shows.
    if (!id.empty()) Device::openLink(consolePage("/" + escapeForWeb(id) + "/profile"));
    layOutAgain();
}

void DebugMenu::UiRefreshNakamaUserInfo() {
    const std::string name = CorvellNakamaManager::Instance()->CurrentUserName();
    // A name may hold spaces or an ampersand, which would cut the query short if it were not
    // escaped.
    if (!name.empty()) Device::openLink(consolePage("?filter=" + escapeForWeb(name) + "&filter_type=0&cursor="));
    layOutAgain();
}

// Sends a friend request from one trial player to the other. With the setting "a,b", player "a"
// asks "b" and player "b" asks "a"; anybody else only gets a new layout. The answer is merely
// logged, and the layout does not wait for it.
void DebugMenu::UiRefreshVendorIdInfo() {
    const std::string own = CorvellNakamaManager::Instance()->CurrentUserId();
    std::string_view rest = ServiceSettings::get().social.trialPlayers;
    const std::string one(takeUpTo(',', rest)), other(takeUpTo(',', rest));
    // A player who is not signed in has an empty id, which would match an empty entry of the
    // setting.
    if (!own.empty() && (own == one || own == other))
        theService().SendFriendRequest(
            own == one ? other : one, [] { logInfo("Completed friend request sending"); },
            [](const std::string& reason) { logError("{}", reason); });
    layOutAgain();
}

// Runs from a press on its own button, so the button exists at the start. It is disabled until the
// end, lest a second press start the routine again while this one waits.
Routine DebugMenu::UiForceInterstitial() {
    mainMenu& hub = *mainMenu::Instance();
    hub.ShowSpinningWheel(true);
    interstitial->setInteractable(false);
    interstitial->setLabel("Triggering local interstitial...");
    QuivexManager::Instance()->interstitials().ShowLocalInterstitial("local_interstitials/interstitial.html",
                                                                     {.campaignId = "mid_interstitial",
                                                                      .gamePromoted = "cvplus",
                                                                      .promoPlacement = "interstitial",
                                                                      .sub_placement = "debug_menu"},
                                                                     [] { logInfo("You clicked!"); });
    co_await realSeconds(1.0f);
    // The routine goes on while the menu is hidden, and the button may have gone in that second.
    // The wheel belongs to the hub and is taken away in either case.
    if (interstitial) {
        interstitial->setLabel(interstitialLabel);
        interstitial->setInteractable(true);
    }
    hub.ShowSpinningWheel(false);
}

// Asks before anything is erased. Only the confirming button starts UiNewDevice(); the other one
// just closes the notice.
void DebugMenu::askForNewDevice() {
    mainMenu::Instance()->showNotice({
        .title = "NEW DEVICE",
        .text = "This device forgets the account and all that the games service knows. Save slots stay.",
        .ok = Translation::GetTranslation("Account/Yes"),
        .cancel = Translation::GetTranslation("Account/Cancel"),
        .onOk =
            [this] {
                // The notice goes first, so that it does not cover the progress that the routine
                // writes on the button.
                mainMenu::Instance()->closeNotice();
                startRoutine(*this, UiNewDevice(), WhileHidden::GoOn);
            },
        .onCancel = [] { mainMenu::Instance()->closeNotice(); },
        .type = "input",
        .context = "new_device",
    });
}

// Signs out, removes the service's stored keys, raises the device number by one and quits. Each
// label is set one frame before the work it announces, because that work would otherwise hold up
// the frame that shows it. The wheel stays on, as the app is about to end.
Routine DebugMenu::UiNewDevice() {
    const auto tell = [this](std::string_view step) {
        if (newDevice) newDevice->setLabel(step);
    };
    mainMenu::Instance()->ShowSpinningWheel(true);
    // Read before the keys are removed, so the count goes on whichever keys are among them: 3
    // becomes 4.
    const int number = Preferences::getInt(deviceNumber);
    tell("logging out...");
    co_await nextFrame();
    // Signing out comes before the clearing, so anything it still writes under the service's keys
    // is removed too.
    theService().SignOut(true, true, "new device");
    theService().LogoutMaster();
    tell("Clearing local storage...");
    co_await nextFrame();
    Interstitials::forgetPlacements();
    for (const std::string_view own : allStoredKeys()) Preferences::remove(own);
    Preferences::setInt(deviceNumber, number + 1);
    // The removals and the new number are written out together, before the app quits.
    Preferences::flush();
    tell("Quitting the app...");
    constexpr float secondsToRead = 3.0f;
    co_await realSeconds(secondsToRead);
    Device::quit();
}

void DebugMenu::UiViewUserDump() {
    // Taps one to four only count; the fifth opens the e-mail and starts the count again. The
    // counter is static and knows no time limit, so taps far apart add up as well.
    if (++userDumpCounter < releaseViewUserDumpTaps) return;
    userDumpCounter = 0;
    openUserDump();
}

void DebugMenu::openUserDump() {
    const std::string body =
        fmt::format("Subscriber Address:    {}\r\nUser Identifier:       {}\r\nVendor Identifier:     {}\r\n",
                    SignIn::GetFirebaseUserEmail(), SignIn::GetCurrentUserId(), theService().GetVendorId());
    // Subject and body are escaped separately and handed over in that form; the line breaks in the
    // body are escaped with it.
    writeEmail(ServiceSettings::get().links.supportEmail, escapeForWeb("My User Data"), escapeForWeb(body));
}
