// Who made the game, rolling by. A finger on the screen holds it still.
#pragma once

#include "service/screens/HubScreen.h"

class creditsScreen : public HubScreen {
public:
    static constexpr std::string_view key = "creditsPopup";

    void createScreenArrangement() override;
    void goBackHandler() override { CloseScreen(); }
    void onStep() override;

private:
    void CloseScreen();
    static void addPeople(UIO_Sheet& sheet);

    static constexpr float scrollSpeed = 30.0f;  // units a second

    Ref<UIO_Sheet> people;
};
