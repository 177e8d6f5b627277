// A black veil that falls over everything, between the service and the game.
#pragma once

#include "engine/routines/Routine.h"
#include "service/screens/HubScreen.h"

class SplashVeil : public HubScreen {
public:
    static constexpr std::string_view key = "splashVeil";
    static constexpr float fallSeconds = 0.15f;

    Routine fall();  // ends when nothing else can be seen

    void createScreenArrangement() override;

private:
    Ref<RVBaseObject> cloth;
    float darkness = 0.0f;
};
