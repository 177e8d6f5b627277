// What the rules of the service ask its screens to show.
#include "engine/routines/Later.h"
#include "service/screens/account/registerScreen.h"
#include "service/screens/errorNotification.h"
#include "service/screens/mainMenu.h"
#include "service/screens/popupFeedbackLRScreen.h"
#include "service/screens/popupInfoScreen.h"
#include "service/screens/screenUserJourney.h"

// Turns requests of the service into calls on the screens that answer them. Where a screen has
// several contents, the wanted one is chosen before the screen is opened, so that it is built with
// the right one. Notices share a single screen, which is why closeNotice() needs no argument.
void mainMenu::showNotice(const Notice& notice) { screen<popupInfoScreen>().Show(notice); }
void mainMenu::closeNotice() { theService().DestroyScreen(screen<popupInfoScreen>()); }
void mainMenu::playErrorBanner() { screen<errorNotification>().Play(); }
void mainMenu::showFeedbackForm() { openPopup<popupFeedbackLRScreen>(); }

void mainMenu::showRegisterScreen(RegisterPanel panel) {
    screen<registerScreen>().showPanel(panel);
    open<registerScreen>();
}

// The quiz opens as a full screen, while the statistics below use the same class as a pop-up; the
// name given tells the two apart.
void mainMenu::ToUserJourneyScreen1() {
    screen<screenUserJourney>().ShowScreen1();
    open<screenUserJourney>("user_journey_quiz");
}
void mainMenu::ToUserJourneyScreenStats() {
    screen<screenUserJourney>().ShowScreenStats();
    openPopup<screenUserJourney>("user_journey_stats");
    // A mission that leads here has not been counted yet.
    callLater(*this, 0.0f, [this] { screen<screenUserJourney>().ShowScreenStats(); });
}
