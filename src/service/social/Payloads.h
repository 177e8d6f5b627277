// What the service's own procedures on the social server are asked, and what they answer. Each record is a JSON object;
// a member that holds nothing is left out.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/resources/JsonRecord.h"

namespace CorvellPlus {

using Text = std::optional<std::string>;
// An optional without a vector is left out of the JSON, while an empty vector is written as a list
// without entries.
template <class Entry>
using List = std::optional<std::vector<Entry>>;

// The values index the table of names in Payloads.cpp, so a new id belongs at the same place in
// both; adding it to only one would shift the names after it.
enum class RpcId {
    Unspecified,
    AddFriends,
    ListFriends,
    DeleteFriends,
    SetMetadata,
    RpcQueryNakamaId,
    RpcRegisterLeaderboard,
    RpcDeleteLeaderboard,
    RpcRegisterLeaderboardRecord,
    RpcSendNotification,
    QueryCustomId,
};
// Counted from 0 like its table of names, so 3 is Blocked and spelled "BLOCKED".
enum class State { Friend, InviteSent, InviteReceived, Blocked };  // of two players towards each other

std::string_view ToProtoString(RpcId id);  // as the server spells it; "???" for any other number
std::string_view ToProtoString(State state);

int64_t toScore(const Text& text);  // scores travel as texts; 0 for none, and throws what is no whole number

// The three flags are plain bools, so they are sent even when false, while an unset Text is left
// out: with only LeaderboardId set, the object holds that id and three false flags.
struct RegisterLeaderboard {
    Text UserId;
    bool CorvellPlus = false;
    Text LeaderboardId;
    bool Authoritative = false;
    Text SortOrder, ScoreOperator, ResetSchedule, Metadata;
    bool EnableRanks = false;
    // Shows f each member with its key, so one list serves whatever walks the record. The key is
    // what the server sees: renaming a member changes nothing there, renaming a key does. The
    // records below work the same way.
    void fields(auto& f) {
        f("user_id", UserId);
        f("corvell_plus", CorvellPlus);
        f("leaderboard_id", LeaderboardId);
        f("authoritative", Authoritative);
        f("sort_order", SortOrder);
        f("score_operator", ScoreOperator);
        f("reset_schedule", ResetSchedule);
        f("metadata", Metadata);
        f("enable_ranks", EnableRanks);
    }
};

struct DeleteLeaderboard {
    Text UserId;
    bool CorvellPlus = false;
    Text LeaderboardId;
    void fields(auto& f) {
        f("user_id", UserId);
        f("corvell_plus", CorvellPlus);
        f("leaderboard_id", LeaderboardId);
    }
};

struct LeaderboardRecord {
    Text UserId;
    bool CorvellPlus = false;
    Text LeaderboardId, TargetOwner, TargetUsername, ScoreDecoded, SubscoreDecoded, Metadata;
    // The text is parsed at each call, so a malformed score throws here and not when the record is
    // read.
    int64_t Score() const { return toScore(ScoreDecoded); }
    int64_t Subscore() const { return toScore(SubscoreDecoded); }
    void fields(auto& f) {
        f("user_id", UserId);
        f("corvell_plus", CorvellPlus);
        f("leaderboard_id", LeaderboardId);
        f("target_owner", TargetOwner);
        f("target_username", TargetUsername);
        f("score", ScoreDecoded);
        f("subscore", SubscoreDecoded);
        f("metadata", Metadata);
    }
};

// GetNakamaID fills UserId with the asking player and CustomId with the id to be looked up; the
// answer is the next record.
struct QueryNakamaUserID {
    Text UserId, CustomId;
    bool CorvellPlus = false;
    void fields(auto& f) {
        f("user_id", UserId);
        f("custom_id", CustomId);
        f("corvell_plus", CorvellPlus);
    }
};
struct NakamaUserID {
    Text NakamaId;
    void fields(auto& f) { f("nakama_id", NakamaId); }
};

struct QueryCustomIDUserID {
    Text UserId, QueryUserId;
    bool CorvellPlus = false;
    void fields(auto& f) {
        f("user_id", UserId);
        f("query_user_id", QueryUserId);
        f("corvell_plus", CorvellPlus);
    }
};
struct MyUserID {
    Text CustomId;
    void fields(auto& f) { f("custom_id", CustomId); }
};

struct GameMetadata {
    Text GameName;
    // 90.0 goes out as 90, and 90.5 keeps its fraction.
    float TimePlayed = 0.0f;  // seconds
    void fields(auto& f) {
        f("game_name", GameName);
        f("time_played", TimePlayed);
    }
};
struct UserMetadata {
    Text UserId;
    List<GameMetadata> Games;
    bool CorvellPlus = false;
    void fields(auto& f) {
        f("user_id", UserId);
        f("games", Games);
        f("corvell_plus", CorvellPlus);
    }
};

// One entry of a notification's content, which travels as a list of such pairs and not as one
// object.
struct NotificationContent {
    Text Key, Value;
    void fields(auto& f) {
        f("key", Key);
        f("value", Value);
    }
};
struct NotificationPayload {
    Text UserId;
    bool CorvellPlus = false;
    Text TargetUserId, Subject;
    List<NotificationContent> Content;
    // The default 0 is not fit to send: SendNakamaInAppNotification refuses codes below 1, while
    // the record itself checks nothing.
    int Code = 0;
    bool Persistent = false;
    void fields(auto& f) {
        f("user_id", UserId);
        f("corvell_plus", CorvellPlus);
        f("target_user_id", TargetUserId);
        f("subject", Subject);
        f("content", Content);
        f("code", Code);
        f("persistent", Persistent);
    }
};

// Adding and deleting need the same members, so both names below stand for this one type, and
// overloads cannot tell them apart.
struct FriendsRequest {
    Text UserId;
    List<std::string> Ids;
    bool CorvellPlus = false;
    void fields(auto& f) {
        f("user_id", UserId);
        f("ids", Ids);
        f("corvell_plus", CorvellPlus);
    }
};
using AddFriendsRequest = FriendsRequest;
using DeleteFriendsRequest = FriendsRequest;

struct ListFriendsRequest {
    Text UserId;
    bool CorvellPlus = false;
    // Left unset it still goes out, as 0, which is Friend in the enum; inside this struct the
    // member's name hides that enum.
    int State = 0;
    void fields(auto& f) {
        f("user_id", UserId);
        f("corvell_plus", CorvellPlus);
        f("state", State);
    }
};

struct User {
    Text Id, Username, DisplayName, AvatarUrl, LangTag, Location, Timezone, Metadata, FacebookId, GoogleId,
        GamecenterId, SteamId;
    bool Online = false;
    int EdgeCount = 0;
    Text CreateTime, UpdateTime, FacebookInstantGameId, AppleId;
    void fields(auto& f) {
        f("id", Id);
        f("username", Username);
        f("display_name", DisplayName);
        f("avatar_url", AvatarUrl);
        f("lang_tag", LangTag);
        f("location", Location);
        f("timezone", Timezone);
        f("metadata", Metadata);
        f("facebook_id", FacebookId);
        f("google_id", GoogleId);
        f("gamecenter_id", GamecenterId);
        f("steam_id", SteamId);
        f("online", Online);
        f("edge_count", EdgeCount);
        f("create_time", CreateTime);
        f("update_time", UpdateTime);
        f("facebook_instant_game_id", FacebookInstantGameId);
        f("apple_id", AppleId);
    }
};
using UserRecord = User;
struct Friend {
    // The type is written through its alias because the member takes the name User inside this
    // struct.
    std::optional<UserRecord> User;
    int State = 0;
    Text UpdateTime;
    bool CorvellPlus = false;
    void fields(auto& f) {
        f("user", User);
        f("state", State);
        f("update_time", UpdateTime);
        f("corvell_plus", CorvellPlus);
    }
};
struct FriendList {
    List<Friend> Friends;
    void fields(auto& f) { f("friends", Friends); }
};

Json withoutAbsent(const Json& value);  // drops what holds nothing, at any depth; whole numbers have no point

template <class Payload>
std::string toPayload(const Payload& payload) {
    // fields is not const, so the writer cannot walk the caller's const record and gets a copy.
    Payload copy = payload;
    return withoutAbsent(RecordWriter::toJson(copy)).write();
}

}  // namespace CorvellPlus
