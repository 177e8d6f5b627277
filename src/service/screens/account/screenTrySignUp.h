// A gate that invites the player to an account, or demands one. No button of this game leads here.
#pragma once

#include "service/screens/HubScreen.h"

class screenTrySignUp : public HubScreen {
public:
    static constexpr std::string_view key = "screenTrySignUp";

    void whenShown() override;
    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    void leaveFor(void (*next)());
};
