/*
 * Keeps in memory what the client knows of the player, his friends and the requests between them,
 * filled from the social server's records. A profile is built from a SocialUser; the player's own
 * gets its friend list and inbox later through the Init methods, and until then their getters give
 * null. The rest edits or queries two vectors, searched from front to back by user id. Pointers
 * from the lookups hold only until their vector next changes.
 */
#include "service/social/DataUserProfile.h"

#include <fmt/chrono.h>
#include <utility>

#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "framework/tools/Utf8.h"

std::string timeNow() { return fmt::format("{:%Y-%m-%dT%H:%M:%S}.0000000Z", fmt::gmtime(Time::now())); }

namespace {

// A player without a display name is shown by the start of his username: firstCharacters is asked
// for 4, so "marianne" becomes "Usermari".
std::string shownName(const SocialUser& user) {
    return user.displayName.empty() ? fmt::format("User{}", firstCharacters(user.username, 4)) : user.displayName;
}

}  // namespace

// requests

DataFriendRequestInbox::FriendRequest::FriendRequest(const SocialFriend& entry)
    : userId(entry.user.id),
      username(shownName(entry.user)),
      avatarId(entry.user.avatarUrl),
      sentTime(entry.updateTime),
      status(static_cast<RequestStatus>(entry.state)) {}

// Replaces everything but userId and isNew; the id stays because the inbox tells requests apart by
// it.
void DataFriendRequestInbox::FriendRequest::UpdateRequestStatus(RequestStatus newStatus, std::string name,
                                                                std::string avatar, std::string time) {
    status = newStatus;
    username = std::move(name);
    avatarId = std::move(avatar);
    sentTime = std::move(time);
}

// The old requests go first, or they would win over the new ones. As AddFriendRequest keeps the
// first entry of a player, the order of the lists decides: one who is in both recieved and blocked
// stays Recieved.
void DataFriendRequestInbox::SetFriendRequests(const SocialFriends& recieved, const SocialFriends& sent,
                                               const SocialFriends& blocked) {
    requests.clear();
    for (const SocialFriends& list : {recieved, sent, blocked}) AddFriendRequest(list);
}

void DataFriendRequestInbox::AddFriendRequest(const FriendRequest& request) {
    if (!HasFriendRequest(request.userId)) requests.push_back(request);
}
void DataFriendRequestInbox::AddFriendRequest(const SocialFriends& friendList) {
    for (const SocialFriend& entry : friendList) AddFriendRequest(FriendRequest(entry));
}
void DataFriendRequestInbox::RemoveFriendRequests(const std::string& userId) {
    std::erase_if(requests, [&](const FriendRequest& request) { return request.userId == userId; });
}

const DataFriendRequestInbox::FriendRequest* DataFriendRequestInbox::GetFriendRequest(std::string_view id) const {
    const auto found = std::ranges::find(requests, id, &FriendRequest::userId);
    return found == requests.end() ? nullptr : &*found;
}

// Null has two meanings here: no request of that player, or one that is sent, accepted or blocked.
const DataFriendRequestInbox::FriendRequest* DataFriendRequestInbox::GetPendingFriendRequest(
    std::string_view id) const {
    const FriendRequest* request = GetFriendRequest(id);
    return request && request->status == RequestStatus::Recieved ? request : nullptr;
}

std::vector<DataFriendRequestInbox::FriendRequest> DataFriendRequestInbox::GetPendingFriendRequests() const {
    std::vector<FriendRequest> pending;
    std::ranges::copy_if(requests, std::back_inserter(pending),
                         [](const FriendRequest& request) { return request.status == RequestStatus::Recieved; });
    return pending;
}

// Accepted requests appear neither here nor among the pending ones.
std::vector<DataFriendRequestInbox::FriendRequest> DataFriendRequestInbox::GetSentAndBlockedFriendRequests() const {
    std::vector<FriendRequest> others;
    std::ranges::copy_if(requests, std::back_inserter(others), [](const FriendRequest& request) {
        return request.status == RequestStatus::Sent || request.status == RequestStatus::Blocked;
    });
    return others;
}

// a player

DataUserProfile::DataUserProfile(const SocialUser& user)
    : userId(user.id),
      username(shownName(user)),
      userStatus(user.online ? UserStatus::Online : UserStatus::Offline),
      lastConnection(user.updateTime),
      avatarId(user.avatarUrl),
      gameData(user.metadata) {}

// Defined here, where DataFriends is complete: in the header it is only declared ahead of this
// class, and a unique_ptr cannot delete such a type.
DataUserProfile::~DataUserProfile() = default;
// The declared destructor suppresses the implicit moves, and the unique_ptr members rule out
// copies; without these two the vector in DataFriends could neither grow nor close a gap.
DataUserProfile::DataUserProfile(DataUserProfile&&) noexcept = default;
DataUserProfile& DataUserProfile::operator=(DataUserProfile&&) noexcept = default;

// Stamps lastConnection at each call, leaving included. "away" gives Away, "Chess" with "level 3"
// gives Online with both texts kept, and an empty status gives Offline and drops the sub status.
void DataUserProfile::ChangeStatus(std::string_view status, std::string_view sub_status) {
    lastConnection = timeNow();
    userState = status;
    userSubState = status.empty() ? "" : sub_status;
    userStatus = status.empty() ? UserStatus::Offline : status == "away" ? UserStatus::Away : UserStatus::Online;
}

// Only the first call builds the list; a later one ignores its argument, so newer entries have to
// come through SetFriends or AddFriend.
DataFriends& DataUserProfile::InitFriendList(const SocialFriends& friends) {
    if (!friendData) friendData = std::make_unique<DataFriends>(friends);
    return *friendData;
}

DataFriendRequestInbox& DataUserProfile::InitFriendRequestInbox(const SocialFriends& recieved,
                                                                const SocialFriends& sent,
                                                                const SocialFriends& blocked) {
    if (!friendRequestInbox) friendRequestInbox = std::make_unique<DataFriendRequestInbox>(recieved, sent, blocked);
    return *friendRequestInbox;
}

// friends

void DataFriends::SetFriends(const SocialFriends& friendList) {
    friends.clear();
    for (const SocialFriend& entry : friendList) friends.emplace_back(entry);
}

// A known friend keeps his status, his presence and his addTimestamp, and friends missing from the
// list stay. Each entry is looked up anew, so one listed twice is added once.
void DataFriends::AddFriend(const SocialFriends& friendList) {
    for (const SocialFriend& entry : friendList) {
        if (DataFriendProfile* known = GetProfileByID(entry.user.id)) {
            known->userProfile.username = shownName(entry.user);
            known->userProfile.avatarId = entry.user.avatarUrl;
        } else {
            friends.emplace_back(entry);
        }
    }
}

void DataFriends::RemoveFriend(std::string_view id) {
    std::erase_if(friends, [&](const DataFriendProfile& other) { return other.userProfile.userId == id; });
}

// Marks the entry but keeps it in the list, so he still counts for HasFriends and HasOnlineFriends
// but no longer for GetAddedFriends.
void DataFriends::BlockFriend(std::string_view id) {
    if (DataFriendProfile* blocked = GetProfileByID(id)) blocked->status = DataFriendProfile::FriendStatus::Blocked;
}

void DataFriends::UpdateFriendStatus(std::string_view userId, std::string_view status, std::string_view sub_status) {
    if (DataFriendProfile* changed = GetProfileByID(userId)) changed->userProfile.ChangeStatus(status, sub_status);
}

DataFriendProfile* DataFriends::GetProfileByID(std::string_view id) {
    const auto found =
        std::ranges::find_if(friends, [&](const DataFriendProfile& other) { return other.userProfile.userId == id; });
    return found == friends.end() ? nullptr : &*found;
}

bool DataFriends::IsBlockedInFriendList(std::string_view id) {
    const DataFriendProfile* profile = GetProfileByID(id);
    return profile && profile->status == DataFriendProfile::FriendStatus::Blocked;
}

// With one friend Blocked and Online and another Added and Away this is true, yet GetOnlineFriends
// gives 0: Away is not Online, and that count wants Added as well.
bool DataFriends::HasOnlineFriends() const {
    return std::ranges::any_of(
        friends, [](const DataFriendProfile& other) { return other.userProfile.userStatus == UserStatus::Online; });
}

int DataFriends::GetOnlineFriends() const {
    return static_cast<int>(std::ranges::count_if(friends, [](const DataFriendProfile& other) {
        return other.status == DataFriendProfile::FriendStatus::Added &&
               other.userProfile.userStatus == UserStatus::Online;
    }));
}

int DataFriends::GetAddedFriends() const {
    return static_cast<int>(
        std::ranges::count(friends, DataFriendProfile::FriendStatus::Added, &DataFriendProfile::status));
}
