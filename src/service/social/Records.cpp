// The player's account on the social server: his name, his games and his records.
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "service/social/Api.h"
#include "service/social/CorvellNakamaManager.h"

namespace {

// Turns a request into a yes or no: a failure is logged and becomes the answer false, so callers
// need not handle a failed task. andThen runs only after success, and before the answer is passed
// on.
Task<bool> whetherSaved(const Task<void>& request, std::string_view what, const std::function<void()>& andThen) {
    // The label is copied into a string, since the view may be gone when the answer comes.
    return request.then([=, what = std::string(what)](const Task<void>& ended) {
        logInfo("[Nakama]-{}", ended.hasSucceeded() ? what + " updated" : ended.failure().message);
        if (ended.hasSucceeded() && andThen) andThen();
        return ended.hasSucceeded();
    });
}

}  // namespace

Task<bool> CorvellNakamaManager::CloudSave_UserProfile() {
    if (!state->user || !Session.hasSucceeded()) return succeeded(false);
    // The manager is held through a Ref and tested, since it may be gone by the time of the
    // answer. After success the status is sent again, because its hash is built from the avatar
    // and name just saved.
    return whetherSaved(server->updateAccount(Session.value(), state->user->username, state->user->avatarId),
                        "User Profile", [client = Ref(this)] {
                            if (client) client->UpdateStatusAsync();
                        });
}

Task<bool> CorvellNakamaManager::CloudSave_Metadata() {
    if (!state->user || !Session.hasSucceeded()) return succeeded(false);
    return whetherSaved(CorvellPlus::Api::SetMetadataAsync(*server, Session.value(),
                                                           state->user->GetGames().ToRequest(CurrentUserId())),
                        "Metadata", {});
}

Task<bool> CorvellNakamaManager::CloudSave_PlayedTime() {
    // Without a user lastTimePlayed stays as it is, so a later call still counts this time.
    if (!state->user) {
        logInfo("[Nakama]-Played time error");
        return succeeded(false);
    }
    const double played = Time::game() - lastTimePlayed;
    // Moved on before the save, so the next call counts only what follows, whether or not this
    // save succeeds. Whole units are added: 90.7 counts as 90.
    lastTimePlayed = Time::game();
    state->user->GetGames().AddTimePlayed(static_cast<int>(played));
    return CloudSave_Metadata();
}

// Only asks the server; the session and state->user are not touched here.
void CorvellNakamaManager::DeleteAccount(Done accountDeleted, Failed error) {
    if (isOpen())
        whenAnswered(server->deleteAccount(Session.value()), "Account deleting", std::move(accountDeleted),
                     std::move(error));
}

void CorvellNakamaManager::SetLeaderboardRecord(const std::string& leaderboardID, int64_t result, int64_t subResult,
                                                std::function<void(const LeaderboardRecordData&)> onCorrect,
                                                Failed error, const std::string& metadata) {
    if (!isOpen()) return;
    // onCorrect may be empty, so it is tested when the record arrives.
    const auto tell = [onCorrect = std::move(onCorrect)](const LeaderboardRecordData& record) {
        if (onCorrect) onCorrect(record);
    };
    whenAnswered(server->writeRecord(Session.value(), leaderboardID, result, subResult, metadata),
                 "SetLeaderboardRecord", tell, std::move(error));
}

void CorvellNakamaManager::GetLeaderboardRecords(const RecordQuery& query,
                                                 std::function<void(const SocialRecordPage&)> onCorrect, Failed error) {
    if (isOpen())
        whenAnswered(server->records(Session.value(), query), "GetLeaderboardRecords", std::move(onCorrect),
                     std::move(error));
}
