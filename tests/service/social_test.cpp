/*
 * Checks friends, sessions, playing time and the deletion of accounts against a FakeSocialServer,
 * which logs requests and can be told by name which of them to fail or leave unanswered. The
 * fixture puts the fake into the client singleton before the stage starts, and connect() then
 * drives the client until it is ready or gives up. ConnectedTest does this in its constructor,
 * with a signed-in account, one friend and one player who asks to be one. What a server would push
 * is played by calling its listener directly. The tests at the end need no connection and cover
 * names, payloads, texts and times.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "service/FakeSocialServer.h"
#include "service/ServiceStage.h"
#include "service/social/Api.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct SocialTest : testing::Test {
    SocialTest() {
        // The client is a singleton, so every test gives it a new server with an empty log, and
        // does so before the stage starts.
        client.server = std::make_unique<FakeSocialServer>();
        stage.start();
    }
    // The cast is unchecked and holds as long as client.server is the fake set in the constructor.
    FakeSocialServer& server() { return static_cast<FakeSocialServer&>(*client.server); }

    // True only if the client became ready and said yes. A task that still runs after 2000 frames
    // counts as a failure, so a client that hangs cannot hang the test.
    bool connect(float timeoutSeconds = 15.0f) {
        startRoutine(client, client.connect(timeoutSeconds));
        const Task<bool> ready = client.isReady();
        for (int frame = 0; frame < 2000 && ready.isRunning(); ++frame) stage.run(1);
        // Some more frames for work that goes on after the client is ready, so that tests look at
        // a settled state.
        stage.run(10);
        return ready.hasSucceeded() && ready.value();
    }
    void signIn() { stage.accounts().change(AccountUser{.id = "account", .email = "ann@example.com"}); }

    LogCapture log;  // failures are reported
    ServiceStage stage;
    // Fetched after the stage has been built, so the order of these members matters.
    CorvellNakamaManager& client = *CorvellNakamaManager::Instance();
    SocialFacade& social = stage.service;
};

// Accounts that can prove who they are.
struct ProvenAccounts : FakeAccounts {
    // A task that is already finished, so connecting does not have to wait for the proof.
    Task<std::string> idToken() override { return succeeded(std::string("proof")); }
};

struct ConnectedTest : SocialTest {
    ConnectedTest() {
        // The accounts are replaced before signIn(), or the user would be signed in to the old
        // ones. The relations have to stand before connect() too, as the friends are loaded on the
        // way.
        stage.service.backend().accounts = std::make_unique<ProvenAccounts>();
        signIn();
        server().relations = {FakeSocialServer::player("friend"),
                              FakeSocialServer::player("asks", FriendType::RECEIVED_REQUESTS)};
        // EXPECT and not ASSERT, because a fatal assertion returns and cannot be used in a
        // constructor.
        EXPECT_TRUE(connect());
    }
};

TEST_F(SocialTest, IsSwitchedOff) {
    std::string why;
    // The refusal comes within the call itself: the reason is read without running a frame.
    social.SendFriendRequest("friend", {}, [&](const std::string& reason) { why = reason; });
    EXPECT_EQ(why, "Anonymous user cannot send friend requests");
    EXPECT_EQ(social.GetUserEmail(), "guest");
    EXPECT_EQ(SocialFacade::GetFriendRequestDeepLink(), "no_deep_link_for_anonymous_user");
    const Task<bool> start = CorvellNakamaManager::GetNakamaInit();
    stage.finish(start);
    EXPECT_FALSE(start.value());
    // None of the calls above may reach the server while nothing is connected.
    EXPECT_TRUE(server().log.empty());
}

TEST_F(SocialTest, WhoeverIsNotSignedInGetsASessionAndNoFriends) {
    EXPECT_TRUE(connect());
    EXPECT_THAT(server().log, Contains(HasSubstr("anonymous=1")));
    // The session is opened without an account, but the lasting connection is not, and so no
    // friends are loaded.
    EXPECT_THAT(server().log, testing::Not(Contains("connect")));
    EXPECT_EQ(Preferences::getText("nakama.session"), "new");
    EXPECT_FALSE(social.IsFriendDataReady());
    EXPECT_EQ(social.GetUserName(), "Userabcd");
}

TEST_F(SocialTest, AStoredSessionIsEndedBeforeTheNext) {
    Preferences::setText("nakama.session", "old");
    // The old session was stored after the fixture had started, so onStart is called by hand to
    // take it up.
    client.onStart();
    EXPECT_TRUE(connect());
    EXPECT_THAT(server().log, Contains("logOut old"));
}

TEST_F(SocialTest, FailsWithoutStayingBusy) {
    // Both steps of the connection fail in turn. Each must clear the busy state, or the next
    // attempt could not begin.
    for (const std::string_view request : {"authenticate", "account"}) {
        server().failing = request;
        EXPECT_FALSE(connect()) << request;
        EXPECT_FALSE(client.isConnecting());
    }
    server().failing = "";
    server().silent = "authenticate";
    // A silent server sends no error, so only the timeout ends this attempt; one second keeps the
    // test short.
    EXPECT_FALSE(connect(1.0f));
    EXPECT_FALSE(client.isConnecting());
    server().silent = "";
    EXPECT_TRUE(connect());
}

TEST_F(ConnectedTest, NoSilentServerKeepsItBusy) {
    server().silent = "friends";
    // The client is already connected here and connects anew, so this covers a server that falls
    // silent at a reconnection.
    EXPECT_FALSE(connect());
    EXPECT_FALSE(client.isConnecting());
    server().silent = "";
    EXPECT_TRUE(connect());
}

TEST_F(ConnectedTest, ARequestThatWasAnsweredMakesAFriend) {
    EXPECT_TRUE(social.IsFriend("friend"));
    ASSERT_EQ(social.GetIncomingPendingFriendRequests().size(), 1u);
    int completed = 0;
    // This player has already asked, so sending him a request accepts his: he becomes a friend and
    // nothing is left pending.
    social.SendFriendRequest("asks", [&] { ++completed; });
    stage.run(10);
    EXPECT_EQ(completed, 1);
    EXPECT_TRUE(social.IsFriend("asks"));
    EXPECT_EQ(social.GetFriendRequestCount(), 0);

    social.SendFriendRequest("stranger", [&] { ++completed; });
    stage.run(10);
    // The one entry follows the player's own request to a stranger, so don't take the method to
    // list only what others have sent.
    EXPECT_EQ(social.GetIncomingFriendRequests().size(), 1u);
    std::string why;
    social.DeleteFriend("stranger", {}, [&](const std::string& reason) { why = reason; });
    EXPECT_EQ(why, "You can't delete a user that is not a friend");
    social.DeleteFriend("friend", [&] { ++completed; });
    stage.run(10);
    EXPECT_FALSE(social.IsFriend("friend"));
    // Accepting, asking and deleting make three; the refused deletion called only its failure
    // callback.
    EXPECT_EQ(completed, 3);
}

TEST_F(ConnectedTest, OthersAskWhatTheyLike) {
    std::vector<std::string> told;
    const auto ask = [&] {
        // Names and errors go into one list, so the check below also shows that no request called
        // both callbacks or called one twice.
        SocialFacade::GetUserProfiles(
            {"one", "two"},
            [&](const std::vector<DataUserProfile>& users) {
                for (const DataUserProfile& user : users) told.push_back(user.userId);
            },
            [&](const std::string& why) { told.push_back(why); });
        stage.run(10);
    };
    ask();
    server().failing = "users";
    ask();
    EXPECT_THAT(told, ElementsAre("one", "two", "Error"));

    ASSERT_TRUE(client.Session.hasSucceeded());
    const Task<void> done = CorvellPlus::Api::RpcDeleteLeaderboardAsync(*client.server, client.Session.value(), {});
    stage.run(10);
    EXPECT_TRUE(done.hasSucceeded());
}

TEST_F(ConnectedTest, SeesWhatFriendsDo) {
    // Looks the profile up anew each time and holds no reference to it across an update.
    const auto statusOf = [&] { return social.friends()->GetProfileByID("friend")->userProfile.userStatus; };
    server().listener.onPresence({{"friend", R"({"status":"away"})"}}, {});
    EXPECT_EQ(statusOf(), UserStatus::Away);
    // Two rules at once: a status nobody knows counts as Online, and a player who both joins and
    // leaves in one message is still there.
    server().listener.onPresence({{"friend", R"({"status":"bruntkeep"})"}}, {{"friend", ""}});  // gone and back
    EXPECT_EQ(statusOf(), UserStatus::Online);
    server().listener.onPresence({}, {{"friend", ""}});
    EXPECT_EQ(statusOf(), UserStatus::Offline);

    // The list is emptied before the notification, so the server no longer names the friend should
    // the client ask again. The change must show without a frame being run.
    server().relations.clear();
    server().listener.onNotification({.code = 1, .content = R"({"user_id":"friend"})"});
    EXPECT_FALSE(social.IsFriend("friend"));

    int updates = 0;
    social.OnFriendsPresenceUpdated.subscribe(stage.service, [&] { ++updates; });
    social.LogoutUser();  // nothing is known of friends now
    // The message names somebody who is no longer known, which must do no harm; logout and message
    // together give exactly one update.
    server().listener.onPresence({}, {{"friend", ""}});
    EXPECT_EQ(updates, 1);
}

TEST_F(ConnectedTest, APlayersTimeIsCountedOnce) {
    const auto played = [&] {
        int seconds = 0;
        for (const DataGames::Game& game : social.GetGamesData()->GetInstalledGames()) seconds += game.time_played;
        return seconds;
    };
    // 600 frames are ten seconds at 60 a second. The check is for at least 10, since frames from
    // connecting may count as well.
    stage.run(60 * 10);
    client.CloudSave_PlayedTime();
    const int first = played();
    EXPECT_GE(first, 10);
    // No frame runs between the two saves, so the second has no new time to add and must not add
    // the old again.
    client.CloudSave_PlayedTime();
    EXPECT_EQ(played(), first);
}

TEST_F(ConnectedTest, AGameThatEndsSaysGoodbyeInOrder) {
    server().log.clear();
    // A slow server logs its answers as separate lines, which shows whether quit() waits: the
    // status is answered before the metadata goes out, and the disconnection is answered before
    // quit() returns.
    server().isSlow = true;
    client.quit();
    EXPECT_THAT(server().log, ElementsAre("status ", "answered status ", HasSubstr("RPC_ID_SET_METADATA"), "disconnect",
                                          "answered disconnect"));
}

TEST_F(ConnectedTest, TheWholeAccountIsDeletedAndTheAnswerComes) {
    std::string outcome;
    const auto ask = [&] {
        // Cleared each time, so a callback that never comes shows as a mismatch and not as the
        // previous outcome.
        outcome.clear();
        social.DeleteAccount([&] { outcome = "gone"; }, [&](const std::string&) { outcome = "refused"; });
        stage.run(10);
        return outcome;
    };
    // No answer is prepared for deleteUser yet, so the deletion fails and the user must stay
    // signed in.
    EXPECT_EQ(ask(), "refused");
    EXPECT_TRUE(SignIn::isSignedIn());
    stage.functions().answers["deleteUser"] = Json::Map{{"response", "ok"}};
    EXPECT_EQ(ask(), "gone");
    // Unlike DeleteCurrentUser, DeleteAccount also signs the user out once the deletion has
    // succeeded.
    EXPECT_FALSE(SignIn::isSignedIn());
}

// Four characters are taken, not four bytes: "jörg" is five bytes in UTF-8, and a cut after four
// would lose the g. A shorter name is used whole.
TEST(Players, WithoutANameAreCalledByTheirFirstLetters) {
    const std::pair<const char*, const char*> names[] = {
        {"abcdefgh", "Userabcd"}, {"ab", "Userab"}, {"jörgen", "Userjörg"}};
    for (const auto& [username, shown] : names) EXPECT_EQ(DataUserProfile({.username = username}).username, shown);
}

TEST(Avatars, AnUnknownOneIsTheFirst) {
    const Engine engine({.contentFolder = CONTENT_DIR});
    EXPECT_EQ(SocialFacade::GetAvatarSprite("recon"), "gHeroCellPortraitRecon");
    EXPECT_EQ(SocialFacade::GetAvatarSprite("nobody"), SocialScriptable::get().avatars.front().sprite);
}

// Other games compute these numbers too, so they are fixed: a new hash that agrees only with
// itself would no longer match theirs.
TEST(StatusData, HashesAsTheOtherGamesDo) {
    EXPECT_EQ(StatusData::hashOf(""), 371857150);
    EXPECT_EQ(StatusData::hashOf("abc"), 1099313834);
}

TEST(Payloads, SayNothingOfWhatIsAbsent) {
    using namespace CorvellPlus;
    EXPECT_EQ(
        toPayload(UserMetadata{.UserId = "u1", .Games = {{{.GameName = "g", .TimePlayed = 120}}}, .CorvellPlus = true}),
        R"({"user_id":"u1","games":[{"game_name":"g","time_played":120}],"corvell_plus":true})");
    // A list that was never set is left out, while an empty one is written as []. The flag
    // corvell_plus is written even when it is false.
    EXPECT_EQ(toPayload(AddFriendsRequest{}), R"({"corvell_plus":false})");
    EXPECT_EQ(toPayload(AddFriendsRequest{.Ids = std::vector<std::string>()}), R"({"ids":[],"corvell_plus":false})");
    // The largest signed 64-bit number has to survive exactly; read by way of a double it would be
    // rounded. A missing score is 0, but one that is no number throws.
    EXPECT_EQ(LeaderboardRecord{.ScoreDecoded = "9223372036854775807"}.Score(), 9223372036854775807);
    EXPECT_EQ(LeaderboardRecord{}.Score(), 0);
    EXPECT_THROW((void)LeaderboardRecord{.ScoreDecoded = "many"}.Score(), std::exception);
    EXPECT_EQ(ToProtoString(RpcId(11)), "???");
}

TEST(Texts, AreCutBetweenCharacters) {
    EXPECT_EQ(UtilManager::SafeSubstring("größer", 3), "grö");
    // The length comes first and the start second: 2 characters from index 3 give "ße". Counting
    // is by characters, so ö and ß are one each.
    EXPECT_EQ(UtilManager::SafeSubstring("größer", 2, 3), "ße");
    EXPECT_EQ(UtilManager::SafeSubstring("größer", 5, 4), "er");
    // A length of 6 covers the whole text, and then the start is ignored.
    EXPECT_EQ(UtilManager::SafeSubstring("größer", 6, 4), "größer");
}

TEST(Times, AreReadAsTheyAreWritten) {
    const auto time = UtilManager::ConvertStringToDateTime("2024-05-01T10:20:30.25+02:00");
    ASSERT_TRUE(time);
    // The offset is taken off, so 10:20 at +02:00 becomes 08:20 in UTC, and the fraction is
    // written with seven digits.
    EXPECT_EQ(UtilManager::ConvertDateTimeToString(*time), "2024-05-01T08:20:30.2500000Z");
    // The last fraction that seven digits can hold; any rounding on the way would turn it into
    // second 31.
    const std::string lastTick = "2024-05-01T08:20:30.9999999Z";
    const auto late = UtilManager::ConvertStringToDateTime(lastTick);
    ASSERT_TRUE(late);
    EXPECT_EQ(UtilManager::ConvertDateTimeToString(*late), lastTick);
    LogCapture log;
    // Month 13 and trailing words are refused outright; the readable beginning of a text is not
    // enough.
    for (const std::string_view text : {"", "yesterday", "2024-13-01T10:20:30Z", "2024-05-01T10:20:30 later"})
        EXPECT_FALSE(UtilManager::ConvertStringToDateTime(text)) << text;
}

}  // namespace
