/*
 * Puts profile, friend, leaderboard and account operations in front of the social client and the
 * sign-in service. Requests about friends and records first test locally what rules them out and
 * answer through the error callback at once; otherwise they go to the client, whose answer changes
 * the friend list or inbox before the events are raised and the caller is told. startSocialClient
 * hands this object to the client as its state, so both work on the same profile, friends and
 * inbox. These may be absent, so they are tested before use, and again inside callbacks that run
 * later.
 */
#include "service/core/SocialFacade.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/net/WebAddress.h"
#include "engine/scene/SceneObject.h"
#include "engine/storage/Preferences.h"
#include "service/backend/ServiceSettings.h"
#include "service/backend/StoredKeys.h"
#include "service/core/corvellPlusSystem.h"

namespace {

using AuthType = CorvellNakamaManager::AuthType;

// Instance() has to yield a client by the time this is called, as the pointer is dereferenced
// straight away.
CorvellNakamaManager& client() { return *CorvellNakamaManager::Instance(); }
bool isAnonymous() { return client().CurrentAuthType == AuthType::Anonymous; }

// An empty std::function throws when it is called, so callbacks that the caller may leave out go
// through here or through refuse.
void tell(const SocialFacade::Done& listener) {
    if (listener) listener();
}
void refuse(const SocialFacade::Failed& listener, const std::string& why) {
    if (listener) listener(why);
}

}  // namespace

// The client keeps a plain pointer to this facade, so the facade has to live as long as the client
// uses it.
void SocialFacade::startSocialClient(SceneObject& holder) {
    auto& made = holder.add<CorvellNakamaManager>();
    made.state = this;
    // A function rather than a finished value: account id, token and games are read afresh
    // whenever the client asks, so a later sign-in shows up in the next answer.
    made.host = [] {
        const corvellPlusSystem& service = theService();
        std::set<std::string> games = GamesCatalogue::gamesOnThisDevice();
        // The running game is listed even if the catalogue doesn't find it on the device; being a
        // set, it holds it once if both name it.
        games.insert(service.GameName());
        return SocialHost{.vendorId = service.GetVendorId(),
                          .accountId = SignIn::GetCurrentUserId(),
                          .accountToken = SignIn::GetCurrentUserToken(),
                          .installedGames = {games.begin(), games.end()}};
    };
}

// the player

std::string SocialFacade::GetUserEmail() const {
    // Being anonymous outranks any address in the profile. Otherwise the profile's address counts,
    // and the one from the sign-in stands in when the profile is missing or has none.
    if (isAnonymous()) return "guest";
    return user && !user->useremail.empty() ? user->useremail : SignIn::GetFirebaseUserEmail();
}

// Compares the local profile's name with the one the client holds. Without a profile the name is
// empty, which counts as not modified.
bool SocialFacade::IsDisplayNameModified() const {
    return !GetUserName().empty() && GetUserName() != client().CurrentUserName();
}

// The comma expression assigns and then yields true; && skips it when there is no profile, so the
// result is false and nothing is written. Only the profile in memory changes here; these setters
// send nothing themselves.
bool SocialFacade::SetUserName(std::string_view name) { return user && (user->username = name, true); }
bool SocialFacade::SetUserEmail(std::string_view email) { return user && (user->useremail = email, true); }
bool SocialFacade::SetAvatarId(std::string_view id) { return user && (user->avatarId = id, true); }
bool SocialFacade::SetUserStatus(std::string_view status, std::string_view sub_status) {
    return user && (user->ChangeStatus(status, sub_status), true);
}
// Unlike the setters above, this goes to the client and not to the local profile, so it reports
// nothing about a missing one.
void SocialFacade::SetUserSubStatus(const std::string& subStatus) { client().UpdateStatusSubState(subStatus); }

std::string SocialFacade::GetRandomName() {
    constexpr int numbers = 9999;
    const Random::ForLooks forLooks;
    return fmt::format("user{}", Random::below(numbers));
}

// The value that UpdateRTDBUserPresence sends as user_state: a fixed word for the registration
// app, the game's name for the others.
std::string SocialFacade::GetSocialUserState() {
    return theService().IsRegistrationApp() ? "vandrel" : theService().GameName();
}

std::string SocialFacade::GetAvatarSprite(std::string_view avatarId) {
    const SocialScriptable::Avatar* avatar = SocialScriptable::get().GetAvatarById(avatarId);
    return avatar ? avatar->sprite : "";
}

// his games

int SocialFacade::GetInstalledGameCount() const {
    return user ? static_cast<int>(user->GetGames().GetInstalledGames().size()) : 0;
}
bool SocialFacade::IsGameInstalled(std::string_view a_gameId) const {
    if (!user) return false;
    const auto& games = user->GetGames().GetInstalledGames();
    return std::ranges::find(games, a_gameId, &DataGames::Game::game_name) != games.end();
}
void SocialFacade::UpdateGames(const std::vector<std::string>& a_gamesList) {
    if (user) user->GetGames().CheckNewInstalledGames(a_gamesList);
}

// his friends

bool SocialFacade::IsFriend(std::string_view userId) const {
    // Needs the inbox as well as the friend list. Until both are there everybody counts as a
    // stranger, so mayBefriend lets a request pass while DeleteFriend refuses.
    return inbox() && friends() && friends()->IsInFriendList(userId);
}

std::vector<SocialFacade::FriendRequest> SocialFacade::GetIncomingPendingFriendRequests() const {
    return inbox() ? inbox()->GetPendingFriendRequests() : std::vector<FriendRequest>();
}
std::vector<SocialFacade::FriendRequest> SocialFacade::GetIncomingFriendRequests() const {
    return inbox() ? inbox()->GetSentAndBlockedFriendRequests() : std::vector<FriendRequest>();
}

// Calls the error callback itself before it returns false, so callers just return and must not
// report again. Sending, accepting and declining share it, and with it the wording about sending.
bool SocialFacade::mayBefriend(const std::string& userId, const Failed& onErrorAction) const {
    if (isAnonymous()) return refuse(onErrorAction, "Anonymous user cannot send friend requests"), false;
    if (IsFriend(userId)) return refuse(onErrorAction, "User is already a friend"), false;
    return true;
}

// If the other player has already asked him, this accepts that request instead of sending a second
// one. Otherwise it adds the friend at the client, then fetches the sent requests so that the
// inbox shows the new one before onComplete runs.
void SocialFacade::SendFriendRequest(const std::string& a_guid, Done onComplete, Failed onErrorAction) {
    if (!mayBefriend(a_guid, onErrorAction)) return;
    // The pointer comes from the inbox, so it is used at once and not kept for the callbacks.
    if (const FriendRequest* received = inbox() ? inbox()->GetPendingFriendRequest(a_guid) : nullptr)
        return AcceptFriendRequest(*received, std::move(onComplete), std::move(onErrorAction));
    const auto listSent = [this, onComplete = std::move(onComplete)] {
        client().ListFriendsAsync(FriendType::SENT_REQUESTS, [this, onComplete](const SocialFriends& sent) {
            if (inbox()) inbox()->AddFriendRequest(sent);
            OnInboxStatusUpdated.raise();
            tell(onComplete);
        });
    };
    client().AddFriendAsync(a_guid, listSent, std::move(onErrorAction));
}

// Accepting is the same client call as asking: adding somebody who has asked already. On success
// the request leaves the inbox, and the current friends are then fetched and merged into the list.
void SocialFacade::AcceptFriendRequest(const FriendRequest& a_request, Done onComplete, Failed onErrorAction) {
    // The callbacks run later and capture this copy, because a_request may be an element of the
    // inbox that is gone by then.
    const std::string id = a_request.userId;
    if (!mayBefriend(id, onErrorAction)) return;
    const auto followThem = [this, id, onComplete = std::move(onComplete)] {
        if (inbox()) inbox()->RemoveFriendRequests(id);
        client().FollowCurrentFriends([this, onComplete](const SocialFriends& all) {
            if (friends()) friends()->AddFriend(all);
            // Both events wait until the request is removed and the friends are added, so
            // listeners that read the lists find them matching.
            OnFriendsStatusUpdated.raise();
            OnInboxStatusUpdated.raise();
            tell(onComplete);
        });
    };
    client().AddFriendAsync(id, followThem, std::move(onErrorAction));
}

// mayBefriend matters here because declining uses DeleteFriendAsync, the call that also ends a
// friendship: for somebody who is a friend already it is refused and the friendship stays.
void SocialFacade::DeclineFriendRequest(const FriendRequest& a_request, Done onComplete, Failed onErrorAction) {
    const std::string id = a_request.userId;
    if (!mayBefriend(id, onErrorAction)) return;
    const auto forget = [this, id, onComplete = std::move(onComplete)] {
        if (inbox()) inbox()->RemoveFriendRequests(id);
        // Only the inbox has changed, so the friends event is not raised.
        OnInboxStatusUpdated.raise();
        tell(onComplete);
    };
    client().DeleteFriendAsync(id, forget, std::move(onErrorAction));
}

// Can't use mayBefriend, which turns friends away; here being a friend is the condition. The local
// list is changed only after the client has succeeded, so a failure leaves it as it was.
void SocialFacade::DeleteFriend(const std::string& userId, Done onComplete, Failed onErrorAction) {
    if (isAnonymous()) return refuse(onErrorAction, "Anonymous user cannot send friend requests");
    if (!IsFriend(userId)) return refuse(onErrorAction, "You can't delete a user that is not a friend");
    const auto forget = [this, userId, onComplete = std::move(onComplete)] {
        if (friends()) friends()->RemoveFriend(userId);
        OnFriendsStatusUpdated.raise();
        OnInboxStatusUpdated.raise();
        tell(onComplete);
    };
    client().DeleteFriendAsync(userId, forget, std::move(onErrorAction));
}

// Before the client is initialised this returns without a callback and leaves the waiting ids
// where they are, for a later call.
void SocialFacade::CheckDeepLinks(Done ok, Done error) {
    if (!IsSocialSystemInitialised()) return;
    const std::vector<std::string> waiting = theService().GetFriendRequestsQuery();
    theService().ForgetFriendRequests();  // first, or one that comes meanwhile would go, too
    // The callbacks run per id, not once for all. With "a" and "b" waiting and "a" a friend
    // already, error runs at once for "a" while the request for "b" goes out. With none waiting,
    // neither runs.
    for (const std::string& id : waiting) SendFriendRequest(id, ok, [error](const std::string&) { tell(error); });
}

// An anonymous player gets a fixed word instead of a link, so callers have to tell the two apart.
// In a real link, utm_content carries the inviter's id.
std::string SocialFacade::GetFriendRequestDeepLink() {
    if (isAnonymous()) return "no_deep_link_for_anonymous_user";
    const ServiceSettings::Links& links = ServiceSettings::get().links;
    WebQuery query;
    query.set("utm_campaign", "inviteFriend");
    query.set("utm_content", client().CurrentUserId());
    query.set("gamePromoted", "cvplus");
    query.set("googleStoreAppId", links.hubAndroidPackageName);
    query.set("appleStoreAppId", links.hubStoreId);
    query.set("applePackageName", links.hubIosPackageName);
    query.set("dynamicLinkId", links.invitationId);
    query.set("webPC", links.webPage);
    return links.invitation + "/check.html?" + query.text();
}

// others

void SocialFacade::GetNakamaId(const std::string& custoId, std::function<void(const std::string&)> onComplete,
                               Failed onErrorAction) {
    client().GetNakamaID(custoId, std::move(onComplete), std::move(onErrorAction));
}
void SocialFacade::GetCustomId(const std::string& userId, std::function<void(const std::string&)> onComplete,
                               Failed onErrorAction) {
    client().GetCustomID(userId, std::move(onComplete), std::move(onErrorAction));
}

void SocialFacade::GetUserProfiles(const std::vector<std::string>& userIds,
                                   std::function<void(const std::vector<DataUserProfile>&)> onComplete,
                                   Failed onErrorAction) {
    // Builds the profiles from the client's users, and only if somebody listens.
    const auto handOn = [onComplete = std::move(onComplete)](const std::vector<SocialUser>& users) {
        if (onComplete) onComplete(std::vector<DataUserProfile>(users.begin(), users.end()));
    };
    // The client's reason is dropped: whoever asked gets "Error" whatever went wrong.
    client().GetUsersAsync(userIds, handOn, [onErrorAction = std::move(onErrorAction)](const std::string&) {
        refuse(onErrorAction, "Error");
    });
}

void SocialFacade::SendInAppNotificationToUser(const std::string& targetNakamaID, const std::string& subject,
                                               const std::string& content, int code, bool persistent, Done onComplete,
                                               Failed onErrorAction) {
    // The content travels as a field of an object: "hi" is sent as {"data": "hi"}, and the
    // receiver has to read it from there.
    client().SendNakamaInAppNotification(targetNakamaID, subject, {{"data", content}}, code, persistent,
                                         std::move(onComplete), std::move(onErrorAction));
}

// records

bool SocialFacade::hasRecords(std::string_view verb, const Failed& onErrorAction) {
    if (isAnonymous()) return refuse(onErrorAction, fmt::format("Anonymous user cannot {} leaderboards", verb)), false;
    if (!IsSocialSystemInitialised()) return refuse(onErrorAction, "Social System not initialized"), false;
    return true;
}

// A page carries two lists, and ofOwners picks the one handed on: ownerRecords for queries that
// name owners, records for the others. The cursors are passed along so that the caller can give
// one back as cursor for the neighbouring page.
void SocialFacade::fetchRecords(const RecordQuery& query, bool ofOwners, Records onComplete, Failed onErrorAction) {
    const auto hand = [ofOwners, onComplete = std::move(onComplete)](const SocialRecordPage& page) {
        if (onComplete) onComplete({ofOwners ? page.ownerRecords : page.records, page.nextCursor, page.prevCursor});
    };
    client().GetLeaderboardRecords(query, hand, std::move(onErrorAction));
}

void SocialFacade::GetLeaderboardsAroundUser(const std::string& a_leaderboardId, const std::string& nakamUserID,
                                             Records onComplete, Failed onErrorAction, int a_limit,
                                             const std::string& cursor) const {
    if (!hasRecords("get", onErrorAction)) return;
    fetchRecords({.leaderboardId = a_leaderboardId,
                  .around = nakamUserID.empty() ? client().CurrentUserId() : nakamUserID,
                  .limit = a_limit,
                  .cursor = cursor},
                 false, std::move(onComplete), std::move(onErrorAction));
}

void SocialFacade::GetUserLeaderboards(const std::string& a_leaderboardId, Records onComplete, Failed onErrorAction,
                                       int a_limit, const std::string& cursor) const {
    if (!hasRecords("get", onErrorAction)) return;
    fetchRecords(
        {.leaderboardId = a_leaderboardId, .owners = {client().CurrentUserId()}, .limit = a_limit, .cursor = cursor},
        true, std::move(onComplete), std::move(onErrorAction));
}

// Asks for the friends known locally at this moment; the player himself is not added to the
// owners.
void SocialFacade::GetFriendsLeaderboards(const std::string& a_leaderboardId, Records onComplete, Failed onErrorAction,
                                          int a_limit, const std::string& cursor) const {
    if (!hasRecords("get", onErrorAction)) return;
    // hasRecords looks only at the client. The friend list can still be missing then, and the same
    // message covers that.
    if (!friends()) return refuse(onErrorAction, "Social System not initialized");
    std::vector<std::string> owners;
    for (const DataFriendProfile& other : friends()->Friends()) owners.push_back(other.userProfile.userId);
    fetchRecords({.leaderboardId = a_leaderboardId, .owners = owners, .limit = a_limit, .cursor = cursor}, true,
                 std::move(onComplete), std::move(onErrorAction));
}

void SocialFacade::GetLeaderboards(const std::string& a_leaderboardId, Records onComplete, Failed onErrorAction,
                                   int a_limit, const std::string& cursor) const {
    if (!hasRecords("get", onErrorAction)) return;
    fetchRecords({.leaderboardId = a_leaderboardId, .limit = a_limit, .cursor = cursor}, false, std::move(onComplete),
                 std::move(onErrorAction));
}

void SocialFacade::SetLeaderboardRecords(const std::string& a_leaderboardId, int a_score, int a_subscore,
                                         std::function<void(const LeaderboardRecordData&)> onComplete,
                                         Failed onErrorAction) const {
    if (hasRecords("set", onErrorAction))
        client().SetLeaderboardRecord(a_leaderboardId, a_score, a_subscore, std::move(onComplete),
                                      std::move(onErrorAction));
}

// his account

Task<void> SocialFacade::SaveUserData() const {
    // Turns the Task<bool> into a Task<void>: the caller learns that saving has ended, not what
    // came of it.
    return client().CloudSave_UserProfile().then([](const Task<bool>&) {});
}

// Deletes in two stages: first at the social client, if a session is open, then the account at the
// back end. If the first stage fails, the second never starts and he stays signed in.
void SocialFacade::DeleteAccount(Done success, Failed onErrorAction) {
    const auto deleteHere = [success = std::move(success), onErrorAction] {
        const Task<bool> deletion = theService().DeleteCurrentUser();
        deletion.onEnd(theService(), [success, onErrorAction](const Task<bool>& ended) {
            // Being signed out by the time the task ends counts as deleted, too, even if the call
            // itself failed.
            const bool isDeleted = (ended.hasSucceeded() && ended.value()) || !SignIn::isSignedIn();
            logInfo("delete user {}", isDeleted ? "True" : "False");
            EmitEvent(ServiceEvents::deleting_user_popup{.is_canceled_by_user = false, .is_succesful = isDeleted});
            // The event above goes out in either case; from here on only a deletion that succeeded
            // continues, so a failed one leaves him signed in with his typed address kept.
            if (!isDeleted) return refuse(onErrorAction, "the account could not be deleted");
            Preferences::remove(storedKeys.typedAddress);  // before signing out, which clears the copy on the disk, too
            theService().SignOut(false, false, "social_delete");
            theService().LogoutMaster();
            tell(success);
        });
    };
    // Without a session there, nothing is known of him there.
    if (client().isOpen())
        client().DeleteAccount(deleteHere, std::move(onErrorAction));
    else
        deleteHere();
}

// Signed out, nothing is sent and the task succeeds with false. A failed call likewise becomes the
// value false rather than a failed task, so callers have to look at the value.
Task<bool> SocialFacade::UpdateRTDBUserPresence(UserStatus user_status) const {
    if (!SignIn::isSignedIn()) return succeeded(false);
    return theService()
        .backend()
        .functions
        ->call("updateUserPresence", {{"user_id", SignIn::GetCurrentUserId()},
                                      {"user_state", GetSocialUserState()},
                                      {"user_status", static_cast<int>(user_status)},
                                      {"last_connection", timeNow()}})
        .then([](const Task<Json>& call) { return call.hasSucceeded(); });
}
