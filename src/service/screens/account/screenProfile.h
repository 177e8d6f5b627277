// The account of a player who is signed in: his address, a way out, and the company's small print.
#pragma once

#include "service/screens/HubScreen.h"

class screenProfile : public HubScreen {
public:
    static constexpr std::string_view key = "screenProfile";

    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    void confirmLogout();
    void confirmDeletion();
    void checkAddress();
    void deleteAccount();
};
