// Signing in by e-mail: the player gives his address and gets a message with a link and a code of four
// characters. The link opens the game; the code is typed, and exchanged for the same link. Either signs him in.
//
// Each e-mail has two forms: those of a game lead back into it, and end in "Client".
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/routines/Task.h"

class EmailLinks {
public:
    // the e-mails; what became of them stands in the last-error record (AuthErrors)
    static Task<void> SendEmailLink(const std::string& email, bool checkEmail, bool allowSpam);
    static Task<void> SendEmailLinkClient(const std::string& email, bool checkEmail, bool allowSpam);
    static Task<void> SendEmailVerification();  // for hosts, as the next
    static Task<void> SendEmailVerificationClient();
    static Task<void> ResetEmailPassword(const std::string& emailAddress);
    static Task<void> ResetEmailPasswordClient(const std::string& email);

    // the code: gives the link, "error" for a wrong code, and nothing when the request failed
    Task<std::string> GetLinkCode(const std::string& email, const std::string& code);

    // the link: true when it has begun to sign him in
    bool ProcessEmailLink(const std::string& url);  // for the address that waits for one
    bool ProcessEmailLink(const std::string& email, const std::string& url);
    bool ProcessEmailLinkFromDeepLink() { return ProcessEmailLink(openedLink); }
    const Task<void>& signInByLink() const { return lastSignIn; }  // the last one; its failure's code is an AuthError
    int GetCodeProcessEmailLink() const;                           // the same for hosts: 0 at work, 1 in, -1 failed

    // a link that has opened the game
    void keepEmailLink(const std::string& url) { openedLink = url; }
    bool IsEmailLink() const { return !openedLink.empty(); }
    void ResetEmailLink() { openedLink.clear(); }

    // His wish for news, which he is asked for when he signs up. Who comes back has none, and keeps what he said then.
    static std::optional<bool> wishForNews();
    static void forgetWishForNews();

    // the address that waits for its link
    static std::string GetPendingEmailLink();  // empty: none
    static void SetPendingEmailLink(const std::string& email);
    static void ResetEmailLinkKey() { SetPendingEmailLink(""); }

    // the screen that began it: "Login", "SignUp" or "screenRegisterFull"
    static std::string GetParentVerification();
    static void SetParentVerification(std::string_view name);
    void SetFromLoading(int value) { fromLoading = value; }
    int GetFromLoading() const { return fromLoading; }

private:
    std::string openedLink;
    Task<void> lastSignIn;
    int fromLoading = 0;
};
