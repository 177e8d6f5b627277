// Signing in by e-mail: the player gives his address and gets a message with a link and a code of four letters. The
// link opens the game; the code is typed, and exchanged for the same link. Either signs him in.
//
// Each e-mail has two forms: those of a game lead back into it, and end in "Client".
#pragma once

#include <string>
#include <string_view>

#include "engine/routines/Task.h"

class EmailLinks {
public:
    // the e-mails; what became of them stands in the last-error record (AuthErrors)
    static Task<void> SendEmailLink(const std::string& email, bool checkEmail, bool allowSpam);
    static Task<void> SendEmailLinkClient(const std::string& email, bool checkEmail, bool allowSpam);
    static Task<void> SendEmailVerification();
    static Task<void> SendEmailVerificationClient();
    static Task<void> ResetEmailPassword(const std::string& emailAddress);
    static Task<void> ResetEmailPasswordClient(const std::string& email);

    // the code: gives the link, "error" for a wrong code, and nothing when the request failed
    Task<std::string> GetLinkCode(const std::string& email, const std::string& code);

    // the link: true when its work has begun; then GetCodeProcessEmailLink tells how it goes
    bool ProcessEmailLink(const std::string& url);  // for the address that waits for one
    bool ProcessEmailLink(const std::string& email, const std::string& url);
    bool ProcessEmailLinkFromDeepLink() { return ProcessEmailLink(openedLink); }
    int GetCodeProcessEmailLink() const { return signInState; }  // 0 at work, 1 signed in, -1 failed

    // a link that has opened the game
    void keepEmailLink(const std::string& url) { openedLink = url; }
    bool IsEmailLink() const { return !openedLink.empty(); }
    void ResetEmailLink() { openedLink.clear(); }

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
    int signInState = 0;
    int fromLoading = 0;
};
