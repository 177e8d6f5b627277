// The player has an e-mail with a code of four characters and a link. He types the one or opens the other, and is in.
#pragma once

#include "framework/widgets/UIO_CodeBoxes.h"
#include "service/backend/AuthError.h"
#include "service/screens/HubScreen.h"

class verificationScreen : public HubScreen {
public:
    static constexpr std::string_view key = "verificationScreen";

    void whenShown() override;
    void createScreenArrangement() override;
    void goBackHandler() override { onLogOut(); }
    void onStep() override;

private:
    void onCodeVerify();
    Routine checkCode(std::string email, std::string code);
    Routine openLink();
    Routine awaitSignIn();
    void finishSignIn();
    void finishFailure(AuthError code);

    void onClicResendEmail();
    Routine resend();
    void onLogOut();

    void report(bool isSuccess, AuthError code, std::string_view message) const;
    static void showInvalidCode(bool backKeyCancels);

    std::string typed;                   // while the window turns
    std::string_view mode = "CodePass";  // how this attempt came in, or "DeepLink"
    bool isBusy = false;                 // with a code or a link: others wait until it is over
    bool wasResent = false;
    Ref<UIO_CodeBoxes> boxes;
};
