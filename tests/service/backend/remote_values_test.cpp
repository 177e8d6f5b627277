/*
 * Checks that remote values are fetched, activated and kept on disk. A fetch alone changes nothing
 * a reader sees: the values count after activate(), and then hold through failed fetches and
 * restarts. RemoteValuesTest works within one game, while the tests named RemoteValuesOnDisk
 * choose the data folder themselves to look at what is stored between games.
 */
#include "engine/storage/Files.h"
#include "engine/time/Time.h"
#include "service/ServiceGame.h"
#include "service/TemporaryFolder.h"

namespace {

struct RemoteValuesTest : testing::Test, ServiceGame {
    RemoteValuesTest() { start(); }
    ~RemoteValuesTest() override { Time::setCalendar(nullptr); }

    bool fetch() { return wait(backend->remoteValues->fetch()).hasSucceeded(); }
    std::string version() const { return backend->remoteValues->value("required_app_version").text; }
    // Counts the requests that really reached the service, which tells a fetch that was refused
    // from one that was never sent.
    size_t fetches() const {
        return std::ranges::count_if(service.requests(),
                                     [](const auto& request) { return request.path.ends_with(":fetch"); });
    }
};

TEST_F(RemoteValuesTest, CountOnceTheyAreActivated) {
    service.setValue("required_app_version", "1.2.3");
    service.setValue("qvx_placements", Json::Map{{"version", 7}});
    EXPECT_EQ(backend->remoteValues->lastFetch().status, RemoteFetch::Status::Pending);
    EXPECT_TRUE(fetch());
    EXPECT_EQ(backend->remoteValues->lastFetch().status, RemoteFetch::Status::Success);
    // Fetched but not yet activated, so the old state, an empty text, still holds.
    EXPECT_EQ(version(), "");
    wait(backend->remoteValues->activate());
    EXPECT_EQ(version(), "1.2.3");
    // A value is always handed out as text; a map arrives as its JSON.
    EXPECT_EQ(backend->remoteValues->value("qvx_placements").text, R"({"version":7})");
    EXPECT_EQ(backend->remoteValues->value("qvx_placements").source, RemoteValue::Source::Remote);
    EXPECT_EQ(backend->remoteValues->value("unheard-of").source, RemoteValue::Source::Static);

    // A fetch that brings nothing new still succeeds, and activating it must not empty the values.
    EXPECT_TRUE(fetch());  // nothing has changed
    wait(backend->remoteValues->activate());
    EXPECT_EQ(version(), "1.2.3");
}

TEST_F(RemoteValuesTest, SurviveABadServer) {
    EXPECT_TRUE(fetch());
    wait(backend->remoteValues->activate());
    service.setManners({.fails = true});
    EXPECT_FALSE(fetch());
    EXPECT_EQ(backend->remoteValues->lastFetch().status, RemoteFetch::Status::Failure);
    // The failed fetch leaves the value that was activated before it.
    EXPECT_EQ(version(), "1.0");

    // It asked to be left alone; the next question waits some minutes, but not for ever.
    service.setManners({});
    const size_t before = fetches();
    EXPECT_FALSE(fetch());
    // The fetch failed without a request, although the service is well again. Four minutes later
    // on the calendar the next one goes out.
    EXPECT_EQ(fetches(), before);
    Time::setCalendar([] { return std::time(nullptr) + 4 * 60; });
    EXPECT_TRUE(fetch());
}

// They hold at the next start, before any server has answered; and nobody else reads what proves the installation.
TEST(RemoteValuesOnDisk, HoldWithoutANet) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "remote-values-test";
    // An earlier run that broke off may have left its folder, and its values would make the first
    // turn meaningless.
    std::filesystem::remove_all(folder);
    // The order matters: the first turn fills the folder, and the second, with a new game and a
    // service that hangs up, has nothing else to read from. That is why it doesn't activate
    // anything and still expects "1.0".
    for (const bool hasNet : {true, false}) {
        ServiceGame game(folder);
        game.service.setManners({.hangsUp = !hasNet});
        const Backend& backend = game.start();
        EXPECT_EQ(game.wait(backend.remoteValues->fetch()).hasSucceeded(), hasNet);
        if (hasNet) game.wait(backend.remoteValues->activate());
        EXPECT_EQ(backend.remoteValues->value("required_app_version").text, "1.0");
    }
    const std::filesystem::perms mode = std::filesystem::status(folder / "remote-values.json").permissions();
    // Compared as a whole, so a single further right for the group or others fails the test.
    EXPECT_EQ(mode, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    std::filesystem::remove_all(folder);
}

// The device's clock stood at 2036 when it was registered.
TEST(RemoteValuesOnDisk, ARefusedInstallationIsMadeAnew) {
    const TemporaryFolder player;
    // By its "end" the old token is good for years, so the clock can't show that it is useless.
    // The service has to refuse it, and the same fetch must then succeed with a new installation.
    const Json installation = Json::Map{{"fid", "old"}, {"refreshToken", "old"}, {"token", "old"}, {"end", 2100000000}};
    writeFile(player.folder / "remote-values.json", Json(Json::Map{{"installation", installation}}).write());
    ServiceGame game(player.folder);
    const Backend& backend = game.start();
    EXPECT_TRUE(game.wait(backend.remoteValues->fetch()).hasSucceeded());
}

}  // namespace
