#include <gmock/gmock.h>

#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "platform/TRV_LocalNotifications.h"
#include "service/WebServer.h"

namespace {

WebServer::Answer notice(const std::string& uid, const std::string& parts) {
    return {.body = "<notice><uid>" + uid + "</uid><title>Sale</title>" + parts + "</notice>"};
}
const std::string notification = "<notification/><delay>60</delay>";
const std::string alert = "<alert/><count>2</count><yes>Show me</yes><url>https://example.org/sale</url>";

struct NoticesTest : testing::Test {
    NoticesTest() { TRV_LocalNotifications::lastNotificationCheck.reset(); }

    void checkAgain() {  // in another run of the game
        TRV_LocalNotifications::lastNotificationCheck.reset();
        log.clear();
        TRV_LocalNotifications::Initialise(server.address("/notice.xml"));
        waitForIt();
    }
    void waitForIt() {
        while (TRV_LocalNotifications::instance->Working()) engine.runFrame();
    }
    bool showedAlert() const { return log.has("Pushing alert: Sale"); }
    bool showedNotification() const { return log.has("Pushing notification: Sale"); }

    Engine engine{{.contentFolder = CONTENT_DIR, .fixedStep = true}};
    WebServer server;
    LogCapture log;
};

TEST_F(NoticesTest, ShowNewsNowAndNotificationsLater) {
    const WebServer::Answer news = notice("7", notification + alert);
    server.prepare({news, news, news, notice("8", notification + alert)});
    const struct {
        bool alert, notification;
        int count;
    } checks[] = {{true, false, 0}, {true, true, 1}, {false, true, 2}, {true, false, 0}};
    for (const auto& expected : checks) {
        checkAgain();
        EXPECT_EQ(showedAlert(), expected.alert) << expected.count;
        EXPECT_EQ(showedNotification(), expected.notification) << expected.count;
        EXPECT_EQ(Preferences::getInt("Notifications_Count"), expected.count);
    }
    EXPECT_EQ(Preferences::getText("Notifications_UID"), "8");
}

TEST_F(NoticesTest, AreNotAskedForTwiceInHalfAnHour) {
    server.prepare({notice("7", alert), notice("7", alert)});
    checkAgain();
    TRV_LocalNotifications::Check();
    waitForIt();
    EXPECT_EQ(server.requests().size(), 1U);
}

TEST_F(NoticesTest, AreSilentOnceTheirLinkWasFollowed) {
    const WebServer::Answer news = notice("7", alert);
    server.prepare({news, news});
    checkAgain();
    TRV_LocalNotifications::instance->OnAlertCallback("Later");
    EXPECT_FALSE(log.has("link:"));
    TRV_LocalNotifications::instance->OnAlertCallback("Show me");
    EXPECT_TRUE(log.has("link: https://example.org/sale"));
    checkAgain();
    EXPECT_FALSE(showedAlert());
}

// Whatever the web sends, the game goes on, and tries again next time.
TEST_F(NoticesTest, SurviveNonsense) {
    server.prepare({{.body = "<notice><uid>7</uid"},
                    {.body = "<notice/>"},
                    notice("7", "<alert/><count>many</count>"),
                    {.status = 500},
                    notice("7", "<alert/><count>1</count><yes>Go</yes><url>file:///etc/passwd</url>")});
    for (int answer = 0; answer < 4; ++answer) {
        checkAgain();
        EXPECT_FALSE(showedAlert());
        EXPECT_FALSE(Preferences::has("Notifications_UID"));
    }
    checkAgain();
    EXPECT_TRUE(showedAlert());
    TRV_LocalNotifications::instance->OnAlertCallback("Go");
    EXPECT_TRUE(log.has("is no web address"));
    EXPECT_FALSE(log.has("link:"));
}

}  // namespace
