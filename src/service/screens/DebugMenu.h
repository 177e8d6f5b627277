// Controls for whoever works on the service, in development builds only (development="true" in the service's settings).
// Everybody else has a hidden one: some taps on the version number write a support e-mail that says who he is.
#pragma once

#include "service/screens/HubScreen.h"

class DebugMenu : public HubScreen {
public:
    static constexpr std::string_view key = "debugMenu";
    static constexpr int releaseViewUserDumpTaps = 5;

    static void addButtonTo(HubScreen& screen);  // in its corner, and only in development builds
    static void UiViewUserDump();                // a tap

    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    void UiToggleCrashNative();
    void UiPlayedGamesSet(int count);
    static void UiOnPlacementTrigger(std::string_view placement);
    static void UiResetUserJourney();
    void UiRefreshNakamaIdInfo();    // and opens his page in the console of the social server
    void UiRefreshNakamaUserInfo();  // and looks for his name there
    void UiRefreshVendorIdInfo();    // and makes friends of two players for trials, if he is one
    Routine UiForceInterstitial();
    void askForNewDevice();
    Routine UiNewDevice();
    static void openUserDump();

    inline static int userDumpCounter = 0;
    Ref<UIO_TextButton> interstitial, newDevice;
};
