// Lies over every screen of the service while something takes its time, and keeps all touches from them.
#pragma once

#include "service/screens/HubScreen.h"

class SpinningWheel : public HubScreen {
public:
    static constexpr std::string_view key = "spinningWheel";
    void createScreenArrangement() override;
};
