// Where a player without an account finds out what one is good for, and gets in.
#pragma once

#include "service/screens/HubScreen.h"

class landingScreen : public HubScreen {
public:
    static constexpr std::string_view key = "landingScreen";

    bool seemsOffline() const { return isOffline; }  // the service's server does not answer

    void whenShown() override;
    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    bool isOffline = false;
};
