// What the rules of the service ask its screens to show.
#include "service/screens/mainMenu.h"

void mainMenu::showNotice(const Notice&) {}
void mainMenu::playErrorBanner() {}
void mainMenu::showRegisterScreen(RegisterPanel) {}
void mainMenu::showFeedbackForm() {}
void mainMenu::ToUserJourneyScreen1() {}
void mainMenu::ToUserJourneyScreenStats() {}
