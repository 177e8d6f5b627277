// The banner that tells what went wrong. It comes from above, stays as long as it takes to read, and leaves by itself;
// a tap anywhere sends it away earlier.
#pragma once

#include "service/screens/HubScreen.h"

class errorNotification : public HubScreen {
public:
    static constexpr std::string_view key = "errorNotification";

    void Play();  // says what the last error of the service was

    void createScreenArrangement() override;
    void whenShown() override;
    void goBackHandler() override { leave("action_close"); }
    void onStep() override;

private:
    void leave(std::string_view action);
    void slide();

    Ref<RVBaseObject> banner;
    float age = 0.0f;  // in seconds
};
