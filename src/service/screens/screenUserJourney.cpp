/*
 * Builds one window that shows either a short quiz about games or two pages of numbers. The field
 * view picks what createScreenArrangement lays out, and the buttons move on by handing turnTo
 * another view, so a page is rebuilt from the fields instead of being edited. The quiz goes from
 * the introduction through one page per card to the analysis and the result, and the answers kept
 * in cards decide the order of that result. Only the analysis page changes while it stands: a
 * routine, started after its layout, moves the bar and the percentage.
 */
#include "service/screens/screenUserJourney.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

#include "engine/math/Random.h"
#include "engine/time/Time.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/sprites/RVMeshUtil.h"
#include "service/screens/mainMenu.h"

// While the window is hidden only the view is stored, so a caller can choose the first page before
// the window is shown.
void screenUserJourney::turnTo(View wanted) {
    view = wanted;
    if (isShown()) layOutAgain();
}

void screenUserJourney::ShowScreen1() {
    cards.clear();
    // The cards point at the catalogue's own entries, so these must stay where they are for as
    // long as a quiz page or its buttons can use them.
    for (const ShownGame& game : GamesCatalogue::GetShownGames()) cards.push_back({.game = &game});
    currentGameIndex = 0;
    // Set before turnTo, because a layout reads it to choose the title.
    onQuizScreen = true;
    turnTo(View::Introduction);
}

void screenUserJourney::ShowScreenStats() {
    onQuizScreen = false;
    turnTo(View::FirstNumbers);
}

// A quiz closed halfway reports the answers given so far. Clearing onQuizScreen at the end means
// that a second call reports nothing for the same quiz.
void screenUserJourney::Btn_Back(std::string_view result) {
    dismiss();
    if (onQuizScreen)
        EmitEvent(ServiceEvents::user_quiz_ended{
            .disLikedGames = disLikeGames, .likedGames = likeGames, .result = std::string(result)});
    onQuizScreen = false;
}

void screenUserJourney::createScreenArrangement() {
    UIO_Sheet& sheet = createSheet(onQuizScreen ? "Journey/QuizTitle" : "Journey/NumbersTitle",
                                   {.onClose = [this] { Btn_Back("close_btn"); }});
    switch (view) {
        case View::Introduction:
            addText(sheet, Translation::GetTranslation("Journey/Introduction"));
            addButton(
                sheet.foot(), "Journey/Begin", "action_begin", [this] { askAbout(0); }, Palette::gcol_btnOrange);
            break;
        case View::Carousel: buildCarousel(sheet); break;
        case View::Analysing: buildAnalysing(sheet); break;
        case View::Result: buildResult(sheet); break;
        case View::FirstNumbers:
            addNumber(sheet, GamesCatalogue::GetPlayedGames(), "Journey/PlayedGames");
            addButton(sheet.foot(), "Journey/More", "action_more", [this] { turnTo(View::MoreNumbers); });
            break;
        case View::MoreNumbers:
            addNumber(sheet, corvellPlusSystem::GetRollingPlayedDay(), "Journey/PlayedDays");
            addButton(sheet.foot(), "Account/Ok", "action_ok", [this] { Btn_Back("close_btn"); });
            break;
    }
    // The routine comes last, as it needs the groove and the text that buildAnalysing has just
    // made.
    sheet.settle();
    if (view == View::Analysing) startRoutine(*this, analyse());
}

void screenUserJourney::addNumber(UIO_Sheet& sheet, int number, std::string_view whatItCounts) {
    addText(sheet, Translation::GetTranslation(whatItCounts));  // first, or it would be "1 days"
    auto* digits = createCustomObject<UIO_RichText>("number");
    digits->setText(std::to_string(number), {.font = std::string(Palette::font_heading), .size = 72.0f});
    sheet.body().add(*digits);
}

// the questions

void screenUserJourney::buildCarousel(UIO_Sheet& sheet) {
    // Needs currentGameIndex to be below the number of cards, which askAbout checks before it
    // turns to this view.
    const ShownGame& game = *cards[currentGameIndex].game;
    addText(sheet, Translation::GetTranslationIfAvailable(game.title));
    if (RVBaseObject* picture = createSpriteNamed(game.picture)) sheet.body().add(*picture);
    addButton(
        sheet.foot(), "Journey/Like", "action_like", [this] { answer(true); }, Palette::gcol_btnOrange);
    addButton(sheet.foot(), "Journey/Dislike", "action_dislike", [this] { answer(false); });
}

// A liked game with the scenes x and y adds "x,y," to likeGames. The card must be marked before
// askAbout, which sorts by that mark after the last answer.
void screenUserJourney::answer(bool isLiked) {
    Card& card = cards[currentGameIndex];
    card.isLiked = isLiked;
    for (const ShownGame::Scene& scene : card.game->scenes) (isLiked ? likeGames : disLikeGames) += scene.name + ",";
    askAbout(currentGameIndex + 1);
}

// With three cards, 0 to 2 show a question and 3 starts the analysis; with no cards, 0 starts it
// at once.
void screenUserJourney::askAbout(size_t index) {
    currentGameIndex = index;
    if (index < cards.size()) return turnTo(View::Carousel);
    const Random::ForLooks forLooks;  // the games that he likes come first, in any order
    Random::shuffle(cards);
    // Being stable, it keeps the shuffled order within both groups: C, D, A, B with B and D liked
    // becomes D, B, C, A.
    std::ranges::stable_partition(cards, &Card::isLiked);
    analysisBegan = Time::real();
    turnTo(View::Analysing);
}

// the pretence of thinking them over

void screenUserJourney::buildAnalysing(UIO_Sheet& sheet) {
    // The clock alone decides between the bar and the button, so a layout made again after 1
    // second still has the bar and one after 3 seconds has the button.
    const bool isOver = Time::real() - analysisBegan >= static_cast<double>(analysingSeconds);
    addText(sheet, Translation::GetTranslation(isOver ? "Journey/Analysed" : "Journey/Analysing"));
    // Emptied for the finished page, so that the routine started after this layout finds no text
    // and ends at once.
    percentage = nullptr;
    if (isOver) {
        addButton(
            sheet.foot(), "Journey/ViewGames", "action_view", [this] { turnTo(View::Result); },
            Palette::gcol_btnOrange);
        return;
    }
    groove = createCustomObject<UIO_SlicedPanel>("groove");
    groove->initObject("gTextField", "", sheet.body().width * 0.7f, 32.0f, Palette::gcol_btnBlue);
    sheet.body().add(*groove);
    progressBar = createSpriteNamed("gWhiteSquare");
    RVMeshUtil::setMeshColorOnGameObject(progressBar->object(), Palette::gcol_btnBlue);
    progressBar->object().setParent(&groove->object());
    percentage = &addText(sheet, "0%");
    percentage->drawsAtOnce = true;
}

Routine screenUserJourney::analyse() {
    int shown = 0;
    float share = 0.0f;
    while (percentage && share < 1.0f) {  // none: the window has another size, and says already that it is over
        // Taken from the clock and not added up by frame, so a rebuilt page goes on where it was:
        // 1.5 of 3 seconds give 0.5, shown as 50%.
        share = std::min(static_cast<float>(Time::real() - analysisBegan) / analysingSeconds, 1.0f);
        fillBar(share);
        const int percent = static_cast<int>(share * 100.0f);
        // The text is set only when the whole percent changes; shown starts at 0 to match the "0%"
        // of the layout.
        if (std::exchange(shown, percent) != percent)
            percentage->setText(fmt::format("{}%", percent), percentage->layout()->look());
        co_await nextFrame();
    }
    if (percentage) turnTo(View::Analysing);  // which says that it is over
}

// Scaling keeps the sprite's middle in place, so it is also moved left by half of what is missing.
// In a groove 114 wide, whole is 100; a share of 0.25 fills 25 and puts the middle at -37.5, so
// the bar runs from -50 to -25.
void screenUserJourney::fillBar(float share) {
    constexpr float spriteSize = 5.0f, inset = 7.0f;
    const float whole = groove->w() - 2.0f * inset, filled = whole * share;
    progressBar->object().setLocalScale({filled / spriteSize, (groove->h() - 2.0f * inset) / spriteSize, 1.0f});
    progressBar->object().setLocalPosition({(filled - whole) * 0.5f, 0.0f, -1.0f});
}

// what comes of it

void screenUserJourney::buildResult(UIO_Sheet& sheet) {
    for (const Card& card : cards) {
        for (const ShownGame::Scene& scene : card.game->scenes) {
            addText(sheet,
                    fmt::format("<b>{}</b>\n{}", scene.name, Translation::GetTranslationIfAvailable(scene.subtitle)));
            if (RVBaseObject* picture = createSpriteNamed(scene.picture)) sheet.body().add(*picture);
            if (scene.storeLink.empty()) continue;
            // The button may be pressed long after this loop; scene refers to the catalogue's
            // entry and not to a local copy, so the reference still holds then.
            addButtons(sheet, {{"Journey/Get", "", [&scene] { OpenStoreScreen(scene.storeLink, scene.name); }}});
        }
    }
    addButton(sheet.foot(), "Journey/NoThanks", "action_no_thanks", [this] { Btn_Back("no_thanks"); });
}

void screenUserJourney::OpenStoreScreen(const std::string& url, std::string_view gameName) {
    ServiceAnalytics::SendInteractionAnalytics("user_quiz", "button", "store_open", "on_click", gameName);
    Links::ProcessCVOpenURL(url);
}
