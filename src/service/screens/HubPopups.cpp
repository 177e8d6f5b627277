// What the rules of the service ask its screens to show.
#include "service/screens/account/registerScreen.h"
#include "service/screens/errorNotification.h"
#include "service/screens/mainMenu.h"
#include "service/screens/popupFeedbackLRScreen.h"
#include "service/screens/popupInfoScreen.h"

void mainMenu::showNotice(const Notice& notice) { screen<popupInfoScreen>().Show(notice); }
void mainMenu::playErrorBanner() { screen<errorNotification>().Play(); }
void mainMenu::showFeedbackForm() { openPopup<popupFeedbackLRScreen>(); }

void mainMenu::showRegisterScreen(RegisterPanel panel) {
    screen<registerScreen>().showPanel(panel);
    open<registerScreen>();
}

void mainMenu::ToUserJourneyScreen1() {}
void mainMenu::ToUserJourneyScreenStats() {}
