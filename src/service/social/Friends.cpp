// Friends, requests between players, and what they see of each other.
#include <algorithm>

#include "engine/log/Log.h"
#include "framework/tools/Utf8.h"
#include "service/social/Api.h"
#include "service/social/CorvellNakamaManager.h"

namespace Api = CorvellPlus::Api;

// Text that is no such record, or that throws while it is read, gives a StatusData with its
// defaults, so one bad presence does not stop the loop in applyPresences.
StatusData StatusData::parse(std::string_view text) {
    try {
        return readRecord<StatusData>(text).value_or(StatusData{});
    } catch (const std::exception&) {
        return {};
    }
}

// The same in all of the maker's games, so it counts the units of UTF-16.
int StatusData::hashOf(std::string_view profile) {
    constexpr uint32_t start = 5381, factor = 33, join = 1566083941;
    // Units go in turn to the two sums, the first to sums[0], and the unsigned arithmetic wraps at
    // 32 bits, which the result relies on. For "a" (97) sums[0] becomes (5381 * 33) ^ 97 = 177604
    // and sums[1] stays 5381; joined and wrapped, that gives 372029373.
    uint32_t sums[2] = {start, start};
    size_t place = 0;
    const auto mix = [&](uint32_t unit) {
        uint32_t& sum = sums[place++ % 2];
        sum = (sum * factor) ^ unit;
    };
    while (!profile.empty()) {
        const auto code = static_cast<uint32_t>(takeCodePoint(profile));
        constexpr uint32_t firstPair = 0x10000, highStart = 0xd800, lowStart = 0xdc00, half = 10, lowBits = 0x3ff;
        if (code == 0) break;
        if (code < firstPair) {
            mix(code);
        } else {
            // U+1F600 leaves 0xf600 after the subtraction: its upper bits, 0x3d, give 0xd83d and
            // its lower ten, 0x200, give 0xde00. The high half must go first, as the two land in
            // different sums.
            mix(highStart + ((code - firstPair) >> half));
            mix(lowStart + ((code - firstPair) & lowBits));
        }
    }
    return static_cast<int>(sums[0] + sums[1] * join);
}

// asking for them

void CorvellNakamaManager::ListFriendsAsync(FriendType listType, Friends friendsListed) {
    // Without an open session no request goes out and friendsListed is not called; a failed
    // listing is not reported to the caller either, as no Failed handler is passed on.
    if (isOpen())
        whenAnswered(server->friends(Session.value(), listType, mostListed), "Friend listing", std::move(friendsListed),
                     {});
}

// friendsFollowed does not wait for the presences: followOnline sends its own request, and that
// answer is applied when it comes, provided the player has a friend list by then.
void CorvellNakamaManager::FollowCurrentFriends(Friends friendsFollowed) {
    ListFriendsAsync(FriendType::FRIENDS,
                     [this, friendsFollowed = std::move(friendsFollowed)](const SocialFriends& all) {
                         std::vector<std::string> ids;
                         for (const SocialFriend& entry : all) ids.push_back(entry.user.id);
                         followOnline(ids);
                         if (friendsFollowed) friendsFollowed(all);
                     });
}

// The new friend is followed only once the server has accepted the request. state->friends() is
// not changed here, and while isOpen() is false neither callback runs.
void CorvellNakamaManager::AddFriendAsync(const std::string& friendId, Done friendAdded, Failed error) {
    if (!isOpen()) return;
    whenAnswered(
        server->addFriend(Session.value(), friendId), "Friend adding",
        [this, friendId, friendAdded = std::move(friendAdded)] {
            followOnline({friendId});
            if (friendAdded) friendAdded();
        },
        std::move(error));
}

void CorvellNakamaManager::DeleteFriendAsync(const std::string& friendId, Done friendDeleted, Failed error) {
    if (!isOpen()) return;
    whenAnswered(
        server->deleteFriend(Session.value(), friendId), "Friend deleting",
        [this, friendId, friendDeleted = std::move(friendDeleted)] {
            // Comes only after the deletion succeeded, so that a failed one leaves his presence
            // updates running.
            server->unfollow(friendId);
            if (friendDeleted) friendDeleted();
        },
        std::move(error));
}

void CorvellNakamaManager::GetUsersAsync(const std::vector<std::string>& userIds,
                                         std::function<void(const std::vector<SocialUser>&)> usersListed,
                                         Failed error) {
    if (isOpen())
        whenAnswered(server->users(Session.value(), userIds), "GetUsersAsync", std::move(usersListed),
                     std::move(error));
}

void CorvellNakamaManager::GetNakamaID(const std::string& customId, std::function<void(const std::string&)> result,
                                       Failed error) {
    if (!isOpen()) return;
    const CorvellPlus::QueryNakamaUserID query{.UserId = CurrentUserId(), .CustomId = customId, .CorvellPlus = true};
    whenAnswered(
        Api::RpcQueryNakamaIdAsync(*server, Session.value(), query), "GetNakamaID",
        [result = std::move(result)](const CorvellPlus::NakamaUserID& found) {
            if (result) result(found.NakamaId.value_or(""));
        },
        std::move(error));
}

// The query names two players: its UserId is the one who asks, its QueryUserId the one whose
// custom id is wanted.
void CorvellNakamaManager::GetCustomID(const std::string& userId, std::function<void(const std::string&)> result,
                                       Failed error) {
    if (!isOpen()) return;
    const CorvellPlus::QueryCustomIDUserID query{.UserId = CurrentUserId(), .QueryUserId = userId, .CorvellPlus = true};
    whenAnswered(
        Api::QueryCustomIdAsync(*server, Session.value(), query), "GetCustomID",
        [result = std::move(result)](const CorvellPlus::MyUserID& found) {
            if (result) result(found.CustomId.value_or(""));
        },
        std::move(error));
}

void CorvellNakamaManager::SendNakamaInAppNotification(const std::string& targetId, const std::string& subject,
                                                       const Content& content, int code, bool persistent, Done result,
                                                       Failed error) {
    // Tells the caller at once, before anything is sent. It holds error by reference, so it must
    // not be used after error is moved into whenAnswered at the end.
    const auto refuse = [&](const char* why) {
        if (error) error(why);
    };
    if (CurrentAuthType == AuthType::Anonymous) return refuse("Anonymous user cannot send notifications");
    if (!Session.hasSucceeded()) return refuse("Session not completed");
    if (code <= 0) return refuse("Invalid code,CODE parameter has to be > 0");

    // Content starts as an empty vector, not as an empty optional, because the loop below pushes
    // through it with ->.
    CorvellPlus::NotificationPayload payload{.UserId = CurrentUserId(),
                                             .CorvellPlus = true,
                                             .TargetUserId = targetId,
                                             .Subject = subject,
                                             .Content = std::vector<CorvellPlus::NotificationContent>(),
                                             .Code = code,
                                             .Persistent = persistent};
    for (const auto& [key, value] : content) payload.Content->push_back({.Key = key, .Value = value});
    const auto tell = [result = std::move(result)] {
        if (result) result();
    };
    whenAnswered(Api::RpcSendNotificationAsync(*server, Session.value(), payload), "SendNakamaInAppNotification", tell,
                 std::move(error));
}

// what they see of the player

void CorvellNakamaManager::UpdateStatusAsync(const std::string& status, const std::string& sub_status) {
    // The profile here changes even while the socket is down, so the overload without arguments
    // can send that status later.
    if (!isOpen() || !state->user) return;
    DataUserProfile& user = *state->user;
    user.ChangeStatus(status, sub_status);
    if (!server->isConnected()) return;
    // looksNew hashes avatarId and username in this same order; if the two places differed,
    // unchanged profiles would look changed.
    const int hash = StatusData::hashOf(user.avatarId + user.username);
    whenAnswered(
        server->updateStatus(writeRecord(StatusData{status, sub_status, hash})), "UpdateStatusAsync", [] {},
        [this](const std::string& reason) { OnSocketErrored(reason); });
}

// Sends the present status again, for instance after CloudSave_UserProfile, when its hash has to
// follow a new name or avatar.
void CorvellNakamaManager::UpdateStatusAsync() {
    if (state->user) UpdateStatusAsync(state->user->userState, state->user->userSubState);
}
void CorvellNakamaManager::UpdateStatusSubState(const std::string& sub_state) {
    if (state->user) UpdateStatusAsync(state->user->userState, sub_state);
}

// what the server says by itself

void CorvellNakamaManager::OnNotificationReveived(const SocialNotification& notification) {
    // Each notification fetches the inbox again. Code -2 needs no more, code 1 also handles the
    // deletion, and any other code, such as 5, also refreshes the friends.
    constexpr int requestsChanged = -2, friendDeleted = 1;
    OnFriendRequestUpdate();
    if (notification.code == friendDeleted)
        OnFriendDeletedUpdate(notification.content);
    else if (notification.code != requestsChanged)
        OnFriendsStatusUpdate();
}

// The lists are asked for one after the other, because SetFriendRequests replaces the whole inbox
// and needs all three together; if one fails, the inbox stays as it was. The earlier lists are
// captured as copies, since each callback gets only a reference.
void CorvellNakamaManager::OnFriendRequestUpdate() {
    ListFriendsAsync(FriendType::BLOCKED, [this](const SocialFriends& blocked) {
        ListFriendsAsync(FriendType::RECEIVED_REQUESTS, [this, blocked](const SocialFriends& received) {
            ListFriendsAsync(FriendType::SENT_REQUESTS, [this, blocked, received](const SocialFriends& sent) {
                if (!state->inbox()) return;
                state->inbox()->SetFriendRequests(received, sent, blocked);
                state->OnInboxStatusUpdated.raise();
            });
        });
    });
}

void CorvellNakamaManager::OnFriendsStatusUpdate() {
    ListFriendsAsync(FriendType::FRIENDS, [this](const SocialFriends& all) {
        if (!state->friends()) return;
        // Merges instead of replacing, so the presences received so far survive.
        state->friends()->AddFriend(all);
        state->OnFriendsStatusUpdated.raise();
    });
}

// If the content names another player, he is removed here first, since the refresh through
// AddFriend would not drop him. If it names the player himself, it does not tell which friend is
// gone, so the list is fetched and replaced as a whole.
void CorvellNakamaManager::OnFriendDeletedUpdate(const std::string& content) {
    const std::string userId = Json::parse(content).value_or(Json())["user_id"].text();
    if (userId != CurrentUserId()) {
        if (state->friends()) state->friends()->RemoveFriend(userId);
        return OnFriendsStatusUpdate();
    }
    ListFriendsAsync(FriendType::FRIENDS, [this](const SocialFriends& all) {
        if (!state->friends()) return;
        state->friends()->SetFriends(all);
        state->OnFriendsStatusUpdated.raise();
    });
}

// Applies the presences in the answer at once, but does not raise OnFriendsPresenceUpdated for
// them.
void CorvellNakamaManager::followOnline(const std::vector<std::string>& userIds) {
    whenAnswered(server->follow(userIds), "Following", [this](const auto& presences) { applyPresences(presences); },
                 {});
}

void CorvellNakamaManager::applyPresences(const std::vector<SocialPresence>& presences) {
    if (!state->friends()) return;
    for (const auto& [userId, text] : presences) {
        const StatusData status = StatusData::parse(text);
        state->friends()->UpdateFriendStatus(userId, status.status, status.sub_status);
    }
}

void CorvellNakamaManager::OnFriendPresenceUpdate(const std::vector<SocialPresence>& joins,
                                                  const std::vector<SocialPresence>& leaves) {
    if (CurrentAuthType == AuthType::Anonymous) return;
    std::vector<SocialPresence> presences = joins;
    for (const SocialPresence& gone : leaves) {
        // A player in both lists has changed his status rather than left. With joins 1 and 2 and
        // leaves 1 and 3, only 3 is added as gone; without this test 1 would end as offline.
        const bool isBack = std::ranges::find(joins, gone.userId, &SocialPresence::userId) != joins.end();
        if (!isBack) presences.push_back({.userId = gone.userId, .status = ""});
    }
    applyPresences(presences);

    // Compares the hash a friend sends with that of the avatar and name known here; a difference
    // means that the copy here is out of date. Leaves are not tested, as they bring no new hash.
    const auto looksNew = [this](const SocialPresence& joined) {
        if (!state->friends() || joined.userId == CurrentUserId()) return false;
        const DataFriendProfile* known = state->friends()->GetProfileByID(joined.userId);
        const std::string profile = known ? known->userProfile.avatarId + known->userProfile.username : "";
        return StatusData::parse(joined.status).currentHash != StatusData::hashOf(profile);
    };
    // One differing friend is enough, as the refresh fetches the whole list. The event below does
    // not wait for it: new names are announced later by OnFriendsStatusUpdated.
    if (std::ranges::any_of(joins, looksNew)) OnFriendsStatusUpdate();
    state->OnFriendsPresenceUpdated.raise();
}
