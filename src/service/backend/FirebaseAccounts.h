// Accounts kept by Firebase. Who is signed in stays so when the game ends: the proof of it is kept with the
// preferences.
#pragma once

#include <ctime>

#include "engine/resources/Json.h"
#include "service/backend/Accounts.h"

class FirebaseAccounts : public Accounts {
public:
    explicit FirebaseAccounts(Component& owner);  // goes on where the last run ended

    const std::optional<AccountUser>& currentUser() const override { return user; }
    Task<void> signInWithCustomToken(std::string token) override;
    Task<void> signInWithPassword(std::string email, std::string password) override;
    Task<void> signInWithLink(std::string email, std::string link) override;
    Task<void> createUser(std::string email, std::string password) override;
    void signOut() override;
    Task<void> reload() override;
    Task<std::string> idToken() override;

private:
    // Good for an hour or so; the refresh token gets the next one.
    struct IdToken {
        std::string text;
        std::time_t end = 0;
    };

    Task<void> signIn(std::string_view operation, Json::Map request);
    Routine signIn(TaskSource<void> answer, std::string operation, Json::Map request);
    Routine reload(TaskSource<void> answer);
    Routine renew(TaskSource<std::string> answer);
    void keep();

    Component& owner;  // of what takes several frames
    std::optional<AccountUser> user;
    std::string refreshToken;
    IdToken current;
    Task<std::string> renewal;
    int session = 0;  // counts whoever signs in or out: answers from before that are late
};
