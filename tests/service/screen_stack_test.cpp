/*
 * Checks the stack of screens that lies over the game: which screen is visible, when the game
 * stands still and what is reported as a screen view. Simple cards take the place of real screens
 * and remember whether they are open. Pushing and popping them, and opening views outside the
 * stack, has to keep the game paused until the last of them is gone.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "service/ServiceStage.h"
#include "service/core/ScreenStack.h"

using testing::ElementsAre;

namespace {

struct Card : ServiceScreen {
    explicit Card(std::string name) : name(std::move(name)) {}
    void show() override { isOpen = true; }
    void hide() override { isOpen = false; }
    bool isShown() const override { return isOpen; }
    std::string screenName() const override { return name; }

    std::string name;
    bool isOpen = false;
};

struct ScreenStackTest : testing::Test {
    ScreenStackTest() {
        stage.start();
        // Set after the start, so the list holds what the tests themselves bring about.
        stage.service.SDKOverlayActive = [this](bool isActive) { told.push_back(isActive); };
    }
    // Runs a frame before looking, since it is the next frame that shows the effect on the time
    // scale.
    bool gameStandsStill() {
        stage.run(1);
        return Time::scale() == 0.0f;
    }

    ServiceStage stage;
    // The service itself is the stack. The reference is bound to the stage's service and so must
    // be declared after the stage.
    ScreenStack& stack = stage.service;
    std::vector<bool> told;
    // Two names carry an orientation and mixed case. The reports drop both: "loginScreen_Portrait"
    // becomes "loginscreen".
    Card login{"loginScreen_Portrait"}, profile{"screenProfile_landscape"}, notice{"notice"};
};

TEST_F(ScreenStackTest, TheGameGoesOnOnceNothingLiesOverIt) {
    stack.PushScreen(login, false);
    // With false the card is a main screen and hides the one below it. With true, as for the
    // notice, it is a pop-up and the screen below stays visible.
    stack.PushScreen(profile, false);
    EXPECT_FALSE(login.isOpen);
    stack.PushScreen(notice, true);
    EXPECT_TRUE(profile.isOpen);
    stack.viewOpened();  // a page of the web
    stack.PopScreen();
    stack.PopScreen();
    EXPECT_TRUE(login.isOpen);
    // The stack is empty now, but the opened view still holds the game until viewClosed.
    stack.PopScreen();
    EXPECT_TRUE(gameStandsStill());
    stack.viewClosed();
    EXPECT_FALSE(gameStandsStill());
    EXPECT_FALSE(told.back());
    // The host is told once that the overlay is gone, not after every pop.
    EXPECT_EQ(std::ranges::count(told, false), 1);

    // A pop is reported under the name of the screen that comes to light, so the last one has an
    // empty name.
    std::vector<std::string> views;
    for (const Json& view : stage.events().named("screen_view"))
        views.push_back(view["direction"].text() + " " + view["screen_class"].text() + " " +
                        view["screen_name"].text());
    EXPECT_THAT(views, ElementsAre("push main loginscreen", "push main screenprofile", "push popup notice",
                                   "pop main screenprofile", "pop main loginscreen", "pop main "));
}

TEST_F(ScreenStackTest, AScreenCanGoFromWhereverItLies) {
    stack.PushScreen(login, false);
    stack.PushScreen(profile, false);
    // The login lies hidden below the profile. Taking it out must not disturb the screen on top.
    stack.DestroyScreen(login);
    EXPECT_TRUE(profile.isOpen);
    EXPECT_EQ(stack.CountScreen(), 1);
    stack.PushScreen(notice, true);
    stack.DestroyScreen(profile);  // not while there is a pop-up
    EXPECT_EQ(stack.CountScreen(), 1);
    stack.ResetScreens();
    EXPECT_FALSE(profile.isOpen || notice.isOpen || stack.IsAnyScreenActive());
    EXPECT_FALSE(gameStandsStill());
}

TEST_F(ScreenStackTest, ButtonsTellOnWhichScreenTheyWerePressed) {
    // Reports a button without saying where it is, and reads back the screen name that the service
    // filled in.
    const auto press = [this] {
        ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
        return stage.events().named("element_interaction").back()["screen_name"].text();
    };
    EXPECT_EQ(press(), "");
    stack.PushScreen(login, false);
    EXPECT_EQ(press(), "loginscreen");
    stack.viewOpened();
    // While a view is open, the name it reports takes the place of the stack's. Closing it brings
    // back the screen on top, without a new report.
    stack.reportView("push", "main", "inbox");
    EXPECT_EQ(press(), "inbox");
    stack.viewClosed();
    EXPECT_EQ(press(), "loginscreen");
}

TEST_F(ScreenStackTest, NobodyOpensTheSameScreenTwice) {
    stack.PushScreen(login, false);
    LogCapture log;
    // The second push is refused with a message in the log, and the count stays at 1.
    stack.PushScreen(login, false);
    EXPECT_TRUE(log.has("pushed twice"));
    EXPECT_EQ(stack.CountScreen(), 1);
}

}  // namespace
