// Who is signed in, and every way in and out. Tasks that fail carry an AuthError as their code.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/routines/Task.h"
#include "service/backend/AuthError.h"

struct AccountUser {
    std::string id, email, displayName;  // the last two may be empty
    bool isEmailVerified = false;
    bool hadAccount = false;  // before he signed in; not every back end tells

    bool operator==(const AccountUser&) const = default;
};

class Accounts {
public:
    virtual ~Accounts() = default;

    // Whoever was signed in when the game ended still is, also without a net.
    virtual const std::optional<AccountUser>& currentUser() const = 0;
    std::function<void()> onChange = [] {};  // somebody signed in or out, or his record changed

    virtual Task<void> signInWithCustomToken(std::string token) = 0;
    virtual Task<void> signInWithPassword(std::string email, std::string password) = 0;
    virtual Task<void> signInWithLink(std::string email, std::string link) = 0;
    virtual Task<void> createUser(std::string email, std::string password) = 0;  // and signs him in
    virtual void signOut() = 0;                                                  // at once

    virtual Task<void> reload() = 0;          // the user's record
    virtual Task<std::string> idToken() = 0;  // proves to a server who is signed in; good for some minutes at least

    // A link from an e-mail that signs somebody in, be it wrapped in another.
    static bool isSignInLink(std::string_view link);
};
