// Players on their way to an account, and back ends that treat them differently.
#include <gmock/gmock.h>
#include <ranges>
#include <thread>

#include "engine/log/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "framework/widgets/UIO_Toggle.h"
#include "service/StandIn.h"
#include "service/TemporaryFolder.h"
#include "service/backend/ServiceSettings.h"
#include "service/core/LastErrorShown.h"
#include "service/screens/HubStage.h"
#include "service/screens/account/landingScreen.h"
#include "service/screens/account/popupDeleteAccount.h"
#include "service/screens/account/registerScreen.h"
#include "service/screens/account/screenProfile.h"
#include "service/screens/account/screenRegisterFull.h"
#include "service/screens/account/verificationScreen.h"
#include "service/screens/errorNotification.h"
#include "service/screens/popupInfoScreen.h"

namespace {

struct AccountsTest : testing::Test {
    AccountsTest() {
        ServiceSettings::useFile(service.settings());
        stage.service.backend().onCreate();  // in place of the stage's fakes
    }
    ~AccountsTest() override { ServiceSettings::useFile({}); }

    template <class Condition>
    bool waitUntil(const Condition& isMet) {
        for (int frame = 0; frame < 5000 && !isMet(); ++frame) {
            stage.run(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isMet();
    }
    template <class Screen>
    Screen& screen() {
        return stage.hub->screen<Screen>();
    }
    static UIO_TextButton* button(const HubScreen& screen, std::string_view label) {
        for (UIO_TextButton* button : screen.object().getAllBelow<UIO_TextButton>())
            if (button->label() == label) return button;
        return nullptr;
    }
    void press(const HubScreen& screen, std::string_view label) {
        ASSERT_TRUE(button(screen, label)) << label;
        stage.tap(*button(screen, label));
        waitUntil([this] { return !stage.hub->IsSpinningWheelActive(); });
    }
    void askForMail(const std::string& address) {
        SignIn::ShowLogin();
        screen<registerScreen>().object().getBelow<EmailField>()->setText(address);
        press(screen<registerScreen>(), "LOG IN");
    }
    void typeCode() {
        stage.tap(*screen<verificationScreen>().object().getBelow<UIO_CodeBoxes>());
        stage.play("0 type KEEP");
    }
    bool getsIn() {
        typeCode();
        return waitUntil([] { return SignIn::isSignedIn(); });
    }

    TemporaryFolder player;
    StandIn service{SOURCE_DIR "/tools/service/sample"};
    HubStage stage{{.width = 1024, .height = 768, .dataFolder = player.folder}};
    LogCapture log;  // refusals are reported
};

TEST_F(AccountsTest, WhoeverIsNewFindsTheWayWhateverTheServerSays) {
    for (const std::string words :
         {"Error: There is no user record corresponding to the provided email.", "auth/user-not-found", "?"}) {
        service.setRefusals({.unknown = words});
        askForMail("new@example.org");
        EXPECT_TRUE(screen<registerScreen>().object().find("customObj_complaint")) << words;
        press(screen<registerScreen>(), "CREATE ACCOUNT");
        press(screen<screenRegisterFull>(), "CREATE ACCOUNT");
        EXPECT_TRUE(screen<verificationScreen>().isShown()) << words;
        stage.service.ResetScreens();
    }
}

TEST_F(AccountsTest, WhoeverIsNewAndRefusedReadsThatItFailed) {
    const std::string noSuchUser = "Error: There is no user record corresponding to the provided email.";
    for (const std::string refusal :
         {"Error: too many mails", "Error: The email address is already in use by another account."}) {
        service.setFunction("sendLinkEmailClientNew", [&](const Json& data) -> Json {
            return Json::Map{{"response", data["checkEmail"].flag() ? noSuchUser : refusal}};
        });
        stage.hub->open<screenRegisterFull>();
        screen<screenRegisterFull>().object().getBelow<EmailField>()->setText("new@example.org");
        press(screen<screenRegisterFull>(), "CREATE ACCOUNT");
        EXPECT_TRUE(screen<errorNotification>().isShown()) << refusal;
        EXPECT_NE(stage.service.GetLastErrorCode(), AuthError::UserNotFound) << refusal;  // which the banner would tell
        EXPECT_FALSE(screen<verificationScreen>().isShown()) << refusal;
        stage.service.ResetScreens();
    }
}

TEST_F(AccountsTest, WhoeverIsKnownComesBackAndKeepsHisWishForNews) {
    for (const std::string words : {"Error: The email address is already in use by another account.", "409", ""}) {
        service.setRefusals({.known = words});  // without words, it writes to him as if he were new
        stage.hub->open<screenRegisterFull>();
        screen<screenRegisterFull>().object().getBelow<EmailField>()->setText("ann@example.org");
        press(screen<screenRegisterFull>(), "CREATE ACCOUNT");
        ASSERT_TRUE(screen<verificationScreen>().isShown()) << words;
        press(screen<verificationScreen>(), "SEND IT AGAIN");
        EXPECT_EQ(stage.service.GetLastErrorCode(), AuthError::None) << words;
        EXPECT_TRUE(getsIn()) << words;
        stage.service.SignOut(false, true, "");
    }
    EXPECT_TRUE(service.calls("setCustomClaims").empty());
}

TEST_F(AccountsTest, WhoeverSignsUpSaysWhetherHeWantsNews) {
    for (const bool serverTellsWhoIsNew : {true, false}) {
        service.setTellsWhoIsNew(serverTellsWhoIsNew);
        const size_t before = service.calls("setCustomClaims").size();
        stage.hub->open<screenRegisterFull>();
        screen<screenRegisterFull>().object().getBelow<EmailField>()->setText(
            serverTellsWhoIsNew ? "new@example.org" : "newer@example.org");
        screen<screenRegisterFull>().object().getBelow<UIO_Toggle>()->onChange(true);
        press(screen<screenRegisterFull>(), "CREATE ACCOUNT");
        ASSERT_TRUE(getsIn());
        ASSERT_TRUE(waitUntil([&] { return service.calls("setCustomClaims").size() > before; })) << serverTellsWhoIsNew;
        EXPECT_TRUE(service.calls("setCustomClaims").back()["allow_spam"].flag());
        stage.service.SignOut(false, true, "");
    }
}

TEST_F(AccountsTest, EnterDoesOnlyWhatTheButtonMay) {
    SignIn::ShowLogin();
    auto& field = *screen<registerScreen>().object().getBelow<EmailField>();
    stage.tap(field.input());
    stage.play("0 type ann@example\n+1 key enter");
    EXPECT_FALSE(stage.hub->IsSpinningWheelActive());
    EXPECT_TRUE(service.calls("sendLinkEmailClientNew").empty());
    stage.tap(field.input());
    stage.play("0 type .org\n+1 key enter");
    EXPECT_TRUE(waitUntil([this] { return !service.calls("sendLinkEmailClientNew").empty(); }));
}

TEST_F(AccountsTest, AnOldLinkSaysThatItNoLongerCounts) {
    askForMail("ann@example.org");
    ASSERT_TRUE(screen<verificationScreen>().isShown());
    stage.service.OnDeepLinkActivated("https://bruntkeep.example/action?mode=signIn&apiKey=stand-in&oobCode=99");
    auto& notice = screen<popupInfoScreen>();
    ASSERT_TRUE(waitUntil([&] { return notice.isShown(); }));
    EXPECT_EQ(LastErrorShown::get(), "Account/LinkIsOverBody");
    EXPECT_TRUE(button(notice, "LOG IN"));
    notice.cancelAction();
    EXPECT_TRUE(getsIn());  // his code still does
}

TEST_F(AccountsTest, TheBackKeyGivesUpWaitingForASilentServer) {
    const auto goesNoFurtherThan = [this](const HubScreen& asking) {
        EXPECT_TRUE(stage.hub->IsSpinningWheelActive());
        stage.play("0 key back");
        EXPECT_FALSE(stage.hub->IsSpinningWheelActive());
        EXPECT_FALSE(screen<errorNotification>().isShown());
        return asking.isShown();
    };
    service.setManners({.keepsSilent = true});
    SignIn::ShowLogin();
    auto& login = screen<registerScreen>();
    login.object().getBelow<EmailField>()->setText("ann@example.org");
    stage.tap(*button(login, "LOG IN"));
    EXPECT_TRUE(goesNoFurtherThan(login));
    service.setManners({});
    press(login, "LOG IN");

    for (const std::string part : {"getLinkCode", "signInWithEmailLink"}) {
        service.setManners({.keepsSilent = true, .toWhom = part});
        const size_t before = service.requests().size();
        typeCode();
        ASSERT_TRUE(waitUntil([&] {
            return std::ranges::any_of(service.requests() | std::views::drop(before),
                                       [&](const auto& request) { return request.path.find(part) != part.npos; });
        }));
        EXPECT_TRUE(goesNoFurtherThan(screen<verificationScreen>())) << part;
    }
    service.setManners({});
    EXPECT_TRUE(getsIn());
}

TEST_F(AccountsTest, TheSpinnerGoesWithTheAnswerEvenIfItsScreenIsClosed) {
    service.setManners({.secondsLate = 60.0f});
    SignIn::ShowLogin();
    screen<registerScreen>().object().getBelow<EmailField>()->setText("ann@example.org");
    stage.tap(*button(screen<registerScreen>(), "LOG IN"));
    stage.service.ResetScreens();
    EXPECT_TRUE(stage.hub->IsSpinningWheelActive());
    service.setManners({});
    EXPECT_TRUE(waitUntil([this] { return !stage.hub->IsSpinningWheelActive(); }));
}

TEST_F(AccountsTest, NothingIsLeftOfWhoeverLogsOut) {
    askForMail("ann@example.org");
    ASSERT_TRUE(getsIn());
    Preferences::flushForGood();
    const auto holdsToken = [this](const char* file) {
        return readFile(player.folder / file).value_or("").find("refreshToken") != std::string::npos;
    };
    EXPECT_TRUE(holdsToken("preferences.json") && holdsToken("preferences-last.json"));
    stage.service.SignOut(false, true, "");
    EXPECT_FALSE(holdsToken("preferences.json") || holdsToken("preferences-last.json"));
}

TEST_F(AccountsTest, NobodyReadsTheAddressOfADeletedAccount) {
    askForMail("ann@example.org");
    ASSERT_TRUE(getsIn());
    Preferences::flushForGood();
    stage.service.ResetScreens();
    stage.hub->open<screenProfile>();
    press(screen<screenProfile>(), "DELETE ACCOUNT");
    press(screen<popupInfoScreen>(), "YES");
    screen<popupDeleteAccount>().object().getBelow<EmailField>()->setText("ann@example.org");
    press(screen<popupDeleteAccount>(), "DELETE ACCOUNT");
    ASSERT_FALSE(SignIn::isSignedIn());

    SignIn::ShowLogin();
    EXPECT_EQ(screen<registerScreen>().object().getBelow<EmailField>()->text(), "");
    for (const char* file : {"preferences.json", "preferences-last.json"})
        EXPECT_THAT(readFile(player.folder / file).value_or(""), testing::Not(testing::HasSubstr("ann@"))) << file;
}

TEST_F(AccountsTest, OnlyWhoeverIsOfflineReadsThatHeIs) {
    const auto seemsOffline = [this] {
        stage.service.ResetScreens();
        stage.hub->open<landingScreen>();
        const size_t before = service.requests().size();
        waitUntil([&] { return service.requests().size() > before; });
        stage.run(60);
        return screen<landingScreen>().seemsOffline();
    };
    service.setManners({.hangsUp = true});
    const Task<void> values = stage.service.backend().remoteValues->fetch();
    waitUntil([&] { return !values.isRunning(); });
    EXPECT_TRUE(seemsOffline());
    service.setManners({});
    EXPECT_FALSE(seemsOffline());
}

}  // namespace
