// What the driver does about the player's coming and going.
#include <ctime>

#include "driver/BattleMap.h"
#include "driver/CVPlusHelper.h"
#include "driver/GE_Main.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/storage/GE_Settings.h"
#include "gamedata/player/AchievementManager.h"
#include "gamedata/player/Progress.h"

void GE_Main::CheckDaysOfPlay() {
    const std::time_t moment = Time::now();
    const int today = std::localtime(&moment)->tm_yday + 1;  // of the year
    const int last = Progress::getDaysPlayed("last");
    if (today == last) return;

    int days = 1, daysInRow = 1;
    if (last != -1) {
        days += Progress::getDaysPlayed("total");
        AchievementManager::AchievementSetDaysPlayed(days);
    }
    if (today == last + 1) {
        daysInRow += Progress::getDaysPlayed("in_row");
        AchievementManager::AchievementSetConsecutiveDay(daysInRow);
    }
    Progress::setDaysPlayed("last", today);
    Progress::setDaysPlayed("total", days);
    Progress::setDaysPlayed("in_row", daysInRow);
}

void GE_Main::focusLost() {
    soundManager->pauseMusic(true);
    gameMap->StoreGroundTexturesInBmp();
    if (missionRunning() && Time::scale() != 0.0f) {
        gameMap->openPauseMenu();
        if (missionRunning()) pauseGame();  // the screen over the battle has yet to open, and shows the menu then
    }
    leftAt = Time::now();
    GE_Settings::SaveData();      // the options may be open
    Preferences::flushForGood();  // and the device may end the game, and then itself, without another word
}

void GE_Main::focusRegained() {
    if (!leftAt) return;                                           // it was lost while the game was still loading
    soundManager->pauseMusic(CVPlusHelper::IsCVPOverlayActive());  // the service's screens are still silent
    constexpr std::time_t hour = 3600;
    if (missionInProgress())
        gameMap->setGroundRestoreNeeded();
    else if (Time::now() - *leftAt > hour)
        menuSystem->openUIScreen("mainMenu");
    leftAt.reset();
}
