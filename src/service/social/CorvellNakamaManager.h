// The client of the social server: who is connected, his friends, what they do, and their records.
//
// It is switched off: SessionAuth and GetNakamaInit say so and do nothing, and the player stays anonymous. Whoever
// wants to switch it on gives it a server and lets them call connect() and isReady().
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/log/Log.h"
#include "engine/routines/Routine.h"
#include "engine/routines/Task.h"
#include "engine/scene/Component.h"
#include "service/backend/Event.h"
#include "service/social/DataUserProfile.h"
#include "service/social/SocialServer.h"

// What the service knows and the social client asks.
struct SocialHost {
    std::string vendorId;
    std::string accountId;                          // of who is signed in; empty: nobody
    std::optional<Task<std::string>> accountToken;  // proves it
    std::vector<std::string> installedGames;        // this one among them
};

// The player as others see him, and what changes about them. There is one beside the client.
struct SocialState {
    std::unique_ptr<DataUserProfile> user;  // none until the server has told of him
    Event<> OnFriendsStatusUpdated, OnInboxStatusUpdated, OnFriendsPresenceUpdated;

    DataFriends* friends() const { return user ? user->GetFriends() : nullptr; }
    DataFriendRequestInbox* inbox() const { return user ? user->GetFriendRequestInbox() : nullptr; }
};

// What a player tells his friends of himself.
struct StatusData {
    std::string status, sub_status;
    int currentHash = 0;  // changes with his name and avatar

    static StatusData parse(std::string_view text);
    static int hashOf(std::string_view profile);  // avatar and name, one after the other
    void fields(auto& f) {
        f("status", status);
        f("sub_status", sub_status);
        f("currentHash", currentHash);
    }
};

// Fails when the task takes longer. The task itself goes on, and nobody hears of it.
template <class Value>
Task<Value> TimeoutAfter(Component& owner, const Task<Value>& task, float seconds);

class CorvellNakamaManager : public Component {
public:
    enum class AuthType { Anonymous, Email };
    using Done = std::function<void()>;
    using Failed = std::function<void(const std::string& message)>;
    using Friends = std::function<void(const SocialFriends&)>;

    static CorvellNakamaManager* Instance();

    // set by the service before the first step
    std::function<SocialHost()> host = [] { return SocialHost{}; };
    SocialState* state = nullptr;
    std::unique_ptr<SocialServer> server;

    // switched off
    static void SessionAuth();
    static Task<bool> GetNakamaInit();
    static bool IsNakamaInit() { return false; }
    static bool IsNakamaErrored() { return false; }

    // the connection
    Routine connect(float timeoutSeconds = 15.0f);  // one at a time; a second one changes nothing
    Task<bool> isReady();                           // true once all of it stands, false when a part has failed
    bool isConnecting() const { return isAuthenticating; }
    AuthType CurrentAuthType = AuthType::Anonymous;
    Task<SocialSession> Session;  // with it, whoever likes calls the procedures of Api.h
    std::string CurrentUserId() const { return Session.hasSucceeded() ? Session.value().userId : ""; }
    std::string CurrentUserName() const { return Session.hasSucceeded() ? Session.value().username : ""; }
    bool isOpen() const { return CurrentAuthType == AuthType::Email && Session.hasSucceeded(); }

    // friends; while the connection is not open, nothing happens and nobody is called
    void ListFriendsAsync(FriendType listType, Friends friendsListed);
    void FollowCurrentFriends(Friends friendsFollowed);
    void AddFriendAsync(const std::string& friendId, Done friendAdded, Failed error);
    void DeleteFriendAsync(const std::string& friendId, Done friendDeleted, Failed error);
    void GetUsersAsync(const std::vector<std::string>& userIds,
                       std::function<void(const std::vector<SocialUser>&)> usersListed, Failed error = {});
    void GetNakamaID(const std::string& customId, std::function<void(const std::string&)> result, Failed error);
    void GetCustomID(const std::string& userId, std::function<void(const std::string&)> result, Failed error);

    using Content = std::vector<std::pair<std::string, std::string>>;
    void SendNakamaInAppNotification(const std::string& targetId, const std::string& subject, const Content& content,
                                     int code, bool persistent, Done result, Failed error);

    // what friends see of the player
    void UpdateStatusAsync(const std::string& status, const std::string& sub_status);
    void UpdateStatusAsync();  // once more
    void UpdateStatusSubState(const std::string& sub_state);

    // his account and records (Records.cpp)
    Task<bool> CloudSave_UserProfile();
    Task<bool> CloudSave_Metadata();
    Task<bool> CloudSave_PlayedTime();  // since the last time
    void DeleteAccount(Done accountDeleted, Failed error);
    void SetLeaderboardRecord(const std::string& leaderboardID, int64_t result, int64_t subResult,
                              std::function<void(const LeaderboardRecordData&)> onCorrect, Failed error,
                              const std::string& metadata = "");
    void GetLeaderboardRecords(const RecordQuery& query, std::function<void(const SocialRecordPage&)> onCorrect,
                               Failed error);

    void onCreate() override;
    void onStart() override;
    void quit();  // the game ends

private:
    Routine authenticate(TaskSource<SocialSession> session, SocialHost player, float timeoutSeconds);
    Routine fetchFriends();
    void failAll(const Failure& failure);

    void OnSocketConnected();
    void OnSocketErrored(const std::string& reason);
    void OnNotificationReveived(const SocialNotification& notification);
    void OnFriendRequestUpdate();
    void OnFriendsStatusUpdate();
    void OnFriendDeletedUpdate(const std::string& content);
    void OnFriendPresenceUpdate(const std::vector<SocialPresence>& joins, const std::vector<SocialPresence>& leaves);
    void followOnline(const std::vector<std::string>& userIds);  // what they do, from now on
    void applyPresences(const std::vector<SocialPresence>& presences);

    static constexpr int mostListed = 100;  // friends, or requests of a kind

    // Hands a task's outcome on, while this client lives.
    template <class Value, class Good>
    void whenAnswered(const Task<Value>& task, std::string_view what, Good good, Failed bad);

    inline static Ref<CorvellNakamaManager> s_instance;

    Task<SocialUser> Account;
    Task<void> TaskSocket, TaskFriends;  // done as well when there is nothing to do
    TaskSource<void> friendsFollowed;
    Task<bool> TaskMetadata;
    bool isAuthenticating = false;
    std::string AuthToken;
    double lastTimePlayed = 0.0;  // when play time was reported last, in seconds of game time
};

// ---- details

Routine failLate(std::function<void()> fail, float seconds);

template <class Value>
Task<Value> TimeoutAfter(Component& owner, const Task<Value>& task, float seconds) {
    const TaskSource<Value> source;
    task.onEnd([source](const Task<Value>& ended) {
        if (!ended.hasSucceeded()) return source.fail(ended.failure());
        if constexpr (std::is_void_v<Value>)
            source.succeed();
        else
            source.succeed(ended.value());
    });
    startRoutine(owner, failLate([source] { source.fail({.message = "The operation has timed out."}); }, seconds),
                 WhileHidden::GoOn);
    return source.task();
}

template <class Value, class Good>
void CorvellNakamaManager::whenAnswered(const Task<Value>& task, std::string_view what, Good good, Failed bad) {
    task.onEnd(*this,
               [what = std::string(what), good = std::move(good), bad = std::move(bad)](const Task<Value>& ended) {
                   if (!ended.hasSucceeded()) {
                       logInfo("[Nakama]-{} Error: {}", what, ended.failure().message);
                       if (bad) bad(ended.failure().message);
                   } else if constexpr (std::is_void_v<Value>) {
                       good();
                   } else {
                       good(ended.value());
                   }
               });
}
