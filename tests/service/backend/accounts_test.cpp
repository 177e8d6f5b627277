#include "engine/time/Time.h"
#include "service/ServiceGame.h"
#include "service/backend/FirebaseAccounts.h"

namespace {

// How a task ended: "" or the name of its error.
template <class Value>
std::string errorOf(const Task<Value>& ended) {
    // An account failure carries the number of an AuthError in its code, so the cast gives back
    // the error whose name the tests compare.
    return ended.hasSucceeded() ? "" : std::string(nameOf(AuthError{ended.failure().code}));
}

struct AccountsTest : testing::Test, ServiceGame {
    AccountsTest() { start(); }
    // The calendar is global and would outlast the fixture: without this, later tests in the same
    // process would run at a shifted hour.
    ~AccountsTest() override { Time::setCalendar(nullptr); }

    std::string getCode(const std::string& email) {
        wait(backend->functions->call("sendLinkEmailClientNew", {{"email", email}}));
        return service.lastMail(email).code;
    }
    Task<void> follow(const std::string& email, const std::string& link) {
        return wait(backend->accounts->signInWithLink(email, link));
    }
    static void passHours(int hours) {
        // The hours are added to the real time at each question, so the clock keeps running. They
        // are captured by value because the calendar is used long after this function has
        // returned.
        Time::setCalendar([=] { return std::time(nullptr) + hours * 3600; });
    }
};

TEST_F(AccountsTest, ACodeFromAnEMailSignsInOnce) {
    const std::string ann = "ann@example.org", code = getCode(ann);
    const Task<Json> wrong = wait(backend->functions->call("getLinkCode", {{"email", ann}, {"code", "no"}}));
    // A wrong code is not a failed call: the task succeeds and its response is the word "error"
    // where a link would be.
    EXPECT_EQ(wrong.value()["response"].text(), "error");
    const Task<Json> right = wait(backend->functions->call("getLinkCode", {{"email", ann}, {"code", code}}));
    const std::string link = right.value()["response"].text();
    ASSERT_TRUE(Accounts::isSignInLink(link));

    int changes = 0;
    backend->accounts->onChange = [&] { ++changes; };
    EXPECT_EQ(errorOf(follow(ann, link)), "");
    // One sign-in is announced exactly once, however many requests it takes.
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(backend->accounts->currentUser()->email, ann);
    EXPECT_TRUE(backend->accounts->currentUser()->isEmailVerified);
    // The link was used up by the first sign-in. The second attempt fails, but it must not sign
    // out the user who is already there.
    EXPECT_EQ(errorOf(follow(ann, link)), "InvalidActionCode");
    EXPECT_EQ(backend->accounts->currentUser()->email, ann);
}

TEST_F(AccountsTest, ACodeCountsEvenIfTheNetIsGoneRightAfterIt) {
    const std::string ann = "ann@example.org", code = getCode(ann);
    const Task<Json> answer = wait(backend->functions->call("getLinkCode", {{"email", ann}, {"code", code}}));
    // Just the lookup of the account is cut off, while the sign-in itself gets through. The user's
    // address therefore has to be known without the lookup's answer.
    service.setManners({.hangsUp = true, .toWhom = "accounts:lookup"});
    EXPECT_EQ(errorOf(follow(ann, answer.value()["response"].text())), "");
    ASSERT_TRUE(backend->accounts->currentUser());
    EXPECT_EQ(backend->accounts->currentUser()->email, ann);
}

TEST_F(AccountsTest, LinksAreFoundInsideOthers) {
    const std::string link = "https://example.org/action?mode=signIn&oobCode=7&apiKey=k";
    // Escaping keeps the inner link's & signs from ending the outer parameter. In the next check
    // the link is wrapped twice and so escaped twice, and has to be unpacked one layer at a time.
    EXPECT_TRUE(Accounts::isSignInLink("https://a.page.link/?link=" + escapeForWeb(link)));
    EXPECT_TRUE(Accounts::isSignInLink("https://a.page.link/?deep_link_id=" +
                                       escapeForWeb("https://b.org/?link=" + escapeForWeb(link))));
    // The three that don't count: an empty text, a link with a code but another mode, and one with
    // the right mode but no code.
    for (const char* other :
         {"", "https://example.org/?mode=verifyEmail&oobCode=7", "https://example.org/?mode=signIn"})
        EXPECT_FALSE(Accounts::isSignInLink(other)) << other;
}

TEST_F(AccountsTest, ErrorsHaveTheirNumbers) {
    const auto create = [&](const char* email, const char* password) {
        return errorOf(wait(backend->accounts->createUser(email, password)));
    };
    const auto signIn = [&](const char* email, const char* password) {
        return errorOf(wait(backend->accounts->signInWithPassword(email, password)));
    };
    EXPECT_EQ(create("", "secret"), "MissingEmail");
    EXPECT_EQ(create("dora@example.org", ""), "MissingPassword");
    // The order matters from here: this account has to exist for the next two lines to fail with a
    // used address and a wrong password.
    EXPECT_EQ(create("dora@example.org", "secret"), "");
    EXPECT_EQ(create("dora@example.org", "secret"), "EmailAlreadyInUse");
    EXPECT_EQ(signIn("dora@example.org", "wrong"), "WrongPassword");
    EXPECT_EQ(signIn("carl@example.org", "secret"), "UserNotFound");
    EXPECT_EQ(errorOf(wait(backend->accounts->signInWithCustomToken("nonsense"))), "InvalidCustomToken");
    service.setManners({.fails = true});
    // The password is right this time, so the failing service alone decides the error.
    EXPECT_EQ(signIn("dora@example.org", "secret"), "NetworkRequestFailed");
}

TEST_F(AccountsTest, WhoeverIsSignedInStaysSo) {
    const Task<Json> token = wait(backend->functions->call("customToken2", {{"subscription_uuid", "player-1"}}));
    EXPECT_EQ(errorOf(wait(backend->accounts->signInWithCustomToken(token.value()["response"].text()))), "");

    // Without a net, he is still there.
    service.setManners({.hangsUp = true});
    // The new back end can't reach the service, so the user must come from what the previous one
    // stored.
    start();
    ASSERT_TRUE(backend->accounts->currentUser());
    EXPECT_EQ(backend->accounts->currentUser()->id, "player-1");
    // A failed reload is no reason to sign anybody out; the user stays as he was.
    EXPECT_EQ(errorOf(wait(backend->accounts->reload())), "NetworkRequestFailed");
    EXPECT_TRUE(backend->accounts->currentUser());
    EXPECT_FALSE(backend->accounts->currentUser()->isEmailVerified);

    // Somebody deletes the account from another device.
    service.setManners({});
    wait(backend->functions->call("deleteUser", {{"uid", "player-1"}}));
    start();
    // The stored user is there at first and goes once the service has said that the account is
    // gone, which takes some frames.
    runUntil([&] { return !backend->accounts->currentUser(); });
    start();
    // No frame has run since this back end was made, so the account must already be missing from
    // what was stored.
    EXPECT_FALSE(backend->accounts->currentUser());
}

TEST_F(AccountsTest, TokensAreRenewedBeforeTheyEnd) {
    wait(backend->accounts->createUser("dora@example.org", "secret"));
    const std::string first = wait(backend->accounts->idToken()).value();
    EXPECT_EQ(wait(backend->accounts->idToken()).value(), first);
    passHours(1);
    // Both ask before a frame has run, while the old token is out of date. They must end up with
    // the same new token instead of renewing it twice with different results.
    const Task<std::string> one = backend->accounts->idToken(), other = backend->accounts->idToken();
    EXPECT_NE(wait(one).value(), first);
    EXPECT_EQ(wait(other).value(), one.value());

    // What the function answers doesn't matter here; the test looks at the Authorization header of
    // the request that reached the service.
    service.setFunction("who", [](const Json&) { return Json::Map{}; });
    wait(backend->functions->call("who", {}));
    EXPECT_EQ(service.requests().back().header("Authorization"), "Bearer " + one.value());
    backend->accounts->signOut();
    wait(backend->functions->call("who", {}));
    EXPECT_EQ(service.requests().back().header("Authorization"), "");
}

// A late answer must not bring back somebody who has left.
TEST_F(AccountsTest, SigningOutEndsWhatIsUnderWay) {
    wait(backend->accounts->createUser("dora@example.org", "secret"));
    const Task<void> late = backend->accounts->signInWithPassword("dora@example.org", "secret");
    // No frame runs between the two calls, so the sign-in is still under way when the player
    // leaves, and has to end as Cancelled.
    backend->accounts->signOut();
    EXPECT_EQ(errorOf(wait(late)), "Cancelled");
    EXPECT_FALSE(backend->accounts->currentUser());

    const Task<void> unwanted = backend->accounts->signInWithPassword("dora@example.org", "secret");
    unwanted.cancel();
    wait(unwanted);
    // Thirty more frames give an answer that arrives in spite of the cancelling its chance to do
    // harm.
    for (int frame = 0; frame < 30; ++frame) engine.runFrame();
    EXPECT_FALSE(backend->accounts->currentUser());
}

TEST_F(AccountsTest, FunctionsGetTheirValuesAsTheyAre) {
    // This is 2 to the power of 53, plus 1, the first whole number a double can't hold: passing
    // through one would turn the final 3 into a 2.
    const int64_t large = 9007199254740993;
    service.setFunction("echo", [](const Json& data) { return data; });
    service.setFunction("nothing", [](const Json&) { return Json(); });
    const Json::Map data = {{"email", nullptr},
                            {"scope", 2},
                            {"debug", false},
                            {"large", large},
                            {"map", Json::Map{{"text", "é"}, {"list", Json::List{1, large}}}}};
    EXPECT_EQ(wait(backend->functions->call("echo", data)).value(), Json(data));
    // On its way the large number is a map whose "value" is text; the comparison above shows that
    // it comes back as a number.
    EXPECT_THAT(service.calls("echo").at(0)["large"]["value"].text(), "9007199254740993");
    // An empty result counts as a failure, just like a function the service doesn't know.
    EXPECT_FALSE(wait(backend->functions->call("nothing", {})).hasSucceeded());
    EXPECT_FALSE(wait(backend->functions->call("unheard-of", {})).hasSucceeded());
}

}  // namespace
