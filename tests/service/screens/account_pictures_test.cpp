// Every screen on the way to an account and out of it, with texts as long as they come. Look at them in build/pictures.
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "framework/widgets/UIO_TextButton.h"
#include "service/TemporaryFolder.h"
#include "service/backend/ServiceSettings.h"
#include "service/screens/DebugMenu.h"
#include "service/screens/HubStage.h"
#include "service/screens/account/landingScreen.h"
#include "service/screens/account/popupDeleteAccount.h"
#include "service/screens/account/registerScreen.h"
#include "service/screens/account/screenProfile.h"
#include "service/screens/account/screenRegisterFull.h"
#include "service/screens/account/screenReset.h"
#include "service/screens/account/screenTrySignUp.h"
#include "service/screens/account/verificationScreen.h"
#include "service/screens/popupInfoScreen.h"
#include "service/screens/screenUserJourney.h"

namespace {

// Long enough to show whether fields and texts cope with it on the narrowest form.
const std::string longAddress =
    "maximiliane.von-und-zu-hohenlohe-langenburg+bruntkeep@post.hauptverwaltung.example.org";

// Puts a settings file of its own into use and withdraws it at the end. The destructor's body runs
// before the folder, as its base, is removed.
class Settings : TemporaryFolder {
public:
    Settings() { use(false); }
    ~Settings() { ServiceSettings::useFile({}); }
    // May be called again during a test. It rewrites the same file with "true" or "false" in the
    // first attribute and has it read anew.
    void use(bool isDevelopment) const {
        writeFile(folder / "settings.xml", fmt::format(fmt::runtime(text), isDevelopment));
        ServiceSettings::useFile(folder / "settings.xml");
    }

private:
    static constexpr std::string_view text = R"(<services isDevelopment="{}">
  <game gameName="bruntkeep" actionLink="https://bruntkeep.example/action" supportLink="https://bruntkeep.example/help"/>
  <links agreement="https://bruntkeep.example/terms" privacy="https://bruntkeep.example/privacy"/>
</services>)";
};

// Whatever a player must press or read stands on its sheet, and the sheet on the screen.
void expectTidy(std::string_view name) {
    const SceneObject& all = ServiceOverlay::instance()->object();
    // A sheet must fit its screen, and the buttons at its foot must fit the sheet.
    for (const UIO_Sheet* sheet : all.getAllBelow<UIO_Sheet>()) {
        const RVUIScreenBase& screen = *sheet->uiScreen();
        EXPECT_LE(sheet->w(), screen.width()) << name;
        EXPECT_LE(sheet->h(), screen.height()) << name;
        for (const UIO_TextButton* button : sheet->foot().object().getAllBelow<UIO_TextButton>()) {
            // The place is counted from the middle of the sheet, so the distance plus half the
            // button may reach half the sheet at most. On a sheet 600 wide, a button 200 wide at x
            // = 180 ends at 280 and fits within 300; at x = 210 it would end at 310 and fail.
            const Vec3 place = button->object().position() - sheet->object().position();
            EXPECT_LE(std::abs(place.x) + button->w2(), sheet->w2()) << name << ": " << button->label();
            EXPECT_LE(std::abs(place.y) + button->h2(), sheet->h2()) << name << ": " << button->label();
        }
    }
}

class AccountPictures : public testing::TestWithParam<std::pair<int, int>> {
protected:
    void draw(std::string_view name) {
        // The size is part of the name, so the runs in different forms don't overwrite each
        // other's pictures.
        stage.draw(fmt::format("account_{}_{}x{}", name, GetParam().first, GetParam().second));
        expectTidy(name);
    }
    template <class Screen>
    void drawScreen(std::string_view name) {
        // Empties the stack first, so nothing from an earlier picture lies below the new screen.
        stage.service.ResetScreens();
        stage.hub->open<Screen>();
        draw(name);
    }
    void press(const HubScreen& screen, std::string_view label) {
        // Finds the button by its exact label and taps it where it stands. Without such a button
        // the test fails instead of going on silently.
        for (UIO_TextButton* button : screen.object().getAllBelow<UIO_TextButton>())
            if (button->label() == label) return stage.tap(*button);
        FAIL() << "no button says " << label;
    }

    // Declared before the stage, so the settings are in use when the service starts and stay until
    // it has ended.
    Settings settings;
    HubStage stage{{.display = Display::Offscreen, .width = GetParam().first, .height = GetParam().second}};
};

TEST_P(AccountPictures, TheWayIn) {
    drawScreen<landingScreen>("landing");
    Preferences::setText("subscription_email", longAddress);
    SignIn::ShowLogin();
    draw("login");
    // Must be prepared before the button is pressed. The back end then refuses the address, and
    // the next picture shows the login with that refusal.
    stage.functions().answers["sendLinkEmailClientNew"] =
        Json::Map{{"response", "Error: There is no user record corresponding to the provided email."}};
    press(stage.hub->screen<registerScreen>(), "LOG IN");
    draw("login_refused");
    stage.service.ResetScreens();

    SignIn::ShowSignUp();
    // Login and sign-up share registerScreen, so the fields are looked up there after ShowSignUp
    // has opened it.
    for (EmailField* field : stage.hub->screen<registerScreen>().object().getAllBelow<EmailField>())
        field->setText(longAddress);
    draw("signup");
    EmailLinks::SetPendingEmailLink(longAddress);
    drawScreen<verificationScreen>("verification");
    drawScreen<screenRegisterFull>("register_full");
    drawScreen<screenReset>("reset");
    stage.service.ResetScreens();
    stage.hub->screen<screenTrySignUp>().show();  // it is no part of the stack
    draw("gate");
}

TEST_P(AccountPictures, NoWayIn) {
    drawScreen<landingScreen>("landing_offline");  // nobody answers at the fakes' address
    // The landing screen is opened anew after the exchange, to be drawn with functions that are
    // offline.
    stage.service.backend().functions = std::make_unique<OfflineFunctions>();
    drawScreen<landingScreen>("landing_without_service");
}

TEST_P(AccountPictures, TheWayOut) {
    stage.accounts().change(AccountUser{.id = "1", .email = longAddress});
    drawScreen<screenProfile>("profile");
    // Both callbacks do nothing, as the pop-up is merely drawn here.
    stage.hub->screen<popupDeleteAccount>().ShowPopup([] {}, [] {}, "input", "test");
    draw("deletion");
}

TEST_P(AccountPictures, WhatGoesWrong) {
    EmailLinks::SetPendingEmailLink(longAddress);
    stage.hub->open<verificationScreen>();
    // The error has to be set before the banner is played, which shows the last one.
    stage.service.ForceLastError(AuthError::Failure);
    stage.hub->playErrorBanner();
    draw("error_banner");
    stage.service.PopScreen();
    stage.functions().answers["getLinkCode"] = Json::Map{{"response", "error"}};
    // The boxes are tapped first so that the typed letters go to them. The refusal of the code was
    // prepared above.
    stage.tap(*stage.hub->screen<verificationScreen>().object().getBelow<UIO_CodeBoxes>());
    stage.play("0 type NOPE");
    draw("error_notice");
    std::string complaint;
    // Joins 39 sentences, far more than a notice has room for. The long title and button labels
    // below press on the sheet from the other sides, and draw() checks that the buttons still fit.
    for (int line = 1; line < 40; ++line) complaint += fmt::format("Reason {} is longer than anybody reads. ", line);
    stage.hub->showNotice({.title = "EVERYTHING THAT CAN GO WRONG HAS GONE WRONG",
                           .text = complaint,
                           .ok = "I UNDERSTAND, AND WILL TRY AGAIN",
                           .cancel = "NOT NOW",
                           .onCancel = [] {},
                           .type = "error",
                           .context = "test"});
    draw("error_long");
}

TEST_P(AccountPictures, TheQuizAndTheNumbers) {
    // One screen shows all pages of the quiz, so the presses must keep this order: each label
    // belongs to the page that the step before has brought up.
    auto& journey = stage.hub->screen<screenUserJourney>();
    stage.hub->ToUserJourneyScreen1();
    draw("quiz_introduction");
    press(journey, "GO ON");
    draw("quiz_game");
    press(journey, "I LIKE IT");
    draw("quiz_analysing");
    // The analysis ends by itself within these 200 frames, without a press.
    stage.run(200);
    draw("quiz_analysed");
    press(journey, "SHOW ME");
    draw("quiz_result");
    press(journey, "NO, THANKS");
    const Json end = stage.events().named("user_quiz_ended").at(0);
    // Joins the two fields to check them at once. Nothing is put between them here, so the comma
    // comes from the event itself.
    EXPECT_EQ(end["likedGames"].text() + end["result"].text(), "Bruntkeep,no_thanks");
    stage.hub->ToUserJourneyScreenStats();
    draw("numbers");
    press(journey, "MORE");
    draw("more_numbers");
}

TEST_P(AccountPictures, WhatDevelopersSee) {
    // Switches to development settings while the stage runs. Both screens are opened afterwards
    // and so are drawn under the new setting.
    settings.use(true);
    drawScreen<DebugMenu>("debug");
    drawScreen<landingScreen>("landing_of_developers");
}

// Every test runs three times: on a wide window, on one of 4:3 and on an upright one.
INSTANTIATE_TEST_SUITE_P(Forms, AccountPictures,
                         testing::Values(std::pair(1365, 768), std::pair(1024, 768), std::pair(768, 1365)));

}  // namespace
