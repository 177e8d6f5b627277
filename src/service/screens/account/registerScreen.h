// Where a player types his address, to log in or to sign up. Both lead to an e-mail with a code, and none to a
// password.
#pragma once

#include "service/screens/HubScreen.h"
#include "service/screens/account/EmailField.h"

class registerScreen : public HubScreen {
public:
    static constexpr std::string_view key = "registerScreen";

    void showPanel(ServiceHub::RegisterPanel wanted);

    void whenShown() override;
    void whenHidden() override;
    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    // logging in
    void buildLogin(UIO_Sheet& sheet);
    void login();
    Routine signIn(std::string email);
    void reportLogin();
    bool complain();  // true: beside the address
    void createAccount();

    // signing up
    void buildSignUp(UIO_Sheet& sheet);
    void signup();
    Routine signUp(std::string email);
    void addSmallPrint(UIO_Sheet& sheet);

    void refresh();

    ServiceHub::RegisterPanel panel = ServiceHub::RegisterPanel::Login;
    std::string typed, typedAgain;  // while the window turns
    std::string complaint;          // about the address, at the last attempt
    bool allowSpam = false;
    int loginAttempts = 0, signupAttempts = 0;  // since the last success

    Ref<EmailField> email, confirmation;
    Ref<UIO_TextButton> go;
};
