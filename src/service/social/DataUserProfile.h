// What is known of players: the one who plays here, with his friends and the requests between them, and each friend.
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "service/social/DataGames.h"
#include "service/social/SocialServer.h"

enum class UserStatus { Online, Offline, Away, Busy, Invisible, Invalid };

std::string timeNow();  // UTC, as "2027-01-01T10:20:30.0000000Z"

// Requests to be friends, at most one for each player.
class DataFriendRequestInbox {
public:
    enum class RequestStatus { Accepted, Sent, Recieved, Blocked };  // numbered as the server's FriendType

    struct FriendRequest {
        std::string userId, username, avatarId, sentTime;
        RequestStatus status = RequestStatus::Recieved;
        bool isNew = false;

        FriendRequest() = default;
        explicit FriendRequest(const SocialFriend& entry);
        void UpdateRequestStatus(RequestStatus newStatus, std::string name, std::string avatar, std::string time);
    };

    DataFriendRequestInbox(const SocialFriends& recieved, const SocialFriends& sent, const SocialFriends& blocked) {
        SetFriendRequests(recieved, sent, blocked);
    }
    void SetFriendRequests(const SocialFriends& recieved, const SocialFriends& sent, const SocialFriends& blocked);
    void AddFriendRequest(const FriendRequest& request);  // unless there is one of that player
    void AddFriendRequest(const SocialFriends& friendList);
    void RemoveFriendRequests(const std::string& userId);

    const std::vector<FriendRequest>& GetFriendRequests() const { return requests; }
    bool HasFriendRequest(std::string_view id) const { return GetFriendRequest(id) != nullptr; }
    const FriendRequest* GetFriendRequest(std::string_view id) const;  // none: there is no such request
    const FriendRequest* GetPendingFriendRequest(std::string_view id) const;
    std::vector<FriendRequest> GetPendingFriendRequests() const;
    std::vector<FriendRequest> GetSentAndBlockedFriendRequests() const;

private:
    std::vector<FriendRequest> requests;
};

class DataFriends;

class DataUserProfile {
public:
    explicit DataUserProfile(const SocialUser& user);
    ~DataUserProfile();
    DataUserProfile(DataUserProfile&&) noexcept;
    DataUserProfile& operator=(DataUserProfile&&) noexcept;

    std::string userId, username, useremail;
    std::string userState, userSubState;  // what he does: a game's name, or "away"
    UserStatus userStatus = UserStatus::Offline;
    std::string lastConnection, avatarId;

    // Any word but "away" means that he is online; none that he has left.
    void ChangeStatus(std::string_view status, std::string_view sub_status);

    // for the one who plays here; none until they were fetched
    DataFriends& InitFriendList(const SocialFriends& friends);  // what is there already stays
    DataFriendRequestInbox& InitFriendRequestInbox(const SocialFriends& recieved, const SocialFriends& sent,
                                                   const SocialFriends& blocked);
    DataFriendRequestInbox* GetFriendRequestInbox() const { return friendRequestInbox.get(); }
    DataFriends* GetFriends() const { return friendData.get(); }
    DataGames& GetGames() { return gameData; }

private:
    std::unique_ptr<DataFriendRequestInbox> friendRequestInbox;
    std::unique_ptr<DataFriends> friendData;
    DataGames gameData;
};

struct DataFriendProfile {
    enum class FriendStatus { Added, Sent, Received, Blocked };  // numbered as the server's FriendType

    explicit DataFriendProfile(const SocialFriend& entry)
        : userProfile(entry.user), status(static_cast<FriendStatus>(entry.state)), addTimestamp(entry.updateTime) {}

    DataUserProfile userProfile;
    FriendStatus status;
    std::string addTimestamp;
};

class DataFriends {
public:
    explicit DataFriends(const SocialFriends& friendList) { SetFriends(friendList); }
    void SetFriends(const SocialFriends& friendList);
    void AddFriend(const SocialFriends& friendList);  // known ones get their newest name and avatar
    void RemoveFriend(std::string_view id);
    void BlockFriend(std::string_view id);
    void UpdateFriendStatus(std::string_view userId, std::string_view status, std::string_view sub_status);

    const std::vector<DataFriendProfile>& Friends() const { return friends; }
    DataFriendProfile* GetProfileByID(std::string_view id);  // none: there is no such friend
    bool IsInFriendList(std::string_view id) { return GetProfileByID(id) != nullptr; }
    bool IsBlockedInFriendList(std::string_view id);
    bool HasFriends() const { return !friends.empty(); }
    bool HasAddedFriends() const { return GetAddedFriends() > 0; }
    bool HasOnlineFriends() const;  // whatever they are to him
    int GetOnlineFriends() const;   // how many real ones
    int GetAddedFriends() const;

private:
    std::vector<DataFriendProfile> friends;
};
