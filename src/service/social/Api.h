// Calls the service's own procedures on the social server.
#pragma once

#include "service/social/Payloads.h"
#include "service/social/SocialServer.h"

namespace CorvellPlus::Api {

// For procedures whose reply the caller has no use for: its text is dropped, and the task tells
// only that the call has ended and how.
template <class Request>
Task<void> tell(SocialServer& server, const SocialSession& session, RpcId procedure, const Request& request) {
    // The request is turned into its payload before the call is made, and the handler captures
    // nothing, so no later step reads the caller's object.
    return server.call(session, ToProtoString(procedure), toPayload(request)).then([](const std::string&) {});
}

// Fails as well when the reply is not what was expected.
template <class Reply, class Request>
Task<Reply> ask(SocialServer& server, const SocialSession& session, RpcId procedure, const Request& request) {
    // Reply stands only in the return type, so callers have to name it, as in ask<FriendList>;
    // Request is deduced from the argument.
    return server.call(session, ToProtoString(procedure), toPayload(request)).then([](const std::string& reply) {
        // When readRecord finds no record, the caller gets a Reply with its default values inside
        // a task that has succeeded.
        return readRecord<Reply>(reply).value_or(Reply{});
    });
}

// This and the functions below tie one RpcId to one request type, so a caller can't pair a
// procedure with the wrong record.
inline Task<void> AddFriendsAsync(SocialServer& server, const SocialSession& session,
                                  const AddFriendsRequest& request) {
    return tell(server, session, RpcId::AddFriends, request);
}
inline Task<FriendList> ListFriendsAsync(SocialServer& server, const SocialSession& session,
                                         const ListFriendsRequest& request) {
    return ask<FriendList>(server, session, RpcId::ListFriends, request);
}
inline Task<void> DeleteFriendsAsync(SocialServer& server, const SocialSession& session,
                                     const DeleteFriendsRequest& request) {
    return tell(server, session, RpcId::DeleteFriends, request);
}
// Takes the record that DataGames::ToRequest builds from a player's games.
inline Task<void> SetMetadataAsync(SocialServer& server, const SocialSession& session, const UserMetadata& request) {
    return tell(server, session, RpcId::SetMetadata, request);
}
// Success alone does not prove that an id was found, since a reply without a record gives a
// default NakamaUserID.
inline Task<NakamaUserID> RpcQueryNakamaIdAsync(SocialServer& server, const SocialSession& session,
                                                const QueryNakamaUserID& request) {
    return ask<NakamaUserID>(server, session, RpcId::RpcQueryNakamaId, request);
}
inline Task<void> RpcRegisterLeaderboardAsync(SocialServer& server, const SocialSession& session,
                                              const RegisterLeaderboard& request) {
    return tell(server, session, RpcId::RpcRegisterLeaderboard, request);
}
inline Task<void> RpcDeleteLeaderboardAsync(SocialServer& server, const SocialSession& session,
                                            const DeleteLeaderboard& request) {
    return tell(server, session, RpcId::RpcDeleteLeaderboard, request);
}
inline Task<void> RpcRegisterLeaderboardRecordAsync(SocialServer& server, const SocialSession& session,
                                                    const LeaderboardRecord& request) {
    return tell(server, session, RpcId::RpcRegisterLeaderboardRecord, request);
}
inline Task<void> RpcSendNotificationAsync(SocialServer& server, const SocialSession& session,
                                           const NotificationPayload& request) {
    return tell(server, session, RpcId::RpcSendNotification, request);
}
// As with the other query, the id in the reply has to be looked at before it is used.
inline Task<MyUserID> QueryCustomIdAsync(SocialServer& server, const SocialSession& session,
                                         const QueryCustomIDUserID& request) {
    return ask<MyUserID>(server, session, RpcId::QueryCustomId, request);
}

}  // namespace CorvellPlus::Api
