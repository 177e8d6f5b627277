// The whole way to an account on one screen: a new address signs up, a known one logs in. Whoever tries to log in with
// an address that nobody knows finds the way here.
#pragma once

#include "service/screens/HubScreen.h"
#include "service/screens/account/EmailField.h"

class screenRegisterFull : public HubScreen {
public:
    static constexpr std::string_view key = "screenRegisterFull";

    void whenShown() override;
    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    void create();
    Routine signUpOrIn(std::string email);

    std::string typed;
    bool allowSpam = false;
    int signupAttempts = 0;
};
