#include <gmock/gmock.h>

#include "audio/AudioClasses.h"
#include "engine/audio/AudioSource.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "framework/storage/GE_Settings.h"
#include "framework/widgets/UIO_InputField.h"
#include "framework/widgets/UIO_TextButton.h"
#include "service/screens/HubStage.h"
#include "service/screens/SmallWidgets.h"
#include "service/screens/account/verificationScreen.h"
#include "service/screens/creditsScreen.h"
#include "service/screens/errorNotification.h"
#include "service/screens/popupFeedbackLRScreen.h"
#include "service/screens/popupInfoScreen.h"
#include "service/screens/screenUserJourney.h"
#include "service/sounds/ServiceSoundClasses.h"

using testing::ElementsAre;

namespace {

struct Popups : testing::Test {
    static UIO_TextButton* answer(const HubScreen& screen, std::string_view label) {
        for (UIO_TextButton* button : screen.object().getAllBelow<UIO_TextButton>())
            if (button->label() == label) return button;
        return nullptr;
    }
    static bool hasCloseButton(const HubScreen& screen) { return screen.object().find("gameSprite_gBtnClose"); }
    std::vector<std::string> actions() const {
        std::vector<std::string> all;
        for (const Json& event : stage.events().named("element_interaction"))
            all.push_back(event["action_data"].text());
        return all;
    }

    HubStage stage;
    popupInfoScreen& notice = stage.hub->screen<popupInfoScreen>();
    popupFeedbackLRScreen& feedback = stage.hub->screen<popupFeedbackLRScreen>();
};

TEST_F(Popups, ANoticeOffersWhatItsCallerTakes) {
    std::vector<std::string> chosen;
    const auto ok = [&] { chosen.push_back("ok"), stage.service.PopScreen(); };
    const auto cancel = [&] { chosen.push_back("cancel"), stage.service.PopScreen(); };

    stage.hub->showNotice({.title = "T",
                           .text = "t",
                           .ok = "YES",
                           .cancel = "NO",
                           .onOk = ok,
                           .onCancel = cancel,
                           .type = "input",
                           .context = "test"});
    ASSERT_TRUE(answer(notice, "NO") && hasCloseButton(notice));
    stage.tap(*answer(notice, "YES"));
    EXPECT_FALSE(notice.isShown());

    stage.hub->showNotice({.ok = "YES", .onOk = ok, .onCancel = cancel, .context = "test"});
    EXPECT_TRUE(!answer(notice, "NO") && hasCloseButton(notice));  // no text, no button
    stage.play("0 key back");
    EXPECT_FALSE(notice.isShown());

    stage.hub->showNotice({.ok = "YES", .cancel = "NO", .onOk = ok, .context = "test"});
    EXPECT_FALSE(answer(notice, "NO") || hasCloseButton(notice));
    stage.play("0 key back");
    EXPECT_TRUE(notice.isShown());  // nobody takes it
    stage.service.PopScreen();

    notice.ShowWithoutBackButton({.ok = "YES", .onCancel = cancel, .context = "test"});
    stage.play("0 key back");
    EXPECT_TRUE(notice.isShown());
    EXPECT_THAT(chosen, ElementsAre("ok", "cancel"));
    EXPECT_THAT(actions(), ElementsAre("action_ok", "action_cancel", "action_cancel"));
    EXPECT_TRUE(stage.events().named("popup_view").at(0)["is_input"].number() == 1);
    EXPECT_EQ(stage.events().named("element_interaction").at(0)["element_id"].text(), "answer");
}

TEST_F(Popups, LieOverAScreenThatOpensLater) {
    const auto isInFront = [](const HubScreen& one, const HubScreen& other) { return one.storey() > other.storey(); };
    stage.hub->showNotice({.ok = "YES", .onOk = [this] { stage.hub->closeNotice(); }, .context = "test"});
    auto& verification = stage.hub->screen<verificationScreen>();
    stage.hub->open<verificationScreen>();  // he has opened the link of an e-mail
    EXPECT_TRUE(isInFront(notice, verification));
    stage.tap(*answer(notice, "YES"));
    EXPECT_TRUE(verification.isShown() && !notice.isShown());
    stage.play("0 key back");
    EXPECT_FALSE(stage.service.IsAnyScreenActive());
}

TEST_F(Popups, FeedbackNeedsAChoice) {
    stage.hub->showFeedbackForm();
    UIO_TextButton* send = answer(feedback, "SEND");
    EXPECT_FALSE(send->isInteractable());
    feedback.activeLike();
    feedback.activeDislike();
    EXPECT_EQ(feedback.likeState(), LikeState::Dislike);
    EXPECT_TRUE(send->isInteractable());
    feedback.deactivateButton();
    EXPECT_FALSE(send->isInteractable());

    feedback.activeLike();
    auto* comment = feedback.object().getBelow<UIO_InputField>();
    stage.tap(*comment);
    stage.play("0 type fine");
    stage.functions().answers["saveFeedback"] = Json::Map{{"response", "no"}};
    stage.tap(*send);
    EXPECT_TRUE(feedback.isShown());  // with all that the player wrote
    EXPECT_EQ(comment->text(), "fine");
    EXPECT_FALSE(stage.hub->IsSpinningWheelActive());
    EXPECT_TRUE(stage.hub->screen<errorNotification>().isShown());
    stage.run(300);  // it goes by itself

    stage.functions().answers["saveFeedback"] = Json::Map{{"response", "ok"}};
    stage.tap(*send);
    EXPECT_FALSE(stage.service.IsAnyScreenActive());
    EXPECT_EQ(stage.functions().calls.back().second["feedback"].text(), "fine");

    stage.hub->showFeedbackForm();
    EXPECT_EQ(feedback.likeState(), LikeState::None);
    EXPECT_EQ(feedback.object().getBelow<UIO_InputField>()->text(), "");
    stage.play("0 key back");
    EXPECT_FALSE(stage.service.IsAnyScreenActive());
}

TEST_F(Popups, TheErrorBannerLeavesNothingBehind) {
    stage.service.ForceLastError(AuthError::NetworkRequestFailed);
    stage.hub->playErrorBanner();
    stage.run(60);
    EXPECT_TRUE(stage.service.IsAnyScreenActive());
    stage.hub->playErrorBanner();  // the next error
    stage.run(600);
    EXPECT_FALSE(stage.service.IsAnyScreenActive());
    stage.hub->playErrorBanner();
    stage.run(60);
    stage.play("0 tap 0 bottom+20");  // beside it
    EXPECT_FALSE(stage.service.IsAnyScreenActive());
}

TEST(PopupPictures, NothingShinesThrough) {
    HubStage stage({.display = Display::Offscreen, .width = 1024, .height = 768});
    const auto drawNotice = [&](std::string_view name) {
        stage.hub->showNotice({.title = "STOP", .text = "Nothing else is seen here.", .ok = "OK", .context = "test"});
        const Image screen = stage.draw(name);
        stage.service.PopScreen();
        std::vector<uint8_t> inside;  // of its frame
        for (int y = 300; y < 470; ++y)
            for (int x = 220; x < 800; ++x) inside.push_back(screen.pixels[static_cast<size_t>(y * 1024 + x) * 4]);
        return inside;
    };
    const std::vector<uint8_t> alone = drawNotice("notice_alone");
    stage.hub->openPopup<creditsScreen>();  // with texts that scroll, and so lie above all others
    EXPECT_EQ(drawNotice("notice_over_credits"), alone);
}

TEST_F(Popups, TheNumbersCountTheMissionThatLedToThem) {
    const auto width = [&] {
        const auto& numbers = stage.hub->screen<screenUserJourney>().object();
        return numbers.find("customObj_number")->get<UIO_RichText>()->layout()->size().x;
    };
    GamesCatalogue::SetPlayedGames(10);
    stage.hub->ToUserJourneyScreenStats();
    const float widthBefore = width();
    GamesCatalogue::SetPlayedGames(100);
    stage.run(1);
    EXPECT_GT(width(), widthBefore);
}

TEST_F(Popups, ButtonsLeadOutOfTheGame) {
    notice.object().setActive(true);
    auto& store = *notice.createCustomObject<storeRedirectButton>("store");
    store.build("STORE", "https://play.google.com/store/apps/details?id=game", {});
    const LogCapture log;
    notice.handleDown(0, notice.screenCamera()->toScreen(store.object().position()));
    notice.handleUp(0, notice.screenCamera()->toScreen(store.object().position()));
    EXPECT_TRUE(log.has("link: https://play.google.com/store/apps/details?id=game"));
    EXPECT_THAT(actions(), ElementsAre("goto_store"));
    EXPECT_FALSE(customerSupportButton::hasPlace());  // nobody has said where
    EXPECT_EQ(customerSupportButton::versionNumber(), "1.9.5 (1.4.12)");
}

TEST_F(Popups, AreSilentForWhoWantsNoSounds) {
    registerAudioClasses();
    registerServiceSoundClasses();
    Template::named("templates/service/sounds").copy();
    for (const bool areWanted : {false, true}) {
        GE_Settings::SoundEffects = areWanted;
        stage.hub->showNotice({.ok = "YES", .onOk = [&] { stage.service.PopScreen(); }, .context = "test"});
        stage.tap(*answer(notice, "YES"));
        const auto hasPlayed = [](const AudioSource* source) { return source->clip() != nullptr; };
        EXPECT_EQ(std::ranges::any_of(Scene::findAll<AudioSource>(), hasPlayed), areWanted);
    }
}

TEST_F(Popups, MarksTellHowAFieldIsFilledIn) {
    auto& mark = *notice.createCustomObject<conditionCheck>("mark");
    notice.object().setActive(true);
    mark.build();
    const auto seen = [&] {
        std::vector<std::string> names;
        for (const MeshRenderer* picture : mark.object().getAllBelow<MeshRenderer>())
            if (picture->isAwake()) names.push_back(picture->object().name());
        return names;
    };
    EXPECT_THAT(seen(), ElementsAre());
    mark.setError();
    EXPECT_THAT(seen(), ElementsAre("gameSprite_gMarkError"));
    mark.setCondition(true);
    EXPECT_THAT(seen(), ElementsAre("gameSprite_gMarkRight"));
    mark.setCondition(false);
    EXPECT_THAT(seen(), ElementsAre("gameSprite_gMarkWrong"));
}

TEST_F(Popups, AskingForTheMailAgainKeepsTheWishForNews) {
    stage.functions().answers["sendLinkEmailClientNew"] = Json::Map{{"response", "ok"}};
    stage.finish(stage.service.SendEmailLinkClient("ann@example.com", false, true));
    auto& verification = stage.hub->screen<verificationScreen>();
    for (const auto& [source, isAsked] : {std::pair("SignUp", true), {"Login", false}}) {
        EmailLinks::SetParentVerification(source);
        stage.hub->open<verificationScreen>();
        stage.tap(*verification.object().getBelow<UIO_TextButton>());
        EXPECT_EQ(stage.functions().calls.back().second["allowSpam"].flag(), isAsked) << source;
        stage.service.PopScreen();
    }
}

TEST(PopupPictures, FitEveryScreen) {
    const std::pair<int, int> sizes[] = {{1024, 768}, {2400, 1080}, {1280, 800},
                                         {768, 1024}, {1080, 2400}, {800, 1280}};
    for (const auto& [width, height] : sizes) {
        HubStage stage({.display = Display::Offscreen, .width = width, .height = height});
        const auto draw = [&](std::string_view name) {
            stage.draw(fmt::format("{}_{}x{}", name, width, height));
            stage.service.ResetScreens();
        };
        stage.hub->screen<popupInfoScreen>().Show(
            {.title = "LOG OUT?",
             .text = "Your team stays on this device, but nobody will keep a copy of it "
                     "until you come back.",
             .ok = "LOG OUT",
             .cancel = "STAY",
             .onCancel = [] {},
             .type = "input",
             .context = "logout_confirm"});
        draw("notice");
        stage.hub->showFeedbackForm();
        stage.hub->screen<popupFeedbackLRScreen>().activeLike();
        draw("feedback");
        stage.hub->openPopup<creditsScreen>();
        stage.run(300);
        draw("credits");
        stage.service.ForceLastError(AuthError::NetworkRequestFailed);
        stage.hub->playErrorBanner();
        draw("error");
    }
}

}  // namespace
