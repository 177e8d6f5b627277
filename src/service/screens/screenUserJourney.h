// What a user journey can open: a quiz about the maker's games, which ends with those that the player may like, and a
// look at his own numbers.
#pragma once

#include <string>
#include <vector>

#include "service/core/GamesCatalogue.h"
#include "service/screens/HubScreen.h"

class UIO_SlicedPanel;

class screenUserJourney : public HubScreen {
public:
    static constexpr std::string_view key = "userJourney";
    static constexpr float analysingSeconds = 3.0f;

    void ShowScreen1();      // the quiz, from its start
    void ShowScreenStats();  // the numbers
    void Btn_Back(std::string_view result);

    void createScreenArrangement() override;
    void goBackHandler() override { Btn_Back("close_btn"); }

private:
    enum class View { Introduction, Carousel, Analysing, Result, FirstNumbers, MoreNumbers };
    void turnTo(View wanted);

    void addNumber(UIO_Sheet& sheet, int number, std::string_view whatItCounts);
    void buildCarousel(UIO_Sheet& sheet);
    void buildAnalysing(UIO_Sheet& sheet);
    void buildResult(UIO_Sheet& sheet);
    void askAbout(size_t index);  // after the last one he is analysed
    void answer(bool isLiked);
    Routine analyse();
    void fillBar(float share);
    static void OpenStoreScreen(const std::string& url, std::string_view gameName);

    struct Card {
        const ShownGame* game = nullptr;
        bool isLiked = false;
    };
    View view = View::Introduction;
    std::vector<Card> cards;
    size_t currentGameIndex = 0;
    bool onQuizScreen = false;
    double analysisBegan = 0.0;           // in seconds
    std::string likeGames, disLikeGames;  // "a,b," since the game started
    Ref<UIO_RichText> percentage;
    Ref<UIO_SlicedPanel> groove;
    Ref<RVBaseObject> progressBar;
};
