/*
 * Checks the service's requests about accounts and feedback on a ServiceStage, where cloud
 * functions give prepared answers. A test lays down a response with answer(), starts a request on
 * the service and lets stage.finish() run it to its end; then it reads the task's value,
 * GetLastErrorCode() or the recorded call. A function without a prepared answer fails, which is
 * how the tests play a broken connection. The last tests need no stage, since hashing passwords
 * and judging addresses are plain functions.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"
#include "service/ServiceStage.h"
#include "service/core/EmailAddress.h"

namespace {

struct SignInTest : testing::Test {
    // The log is already listening when the stage starts, as members are built before this body
    // runs.
    SignInTest() { stage.start(); }

    // The response stays until it is replaced or the answers are cleared, so a later call for the
    // same function overrides it.
    void answer(std::string_view function, std::string_view response) {
        stage.functions().answers[std::string(function)] = Json::Map{{"response", response}};
    }
    // Needs at least one request before it. The reference points into the list of calls, so read
    // it before the next request is made.
    const Json& lastRequest() { return stage.functions().calls.back().second; }

    ServiceStage stage;
    // Refers into stage and so must be declared after it.
    corvellPlusSystem& service = stage.service;
    LogCapture log;  // failures are reported
};

TEST_F(SignInTest, ACodeBecomesALinkThatSignsIn) {
    answer("sendLinkEmailClientNew", "ok");
    // Asks for a code to type in, which the flag digit4Code tells the function, and remembers the
    // address as pending for the link that follows.
    stage.finish(service.SendEmailLinkClient("ann@example.com", true, false));
    EXPECT_EQ(service.GetLastErrorCode(), AuthError::None);
    EXPECT_EQ(EmailLinks::GetPendingEmailLink(), "ann@example.com");
    EXPECT_TRUE(lastRequest()["digit4Code"].flag());
    EXPECT_FALSE(service.GetVendorId().empty());
    EXPECT_EQ(lastRequest()["runtime"]["vendor_id"].text(), service.GetVendorId());

    // For this function the answer "error" means a wrong code, hence WrongPassword; from
    // sendLinkEmailNew the same word is a plain Failure.
    answer("getLinkCode", "error");
    const Task<std::string> wrong = service.GetLinkCode("ann@example.com", "ABCD");
    stage.finish(wrong);
    EXPECT_EQ(service.GetLastErrorCode(), AuthError::WrongPassword);

    answer("getLinkCode", "https://example.com/?mode=signIn&oobCode=7&apiKey=k");
    const Task<std::string> link = service.GetLinkCode("ann@example.com", "ABCE");
    stage.finish(link);
    // No address is passed here: the user gets the one that SendEmailLinkClient left pending. True
    // only says that the link was taken up; the result is there some frames later.
    ASSERT_TRUE(service.ProcessEmailLink(link.value()));
    stage.run(3);
    EXPECT_EQ(service.GetCodeProcessEmailLink(), 1);
    EXPECT_EQ(SignIn::GetFirebaseUserEmail(), "ann@example.com");

    // Whoever leaves by himself is gone, and nobody signs him in again.
    service.SignOut(false, true, "");
    EXPECT_FALSE(SignIn::isSignedIn());
    EXPECT_TRUE(SignIn::HasSignedOut());
    // With the pending address gone, an old link has nobody left to sign in.
    EXPECT_EQ(EmailLinks::GetPendingEmailLink(), "");
    // The log has been listening since the fixture was built, so this covers every step above.
    // Looking for "ann@" finds the address whatever its domain.
    for (const auto& message : log.messages()) EXPECT_THAT(message.text, testing::Not(testing::HasSubstr("ann@")));
}

TEST_F(SignInTest, TellsWhatWentWrongWithTheRequest) {
    struct Case {
        std::string_view answer;
        AuthError expected;
    };
    // Only the two known sentences get codes of their own; other errors become Failure. The third
    // text carries an address, which must not reach the log through the server's own words.
    for (const auto& [text, expected] : std::vector<Case>{
             {"ok", AuthError::None},
             {"error", AuthError::Failure},
             {"Error: ann@example.com is barred", AuthError::Failure},
             {"Error: There is no user record corresponding to the provided email.", AuthError::UserNotFound},
             {"Error: The email address is already in use by another account.", AuthError::EmailAlreadyInUse}}) {
        answer("sendLinkEmailNew", text);
        stage.finish(service.SendEmailLink("ann@example.com", false, true));
        EXPECT_EQ(service.GetLastErrorCode(), expected) << text;
    }
    // Now the request itself fails. The task still ends with a value, and ProcessEmailLink refuses
    // that value, so a caller may pass it on unchecked.
    stage.functions().answers.clear();
    const Task<std::string> link = service.GetLinkCode("ann@example.com", "ABCD");
    stage.finish(link);
    EXPECT_EQ(service.GetLastErrorCode(), AuthError::Failure);
    EXPECT_EQ(link.value(), "");
    EXPECT_FALSE(service.ProcessEmailLink(link.value()));
    for (const auto& message : log.messages()) EXPECT_THAT(message.text, testing::Not(testing::HasSubstr("ann@")));
}

TEST_F(SignInTest, ARefusedDeletionIsNone) {
    // With nobody signed in the answer is false at once, and no request goes out.
    const Task<bool> nobody = service.DeleteCurrentUser();
    stage.finish(nobody);
    EXPECT_FALSE(nobody.value());
    EXPECT_TRUE(stage.functions().calls.empty());

    stage.accounts().change(AccountUser{.id = "7"});
    for (const std::string_view response : {"no", "ok"}) {
        answer("deleteUser", response);
        const Task<bool> deletion = service.DeleteCurrentUser();
        stage.finish(deletion);
        EXPECT_EQ(deletion.value(), response == "ok");
        // Even after "ok" the user stays signed in: DeleteCurrentUser doesn't sign out, so whoever
        // calls it must do that as a step of its own.
        EXPECT_TRUE(SignIn::isSignedIn());
    }
}

TEST_F(SignInTest, RequestsSayWhoAsksEvenIfItIsNobody) {
    stage.finish(service.SendFeedback("more fish", 0));
    EXPECT_TRUE(lastRequest()["email"].isNull());
    // The written text is checked as well, because the field has to be sent as null and not left
    // out.
    EXPECT_THAT(lastRequest().write(), testing::HasSubstr("\"email\":null"));
    // The first request had no prepared answer and failed; only an "ok" marks feedback as sent.
    EXPECT_FALSE(Feedback::IsFeedbackSent());
    answer("saveFeedback", "ok");
    stage.finish(service.SendFeedback("more fish", 0));
    EXPECT_TRUE(Feedback::IsFeedbackSent());
}

// Keeps each report as "kind: message" and ignores the other calls. The list belongs to the test,
// since the backend takes ownership of this object and the test still has to read what was
// reported.
struct KeptReports : CrashReports {
    explicit KeptReports(std::vector<std::string>& all) : all(all) {}
    void reportUncaughtAsFatal(bool) override {}
    void setKey(std::string_view, std::string_view) override {}
    void setUserId(std::string_view) override {}
    void report(std::string_view kind, std::string_view message) override {
        all.push_back(fmt::format("{}: {}", kind, message));
    }
    std::vector<std::string>& all;
};

TEST_F(SignInTest, FeedbackThatIsLostIsReportedInItsOwnWords) {
    std::vector<std::string> reports;
    service.backend().crashReports = std::make_unique<KeptReports>(reports);
    // The first request fails for want of an answer, the second is answered with something other
    // than "ok". Both are reported under the same kind, but with different words.
    stage.finish(service.SendFeedback("more fish", 0));
    answer("saveFeedback", "full");
    stage.finish(service.SendFeedback("more fish", 0));
    // The first report ends with the text of the error, so only its beginning is fixed; the second
    // must match entirely, with the server's answer at its end.
    EXPECT_THAT(reports,
                testing::ElementsAre(testing::StartsWith("FeedbackLRSentFailure: SendFeedback encountered an error: "),
                                     "FeedbackLRSentFailure: feedback sent failed. full"));
}

TEST_F(SignInTest, RequestsToOtherAddressesNeedAVersion) {
    const HttpRequest request = CloudFunctions::preparePost("https://example.com/", "1.0.0", {{"topic", "fish"}});
    EXPECT_EQ(request.method, "POST");
    // The version of the address comes first, then the common fields about the client, and the
    // caller's own fields last.
    EXPECT_THAT(request.body, testing::StartsWith(R"({"api_version":"1.0.0","app_version":"1.9.5")"));
    EXPECT_THAT(request.body, testing::EndsWith(R"("client_sku":"Android","topic":"fish"})"));
    // Without a version the request is refused before anything is sent.
    EXPECT_THROW((void)CloudFunctions::preparePost("https://example.com/", ""), std::invalid_argument);
}

TEST(Passwords, AreTheSameOnEveryDevice) {
    // Case is ignored in the address but counts in the password, so a player who types INFO on
    // another device still gets the same hash.
    EXPECT_EQ(SignIn::hashPassword("INFO@example.com", "secret"), SignIn::hashPassword("info@example.com", "secret"));
    EXPECT_NE(SignIn::hashPassword("info@example.com", "Secret"), SignIn::hashPassword("info@example.com", "secret"));
    EXPECT_EQ(SignIn::hashPassword("ann@example.com", "secret1").size(), 44u);
    // A text that was not encrypted comes back unchanged instead of failing.
    EXPECT_EQ(SignIn::decryptPassword("abc"), "abc");
}

// A plain address is the stricter kind: each one listed here is a mailbox too, but not the other
// way round.
TEST(EmailAddress, IsWhatPlayersMayType) {
    struct Case {
        std::string_view text;
        bool isPlain, isMailbox;
    };
    // "ann@example" is a mailbox but not plain, as its domain has no dot. A leading blank, a name
    // before angle brackets and a quoted part are likewise accepted only as mailboxes. Dots at
    // either end of the domain or doubled in the name fail both checks.
    for (const auto& [text, isPlain, isBox] : std::vector<Case>{{"Ann@Example.com", true, true},
                                                                {"o'neil+game@mail.example.co", true, true},
                                                                {"ann@example", false, true},
                                                                {"ann@.example.com", false, false},
                                                                {"ann@example.com.", false, false},
                                                                {"an..n@example.com", false, false},
                                                                {" ann@example.com", false, true},
                                                                {"Ann B <ann@example.com>", false, true},
                                                                {"\"a n\"@example.com", false, true},
                                                                {"@example.com", false, false},
                                                                {"ann", false, false},
                                                                {"", false, false}}) {
        EXPECT_EQ(isPlainAddress(text), isPlain) << text;
        EXPECT_EQ(isMailbox(text), isBox) << text;
    }
}

}  // namespace
