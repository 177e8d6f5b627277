// Players and their accounts: the whole game, its service's stand-in beside it, and a touch list for each player.
#include <fmt/format.h>

#include "app/ProgramTest.h"
#include "engine/resources/Json.h"
#include "engine/storage/Files.h"
#include "service/StandIn.h"

using testing::HasSubstr;
using testing::Not;

namespace {

// Parts of touch lists; a frame goes before the profile opens.
const std::string openProfile = "tap left+136 bottom+58\n", yes = "+60 tap -149 -62\n";
// Like openProfile it begins without a frame, so the caller puts "300 " or "+100 " before it.
const std::string logOut = openProfile + "+60 tap 0 -136\n" + yes;
const std::string typeCode = "+120 tap -42 -46\n+20 type ";
// Begins at a frame of its own, so it stands first in a list. By itself it leaves the player
// signed out; a code or a link has to follow.
const std::string askForMail = "300 " + openProfile +
                               "+60 tap 0 -38\n"  // LOG IN
                               "+60 tap 0 0\n"
                               "+20 type ann@example.org\n"
                               "+20 tap 0 -45\n";
const std::string link = "https://bruntkeep.example/action?mode=signIn&apiKey=stand-in&oobCode=1";

struct AccountTest : ProgramTest {
    // Each call is a new run of the program on the same folder and service, so what one run
    // stores, the next one finds. The added quit leaves 150 frames after the last touch for
    // answers to arrive, and ends the game. The stream is a temporary, closed at the end of its
    // statement and thus before the game reads the list.
    std::string play(const std::string& touches, const std::string& options = "") const {
        std::ofstream(folder / "touches.txt") << touches << "+150 quit\n";
        const Ending ending =
            game(fmt::format("--headless --fixed-step --seed 1 --service {0} --data {1} --touches {1}/touches.txt {2}",
                             service.settings().string(), folder.string(), options));
        EXPECT_EQ(ending.code, 0) << ending.output;
        return ending.output;
    }
    // Looks at what the last run left on disk, so it is of use only after play() has returned. No
    // file counts as signed out.
    bool isSignedIn() const {
        return readFile(folder / "preferences.json").value_or("").find("refreshToken") != std::string::npos;
    }
    // A file that is missing or does not parse is replaced by an empty Json, so the lookup itself
    // does not stop the test.
    Json stored(std::string_view key) const {
        return Json::parse(readFile(folder / "preferences.json").value_or("")).value_or(Json())[key];
    }

    StandIn service{SOURCE_DIR "/tools/service/sample"};
};

TEST_F(AccountTest, ACodeSignsInAfterAWrongOne) {
    const std::string output = play(askForMail + typeCode + "NOPE\n" + "+60 tap 0 -62\n" + typeCode + "KEEP\n");
    EXPECT_TRUE(isSignedIn()) << output;
    // Two calls show that the wrong code went to the service too, and that the player could type
    // again after it.
    EXPECT_EQ(service.calls("getLinkCode").size(), 2U);
    EXPECT_THAT(output, Not(HasSubstr("KEEP")));  // a log goes from hand to hand
}

TEST_F(AccountTest, WhoeverIsUnknownCanSignUp) {
    const std::string output = play("300 " + openProfile +
                                    "+60 tap 0 -38\n"
                                    "+60 tap 0 0\n"
                                    "+20 type new@example.org\n"
                                    "+20 tap 0 -45\n"
                                    "+60 tap 0 -138\n"  // CREATE ACCOUNT, twice
                                    "+60 tap 0 -145\n" +
                                    typeCode + "KEEP\n");
    EXPECT_TRUE(isSignedIn()) << output;
}

TEST_F(AccountTest, ALinkSignsInAndThePlayerLeavesAgain) {
    const std::string output = play(askForMail + "+120 link " + link + "\n");
    EXPECT_TRUE(isSignedIn()) << output;
    EXPECT_THAT(output, Not(HasSubstr("oobCode")));

    // The second run finds the session of the first in the folder; without it there would be
    // nobody to log out.
    play("300 " + logOut);
    EXPECT_FALSE(isSignedIn());
}

TEST_F(AccountTest, ALinkThatStartsTheGameSignsIn) {
    // The first run only asks for the mail. Were it signed in already, the check after the second
    // run would prove nothing, hence the ASSERT.
    play(askForMail);
    ASSERT_FALSE(isSignedIn());
    // The quotes keep the shell from cutting the link at its ampersands. The touch only holds the
    // game open: 300 frames, and 150 more until it quits.
    const std::string output = play("300 point 0 0\n", "--link '" + link + "'");
    EXPECT_TRUE(isSignedIn()) << output;
}

TEST_F(AccountTest, ADeletedAccountIsGoneEverywhere) {
    // The 200 frames let the sign-in finish before the profile is opened again.
    play(askForMail + typeCode + "KEEP\n" + "+200 " + openProfile + "+60 tap 0 -210\n" + yes +
         "+60 tap 0 26\n+20 type ann@example.org\n+20 tap 0 -50\n");
    EXPECT_FALSE(isSignedIn());
    EXPECT_EQ(service.calls("deleteUser").size(), 1U);
}

TEST_F(AccountTest, ANewDeviceKeepsTheSaves) {
    // Written before the game starts, so that it finds an old device with coins. The coins must
    // outlast the change and the id must not, which tells a new device from a folder wiped clean.
    writeFile(folder / "preferences.json", R"({"0heroCoins": 12, "vendor_id": "old"})");
    play("300 " + openProfile +
         "+90 tap right-50 top-50\n"  // the developers' menu
         "+90 tap 153 -282\n" +
         yes + "+200 point 0 0\n");
    EXPECT_EQ(stored("0heroCoins").number(), 12);
    EXPECT_TRUE(stored("vendor_id").isNull());
}

// The parameter holds the options for the screen. The same touches must work on them all, which is
// why some are given from an edge, such as bottom+58.
struct FirstEvening : AccountTest, testing::WithParamInterface<const char*> {};

TEST_P(FirstEvening, LeadsANewPlayerTheWholeWay) {
    Json saleAfterTwoMissions = Json::parse(R"({"indexVersion": 2, "posts2": [{"conditionalValues": [
        {"conditions": [{"type": "compare_greater_equal", "value": "matches_played", "constant_int": 2}],
         "post": {"group": "bruntkeep", "version": 1, "status": "live", "filename": "sale.json"}}]}]})")
                                    .value();
    // The address is known only once the service runs, so it cannot stand in the text above. The
    // index must be in place before the first run asks for it.
    saleAfterTwoMissions.set("baseUrl", service.address() + "/posts/");
    service.setValue("qvxp_index", saleAfterTwoMissions);
    const std::string postOpens = "Event rib_popup_shown";

    const std::string firstEvening = play(readFile(SOURCE_DIR "/tests/app/first_evening.txt").value(), GetParam());
    EXPECT_TRUE(isSignedIn()) << firstEvening;
    EXPECT_EQ(stored("0tutorial").number(), 3);  // stars
    EXPECT_EQ(stored("played_games").text(), "2");
    // With two games played the condition of the post is met, yet it may not open in this run. It
    // opens in the next one, which closes it and then logs out.
    EXPECT_THAT(firstEvening, Not(HasSubstr(postOpens)));

    const std::string closePost = "400 tap 379 289\n";
    EXPECT_THAT(play(closePost + "+100 " + logOut), HasSubstr(postOpens));
    EXPECT_FALSE(isSignedIn());

    // Read after logging out and compared after one more run without an account: the player must
    // go on with the same save, and the post must not open again.
    const double coins = stored("0heroCoins").number();
    EXPECT_THAT(play("300 tap 0 bottom+56\n+150 tap -447 bottom+66\n"), Not(HasSubstr(postOpens)));
    EXPECT_FALSE(isSignedIn());
    EXPECT_GT(coins, 0);
    EXPECT_EQ(stored("0heroCoins").number(), coins);  // an empty slot would begin anew
}

INSTANTIATE_TEST_SUITE_P(PhoneTabletAndUsualSize, FirstEvening,
                         testing::Values("--size 2400x1080 --dpi 400", "--size 1024x768 --dpi 132", ""));

}  // namespace
