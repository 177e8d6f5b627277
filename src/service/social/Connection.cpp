// How the social client gets a session, and keeps it.
#include <chrono>
#include <thread>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/routines/Later.h"
#include "engine/scene/Scene.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/social/CorvellNakamaManager.h"

namespace {

// The limit for closing, for logging out and for each list of friends; authentication, account and
// metadata use the limit given to connect.
constexpr float secondsPerRequest = 5.0f;

// Set while a connection is being made, whichever way that ends.
class Busy {
public:
    Busy(Component& client, bool& flag) : client(client), flag(flag) { flag = true; }
    // Runs at every co_return of connect, so no early end can leave the flag set and block later
    // connections. The flag is a member of the client, so it may be written only while the client
    // exists.
    ~Busy() {
        if (client) flag = false;
    }
    // A copy would clear the flag at its own end, while the connection is still being made.
    Busy(const Busy&) = delete;
    Busy& operator=(const Busy&) = delete;

private:
    Ref<Component> client;  // whose flag it is; the game may end meanwhile
    bool& flag;
};

}  // namespace

// It calls fail even if the task has ended in time, so TimeoutAfter relies on the first outcome
// being the one that counts. The function is taken by value because the routine outlives the call
// that starts it.
Routine failLate(std::function<void()> fail, float seconds) {
    co_await realSeconds(seconds);
    fail();
}

// Searches the scene when no client is remembered, and can still return null, so callers have to
// check.
CorvellNakamaManager* CorvellNakamaManager::Instance() {
    if (!s_instance) s_instance = Scene::find<CorvellNakamaManager>();
    if (!s_instance) logWarning("[Nakama]-there is no social client");
    return s_instance.get();
}

void CorvellNakamaManager::onCreate() {
    s_instance = this;
    // The handler holds a Ref and not a bare this, because it may be called after the component
    // has gone.
    Device::onQuit([client = Ref(this)] {
        if (client) client->quit();
    });
}

void CorvellNakamaManager::onStart() {
    AuthToken = Preferences::getText(storedKeys.socialSession);
    if (!server) return;
    // These handlers may hold a bare this, since the client owns the server that keeps them.
    server->listener = {
        .onConnected = [this] { OnSocketConnected(); },
        .onDisconnected = [] { logInfo("[Nakama]-Socket Disconnected"); },
        .onError = [this](const std::string& reason) { OnSocketErrored(reason); },
        .onNotification = [this](const SocialNotification& notification) { OnNotificationReveived(notification); },
        .onPresence = [this](const auto& joins, const auto& leaves) { OnFriendPresenceUpdate(joins, leaves); },
    };
}

void CorvellNakamaManager::SessionAuth() { logInfo("[Nakama]-Nakama is disabled"); }

Task<bool> CorvellNakamaManager::GetNakamaInit() {
    logInfo("[Nakama]-Nakama is disabled");
    // A finished task whose answer is no, so whoever waits for it goes on at once.
    return succeeded(false);
}

// Covers all the tasks that isReady looks at, so none of them keeps a good result from an earlier
// connection.
void CorvellNakamaManager::failAll(const Failure& failure) {
    Session = failed<SocialSession>(failure);
    Account = failed<SocialUser>(failure);
    TaskSocket = TaskFriends = failed<void>(failure);
    TaskMetadata = failed<bool>(failure);
}

// Closes the old connection, logs out, authenticates, loads the account, then saves metadata and
// fetches friends. A failed step leaves its reason in the tasks, where isReady finds it.
Routine CorvellNakamaManager::connect(float timeoutSeconds) {
    logInfo("[Nakama]-SessionAuth");
    // Nothing is awaited between this check and the setting of the flag, so a second call can't
    // slip in between.
    if (isAuthenticating || !server) co_return;
    const Busy busy(*this, isAuthenticating);
    state->user.reset();
    // They start as done because an anonymous player never reaches fetchFriends, and isReady wants
    // both to have succeeded.
    TaskFriends = TaskSocket = succeeded();

    const Task<void> closing = TimeoutAfter(*this, server->disconnect(), secondsPerRequest);
    co_await closing;  // also when there was nothing to close

    // The last session is over: a new one is made each time.
    constexpr std::time_t day = 86400;
    const std::optional<SocialSession> last = server->restore(AuthToken);
    // A session with 30 hours left is logged out; one with 20 hours left is simply allowed to
    // expire.
    if (last && last->expires > Time::now() + day) {
        logInfo("[Nakama]-LogginOut session");
        const Task<void> logout = TimeoutAfter(*this, server->logOut(*last), secondsPerRequest);
        co_await logout;
        if (!logout.hasSucceeded()) {
            logInfo("[Nakama]-Session Logout Error: {}", logout.failure().message);
            co_return failAll(logout.failure());
        }
    }

    logInfo("[Nakama]-Loggin In");
    const TaskSource<SocialSession> session;
    // Published before authentication begins, so others can already wait for it.
    Session = session.task();
    const SocialHost player = host();
    co_await authenticate(session, player, timeoutSeconds);
    const Task<SocialSession> authentication = Session;
    co_await authentication;
    // Session has failed by now, which is enough for isReady to answer false.
    if (!authentication.hasSucceeded()) co_return;
    AuthToken = authentication.value().token;
    Preferences::setText(storedKeys.socialSession, AuthToken);

    const Task<SocialUser> account = Account =
        TimeoutAfter(*this, server->account(authentication.value()), timeoutSeconds);
    co_await account;
    if (!account.hasSucceeded()) {
        logInfo("[Nakama]-Account Error: {}", account.failure().message);
        // Replaces the done state set at the start; Session itself stays good.
        TaskSocket = TaskFriends = failed<void>(account.failure());
        TaskMetadata = failed<bool>(account.failure());
        co_return;
    }
    state->user = std::make_unique<DataUserProfile>(account.value());
    // The check also adds the missing games to the profile, so it must come before the metadata is
    // saved.
    const bool hasNewGames = state->user->GetGames().CheckNewInstalledGames(player.installedGames);
    const Task<bool> metadata = TaskMetadata =
        hasNewGames ? TimeoutAfter(*this, CloudSave_Metadata(), timeoutSeconds) : succeeded(true);
    if (CurrentAuthType == AuthType::Email) co_await fetchFriends();
    // The saving runs beside the fetching of friends. Waiting here keeps isAuthenticating set
    // until it has ended, else isReady could read TaskMetadata too early.
    co_await metadata;
}

// With the account's id for a player who is signed in, else with the device's.
Routine CorvellNakamaManager::authenticate(TaskSource<SocialSession> session, SocialHost player, float timeoutSeconds) {
    const std::string& gameName = CorvellPlusSystemOptions::Instance().GameName();
    SocialServer::Variables variables = {{"firebase_project", ServiceSettings::get().project.ProjectId()},
                                         {"game_id", gameName}};
    // Without an account the id belongs to this game and device, such as "chess-123" for the game
    // chess and the vendor id 123. A signed-in player's account id replaces it whole.
    std::string customId = gameName + "-" + player.vendorId, token;
    CurrentAuthType = player.accountToken ? AuthType::Email : AuthType::Anonymous;
    if (player.accountToken) {
        const Task<std::string> proof = *player.accountToken;
        co_await proof;
        // Without this, connect would wait for a session that nobody ends.
        if (!proof.hasSucceeded()) co_return session.fail(proof.failure());
        token = proof.value();
        customId = player.accountId;
    }
    variables.emplace("anonymous", player.accountToken ? "0" : "1");
    variables.emplace("firebase_token", token);
    // The routine does not wait for the answer; connect waits for the session's task, which the
    // captured copy of the source ends.
    TimeoutAfter(*this, server->authenticate(customId, variables), timeoutSeconds)
        .onEnd([session](const Task<SocialSession>& answer) {
            answer.hasSucceeded() ? session.succeed(answer.value()) : session.fail(answer.failure());
        });
}

Routine CorvellNakamaManager::fetchFriends() {
    SocialFriends lists[4];
    // The lists are asked for one after another, so they can take 20 seconds in all. The first
    // failure ends the routine before the profile gets any of them.
    for (const FriendType type :
         {FriendType::FRIENDS, FriendType::SENT_REQUESTS, FriendType::RECEIVED_REQUESTS, FriendType::BLOCKED}) {
        const Task<SocialFriends> listing =
            TimeoutAfter(*this, server->friends(Session.value(), type, mostListed), secondsPerRequest);
        co_await listing;
        if (!listing.hasSucceeded()) {
            TaskFriends = failed<void>(listing.failure());
            co_return;
        }
        // The number of the FriendType is the index, and the calls below pick the lists by the
        // same numbers, so the enum has to keep its values within 0 to 3.
        lists[static_cast<size_t>(type)] = listing.value();
    }
    if (!state->user) co_return;
    state->user->InitFriendList(lists[0]);
    state->user->InitFriendRequestInbox(lists[2], lists[1], lists[3]);
    // A new source for each connection, made before connecting because OnSocketConnected ends it.
    // Its limit of 10 + 5 seconds covers both the connecting and the following.
    friendsFollowed = TaskSource<void>();
    constexpr float secondsToConnect = 10.0f;
    TaskFriends = TimeoutAfter(*this, friendsFollowed.task(), secondsToConnect + secondsPerRequest);
    const Task<void> connection = TaskSocket = server->connect(Session.value(), secondsToConnect);
    co_await connection;
    // Ends TaskFriends at once instead of leaving it to run into its limit.
    if (!connection.hasSucceeded()) friendsFollowed.fail(connection.failure());
}

Task<bool> CorvellNakamaManager::isReady() {
    const TaskSource<bool> answer;
    // The lambda captures nothing and takes all it needs as parameters: captures would vanish with
    // the lambda when isReady returns, while the routine still runs.
    const auto waitForAll = [](CorvellNakamaManager& client, TaskSource<bool> ready) -> Routine {
        // Both are needed, since connect can end while the friends are still being followed.
        const auto isOver = [&client] { return !client.isAuthenticating && !client.TaskFriends.isRunning(); };
        co_await until(isOver);
        const bool all = client.Session.hasSucceeded() && client.TaskSocket.hasSucceeded() &&
                         client.Account.hasSucceeded() && client.TaskMetadata.hasSucceeded() &&
                         client.TaskFriends.hasSucceeded();
        if (!all) logWarning("[Nakama]-Error awaiting one of the initialization tasks");
        // The task succeeds either way; a failed part shows only as false.
        ready.succeed(all);
    };
    startRoutine(*this, waitForAll(*this, answer), WhileHidden::GoOn);
    return answer.task();
}

void CorvellNakamaManager::OnSocketConnected() {
    logInfo("[Nakama]-Socket Connected");
    UpdateStatusAsync(CorvellPlusSystemOptions::Instance().GameName(), state->user ? state->user->userSubState : "");
    FollowCurrentFriends([this](const SocialFriends&) {
        // Ends the task that fetchFriends put into TaskFriends. If the friends are never followed,
        // its time limit ends it instead.
        friendsFollowed.succeed();
        OnFriendRequestUpdate();
        OnFriendsStatusUpdate();
        CloudSave_UserProfile();
    });
}

void CorvellNakamaManager::OnSocketErrored(const std::string& reason) {
    logInfo("[Nakama]-Socket Error Connected {}", reason);
    OnFriendRequestUpdate();
    OnFriendsStatusUpdate();
    // Makes isReady answer false even if the socket had connected before. The call after it only
    // logs, so no new connection starts here.
    TaskSocket = failed<void>({.message = reason});
    SessionAuth();
}

void CorvellNakamaManager::quit() {
    if (!server || !server->isConnected()) return;
    // The loop below still runs main thread calls, so the events and the listener are emptied
    // first, lest answers reach screens while the game ends.
    state->OnFriendsStatusUpdated = state->OnInboxStatusUpdated = state->OnFriendsPresenceUpdated = {};
    server->listener = {};
    // Each request begins once the last one has ended, and no frame brings the answers any more. A player who closes
    // the game waits for two seconds at most.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    const auto waitFor = [end](const auto& request) {
        while (request.isRunning() && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            runMainThreadCalls();
        }
    };
    waitFor(server->updateStatus(""));
    waitFor(CloudSave_PlayedTime());
    waitFor(server->disconnect());
}
