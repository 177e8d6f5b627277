// Sends an e-mail to a player who has forgotten his password. No button of this game leads here.
#pragma once

#include "service/screens/HubScreen.h"
#include "service/screens/account/EmailField.h"

class screenReset : public HubScreen {
public:
    static constexpr std::string_view key = "screenReset";

    void whenShown() override;
    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    void send();
    Routine askForLink(std::string email);
    void showOutcome();

    std::string typed, complaint;
    bool isSent = false;
};
