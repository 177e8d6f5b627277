// The server on which the players of all the maker's games are friends. This game ships no way to reach one: the client
// is switched off. What is here lets it be switched on, and tried.
#pragma once

#include <ctime>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/routines/Task.h"

struct SocialSession {
    std::string token, userId, username;
    std::time_t expires = 0;
};

struct SocialUser {
    std::string id, username, displayName;
    std::string avatarUrl;  // carries the avatar's id
    std::string metadata;   // JSON: his games
    bool online = false;
    std::string updateTime;
};

enum class FriendType { FRIENDS, SENT_REQUESTS, RECEIVED_REQUESTS, BLOCKED };  // the server's own numbers

struct SocialFriend {
    SocialUser user;
    FriendType state = FriendType::FRIENDS;
    std::string updateTime;
};
using SocialFriends = std::vector<SocialFriend>;

struct SocialPresence {
    std::string userId, status;  // the status is a StatusData, as a text
};

struct SocialNotification {
    int code = 0;
    std::string content;
};

struct LeaderboardRecordData {
    std::string createTime, expiryTime, leaderboardId;
    int maxNumScore = 0;
    std::string metadata;
    int numScore = 0;
    std::string ownerId, rank, score, subscore, updateTime, username;
};

struct SocialRecordPage {
    std::vector<LeaderboardRecordData> records, ownerRecords;
    std::string nextCursor, prevCursor;
};

// Which records are wanted: a page of all, or the one that holds an owner's.
struct RecordQuery {
    std::string leaderboardId;
    std::vector<std::string> owners = {};
    std::string around = {};  // an owner; empty: the page starts at the cursor
    int limit = 20;
    std::string cursor = {};
};

class SocialServer {
public:
    virtual ~SocialServer() = default;

    // sessions
    using Variables = std::map<std::string, std::string>;
    virtual Task<SocialSession> authenticate(const std::string& customId, const Variables& variables) = 0;
    virtual std::optional<SocialSession> restore(const std::string& token) = 0;  // none if it is no session
    virtual Task<void> logOut(const SocialSession& session) = 0;

    // the player's own account
    virtual Task<SocialUser> account(const SocialSession& session) = 0;
    virtual Task<void> updateAccount(const SocialSession& session, const std::string& displayName,
                                     const std::string& avatarUrl) = 0;
    virtual Task<void> deleteAccount(const SocialSession& session) = 0;

    // others
    virtual Task<SocialFriends> friends(const SocialSession& session, FriendType state, int limit) = 0;
    virtual Task<void> addFriend(const SocialSession& session, const std::string& userId) = 0;
    virtual Task<void> deleteFriend(const SocialSession& session, const std::string& userId) = 0;
    virtual Task<std::vector<SocialUser>> users(const SocialSession& session, const std::vector<std::string>& ids) = 0;

    // records, and the service's own procedures
    virtual Task<LeaderboardRecordData> writeRecord(const SocialSession& session, const std::string& leaderboardId,
                                                    int64_t score, int64_t subscore, const std::string& metadata) = 0;
    virtual Task<SocialRecordPage> records(const SocialSession& session, const RecordQuery& query) = 0;
    virtual Task<std::string> call(const SocialSession& session, std::string_view procedure,
                                   const std::string& payload) = 0;

    // The line on which the server speaks by itself. Whatever it says comes on the main thread, in its order.
    virtual Task<void> connect(const SocialSession& session, float timeoutSeconds) = 0;  // and appear online
    virtual Task<void> disconnect() = 0;
    virtual bool isConnected() const = 0;
    virtual Task<std::vector<SocialPresence>> follow(const std::vector<std::string>& userIds) = 0;
    virtual void unfollow(const std::string& userId) = 0;
    virtual Task<void> updateStatus(const std::string& status) = 0;  // empty: none

    struct Listener {
        std::function<void()> onConnected = [] {}, onDisconnected = [] {};
        std::function<void(const std::string& reason)> onError = [](const auto&) {};
        std::function<void(const SocialNotification&)> onNotification = [](const auto&) {};
        std::function<void(const std::vector<SocialPresence>& joins, const std::vector<SocialPresence>& leaves)>
            onPresence = [](const auto&, const auto&) {};
    } listener;
};
