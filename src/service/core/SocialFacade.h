// Friends, profile and records, for the game and the service's screens. Each operation says at once why it can't be
// done, in the error callback; any callback may be left out.
//
// Nearly all of it is for hosts. As long as the social client is switched off (CorvellNakamaManager), the player is
// anonymous and has no friends.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "service/core/SocialScriptable.h"
#include "service/social/CorvellNakamaManager.h"

struct LeaderboardData {
    std::vector<LeaderboardRecordData> records;
    std::string nextPageCursor, prevPageCursor;
};

class SocialFacade : public SocialState {
public:
    using Done = std::function<void()>;
    using Failed = std::function<void(const std::string& why)>;
    using FriendRequest = DataFriendRequestInbox::FriendRequest;

    // the player; what there is none of is empty, 0 or none
    DataUserProfile* User() const { return user.get(); }
    bool IsUserAvailable() const { return user != nullptr; }
    bool IsFriendDataReady() const { return friends() != nullptr; }
    bool IsInboxDataReady() const { return inbox() != nullptr; }
    static bool IsSocialSystemInitialised() { return CorvellNakamaManager::IsNakamaInit(); }
    DataGames* GetGamesData() const { return user ? &user->GetGames() : nullptr; }
    std::string GetUserId() const { return user ? user->userId : ""; }
    std::string GetUserName() const { return user ? user->username : ""; }
    std::string GetAvatarId() const { return user ? user->avatarId : ""; }
    std::string GetUserEmail() const;  // "guest" for an anonymous one
    bool IsDisplayNameModified() const;
    bool SetUserName(std::string_view name);  // false: there is no profile, as with the next
    bool SetUserEmail(std::string_view email);
    bool SetAvatarId(std::string_view id);
    bool SetUserStatus(std::string_view status, std::string_view sub_status);
    static void SetUserSubStatus(const std::string& subStatus);
    void LogoutUser() { user.reset(); }
    static std::string GetRandomName();  // "user" and a number
    static std::string GetSocialUserState();
    static const SocialScriptable& GetSocialScriptable() { return SocialScriptable::get(); }
    static std::string GetAvatarSprite(std::string_view avatarId);  // a sprite's name; empty if there are no avatars

    // his games
    int GetInstalledGameCount() const;
    bool IsGameInstalled(std::string_view a_gameId) const;
    void UpdateGames(const std::vector<std::string>& a_gamesList);

    // his friends
    bool IsFriend(std::string_view userId) const;
    bool HasFriends() const { return GetFriendCount() > 0; }
    int GetFriendCount() const { return friends() ? static_cast<int>(friends()->Friends().size()) : 0; }
    int GetAddedFriendCount() const { return friends() ? friends()->GetAddedFriends() : 0; }
    int GetOnlineFriendCount() const { return friends() ? friends()->GetOnlineFriends() : 0; }
    int GetFriendRequestCount() const { return inbox() ? static_cast<int>(inbox()->GetFriendRequests().size()) : 0; }
    std::vector<FriendRequest> GetIncomingPendingFriendRequests() const;
    std::vector<FriendRequest> GetIncomingFriendRequests() const;  // those that he sent or blocked
    void SendFriendRequest(const std::string& a_guid, Done onComplete = {}, Failed onErrorAction = {});
    void AcceptFriendRequest(const FriendRequest& a_request, Done onComplete, Failed onErrorAction);
    void DeclineFriendRequest(const FriendRequest& a_request, Done onComplete = {}, Failed onErrorAction = {});
    void DeleteFriend(const std::string& userId, Done onComplete = {}, Failed onErrorAction = {});
    void CheckDeepLinks(Done ok, Done error);  // befriends whoever invited him here
    static std::string GetFriendRequestDeepLink();

    // others
    static void GetNakamaId(const std::string& custoId, std::function<void(const std::string&)> onComplete,
                            Failed onErrorAction);
    static void GetCustomId(const std::string& userId, std::function<void(const std::string&)> onComplete,
                            Failed onErrorAction);
    static void GetUserProfiles(const std::vector<std::string>& userIds,
                                std::function<void(const std::vector<DataUserProfile>&)> onComplete,
                                Failed onErrorAction = {});
    static void SendInAppNotificationToUser(const std::string& targetNakamaID, const std::string& subject,
                                            const std::string& content, int code, bool persistent, Done onComplete = {},
                                            Failed onErrorAction = {});

    // records
    using Records = std::function<void(const LeaderboardData&)>;
    void GetLeaderboardsAroundUser(const std::string& a_leaderboardId, const std::string& nakamUserID,
                                   Records onComplete, Failed onErrorAction, int a_limit = 10,
                                   const std::string& cursor = "") const;  // an empty id: the player himself
    void GetUserLeaderboards(const std::string& a_leaderboardId, Records onComplete, Failed onErrorAction,
                             int a_limit = 10, const std::string& cursor = "") const;
    void GetFriendsLeaderboards(const std::string& a_leaderboardId, Records onComplete, Failed onErrorAction,
                                int a_limit = 10, const std::string& cursor = "") const;
    void GetLeaderboards(const std::string& a_leaderboardId, Records onComplete, Failed onErrorAction, int a_limit = 10,
                         const std::string& cursor = "") const;
    void SetLeaderboardRecords(const std::string& a_leaderboardId, int a_score, int a_subscore,
                               std::function<void(const LeaderboardRecordData&)> onComplete,
                               Failed onErrorAction) const;

    // his account
    Task<void> SaveUserData() const;
    void DeleteAccount(Done success, Failed onErrorAction);  // everywhere; one of them is always called
    Task<bool> UpdateRTDBUserPresence(UserStatus user_status) const;

protected:
    void startSocialClient(SceneObject& holder);  // switched off, as it is

private:
    bool mayBefriend(const std::string& userId, const Failed& onErrorAction) const;
    static bool hasRecords(std::string_view verb, const Failed& onErrorAction);
    static void fetchRecords(const RecordQuery& query, bool ofOwners, Records onComplete, Failed onErrorAction);
};
