/*
 * Checks links into and out of the service on a ServiceStage: deep links that open the game,
 * addresses decorated for the service's own pages, and the store's word on who sent the player.
 * Some results show in the fake events, others in the Preferences.
 */
#include <gmock/gmock.h>

#include "engine/storage/Preferences.h"
#include "service/ServiceStage.h"

using testing::ElementsAre;

namespace {

TEST(Links, WaitUntilTheServiceIsReady) {
    ServiceStage stage;
    std::vector<std::string> heard;
    stage.service.DeepLinkActivated.subscribe(stage.service, [&](bool isKnown, const std::string& url) {
        heard.push_back((isKnown ? "known " : "unknown ") + url);
    });
    // Both links arrive before start() and are kept until the service is ready. The test doesn't
    // fix the order in which they are then told.
    stage.service.OnDeepLinkActivated("https://example.com/?dynamicLinkId=7&gamePromoted=keep&utm_source=a%20b");
    stage.service.OnDeepLinkActivated("https://example.com/");
    EXPECT_TRUE(heard.empty());
    stage.start();
    stage.run(2);
    EXPECT_THAT(heard, testing::UnorderedElementsAre(
                           "known https://example.com/?dynamicLinkId=7&gamePromoted=keep&utm_source=a%20b",
                           "unknown https://example.com/"));
    const std::vector<Json> events = stage.events().named("dynamic_link_reopen");
    ASSERT_EQ(events.size(), 1u);
    // The event gets the decoded text, while the listener above gets the address untouched. The
    // link without parameters logs no such event.
    EXPECT_EQ(events[0]["utm_source"].text(), "a b");
}

TEST(Links, TellTheServicesOwnPagesWhereTheyComeFrom) {
    ServiceStage stage;
    stage.start();
    // This address has to come back as it was, with its %26 still escaped.
    EXPECT_EQ(Links::AddCvParametersToURL("https://example.com/?a=b%26c"), "https://example.com/?a=b%26c");
    const std::string decorated =
        Links::AddCvParametersToURL("https://example.com/?text=b%26c&os=other&gamePromoted=keep#top");
    // The wrong os is replaced where it stands, and new parameters go behind the old ones but
    // before the #top.
    EXPECT_THAT(decorated,
                testing::StartsWith("https://example.com/?text=b%26c&os=android&gamePromoted=keep&vendorId="));
    EXPECT_THAT(decorated, testing::EndsWith("#top"));
}

TEST(Links, TheStoreTellsOnceWhoSentThePlayer) {
    ServiceStage stage;
    stage.start();
    stage.service.callbackReferral("utm_campaign=inviteFriend&utm_content=");
    // An invitation without a friend's id adds nobody.
    EXPECT_TRUE(stage.service.GetFriendRequestsQuery().empty());
    stage.service.callbackReferral("utm_campaign=inviteFriend&utm_content=friend-7");
    EXPECT_THAT(stage.service.GetFriendRequestsQuery(), ElementsAre("friend-7"));
    stage.service.callbackReferral("gclid=1");
    // The campaign from before is overwritten with an empty text, not left standing; "none" would
    // mean that nothing is stored.
    EXPECT_EQ(Preferences::getText("utm_campaign", "none"), "");
    EXPECT_EQ(Preferences::getInt("referral_status"), 1);
}

}  // namespace
