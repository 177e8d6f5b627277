// Remote values kept by Firebase, which knows an installation of the game by an id of its own.
//
// Id and values lie in a file beside the preferences: the game has them again at the next start.
#pragma once

#include "engine/net/Http.h"
#include "engine/resources/Json.h"
#include "service/backend/RemoteValues.h"

class FirebaseRemoteValues : public RemoteValues {
public:
    explicit FirebaseRemoteValues(Component& component);

    Task<void> fetch() override;
    RemoteFetch lastFetch() const override { return last; }
    Task<void> activate() override;
    RemoteValue value(std::string_view key) const override;

private:
    Routine fetch(TaskSource<void> answer);
    Task<HttpReply> askForValues() const;
    bool isInstalled() const;
    Routine install();  // or renews the token that proves the installation, if it ends soon
    void keepInstallation(const std::string& fid, const std::string& refreshToken, const Json& token);
    void waitLonger();
    void keep() const;

    Component& owner;
    RemoteFetch last;
    Task<void> running;
    // "installation": id, token, its end, and what gets the next one; "etag" and "fetched"; "activated"; and after a
    // refusal "refusals" and "askAgain", the time until which the server wants to be left alone
    Json stored;
};
