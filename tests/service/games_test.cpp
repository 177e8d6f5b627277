/*
 * Checks how GamesCatalogue finds the installed games by package name and how it counts the games
 * played, using a ServiceStage whose device can be replaced.
 */
#include "engine/storage/Preferences.h"
#include "service/ServiceStage.h"
#include "service/backend/LocalDevice.h"

namespace {

struct DeviceWithGame : LocalDevice {
    bool isInstalled(std::string_view packageName) const override { return packageName == "com.corvell.bruntkeep"; }
};

TEST(Games, AreFoundOnTheDeviceByTheirPackages) {
    const ServiceStage stage;
    EXPECT_TRUE(GamesCatalogue::gamesOnThisDevice().empty());
    // Swapped in after the first question, so the catalogue must ask the device again.
    stage.service.backend().device = std::make_unique<DeviceWithGame>();
    EXPECT_EQ(GamesCatalogue::gamesOnThisDevice(), std::set<std::string>{"bruntkeep"});
}

TEST(Games, ThatWerePlayedAreCounted) {
    const ServiceStage stage;
    EXPECT_EQ(GamesCatalogue::AddPlayedGames(), 1);
    EXPECT_EQ(GamesCatalogue::AddPlayedGames(), 2);
    // Text that is no number counts as 0, so the next game makes it 1.
    Preferences::setText(GamesCatalogue::PREF_PLAYED_GAMES, "many");
    EXPECT_EQ(GamesCatalogue::AddPlayedGames(), 1);
}

}  // namespace
