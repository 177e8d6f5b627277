/*
 * Checks how the push token reaches the back end and how the player is asked for permission to
 * notify him. Uploads go to fake functions whose calls are counted, under a calendar that the test
 * moves by hand. The question is put by a fake device whose answer stays open until the test gives
 * it, and meanwhile the game has to stand still.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "service/ServiceStage.h"
#include "service/backend/LocalDevice.h"

namespace {

TEST(Push, TheTokenGoesToTheBackEndOnceAWeek) {
    ServiceStage stage;
    stage.start();
    std::time_t now = 1'800'000'000;
    // The calendar reads the variable by reference, so changing "now" moves the service's time.
    Time::setCalendar([&] { return now; });
    stage.functions().answers["updateFcmToken"] = Json::Map{{"response", "ok"}, {"code", 200}};
    PushNotifications::SetFcmToken("token");

    // Returns how many calls the back end has had in all. The upload must report success even if
    // it found nothing to send.
    const auto push = [&] {
        const Task<bool> upload = stage.service.PushFcmToken("keep");
        stage.finish(upload);
        EXPECT_TRUE(upload.value());
        return stage.functions().calls.size();
    };
    EXPECT_EQ(push(), 1u);
    // 604800 seconds are seven days. Exactly a week later nothing is sent; one second more brings
    // the second call.
    now += 604800;
    EXPECT_EQ(push(), 1u);
    now += 1;
    EXPECT_EQ(push(), 2u);
    stage.functions().answers["updateFcmToken"].set("code", "200");  // some functions write their numbers as texts
    // A change of account sends the token at once, although the week has hardly begun.
    stage.accounts().change(AccountUser{.id = "7"});                 // somebody else plays
    EXPECT_EQ(push(), 3u);
}

TEST(Push, AFailedUploadIsTriedAgain) {
    ServiceStage stage;
    stage.start();
    LogCapture log;
    PushNotifications::SetFcmToken("token");
    // No answer is prepared for the function, so both uploads fail. The count still rises to 2,
    // because a failure doesn't start the week's wait.
    for (int attempt = 1; attempt <= 2; ++attempt) {
        const Task<bool> upload = stage.service.PushFcmToken("keep");
        stage.finish(upload);
        EXPECT_FALSE(upload.value());
        EXPECT_EQ(stage.functions().calls.size(), static_cast<size_t>(attempt));
    }
}

// A device that asks the player, who takes his time.
struct AskingDevice : LocalDevice {
    // Tells the service that the player was never asked, which is what makes it ask.
    NotificationPermission notificationPermission() const override { return NotificationPermission::NotRequested; }
    Task<NotificationPermission> askForNotifications() override { return player.task(); }

    TaskSource<NotificationPermission> player;
};

TEST(Push, TheGameStandsStillWhileThePlayerIsAsked) {
    ServiceStage stage;
    auto device = std::make_unique<AskingDevice>();
    // This copy is taken before the device is moved away, and it completes the same task that the
    // device hands out.
    const TaskSource<NotificationPermission> player = device->player;
    stage.service.backend().device = std::move(device);
    stage.start();
    // Half a second is 30 frames. After 20 the game still runs; after 40 the question is up and
    // time stands still.
    stage.service.StartRequestNotificationPermissions(0.5f, "");
    stage.run(20);
    EXPECT_EQ(Time::scale(), 1.0f);
    stage.run(20);
    EXPECT_EQ(Time::scale(), 0.0f);
    player.succeed(NotificationPermission::Allowed);
    stage.run(3);
    EXPECT_EQ(Time::scale(), 1.0f);
    const std::vector<Json> events = stage.events().named("notification_permissions");
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0]["status"].integer(), 1);
    EXPECT_EQ(events[0]["attempt"].integer(), 1);
}

}  // namespace
