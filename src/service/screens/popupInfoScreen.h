// The message box of the service: notices, errors and questions with one or two answers. It never closes by itself: the
// actions of its answers do that.
#pragma once

#include "service/screens/HubScreen.h"

class popupInfoScreen : public HubScreen {
public:
    static constexpr std::string_view key = "popupInfo";

    void Show(const Notice& notice);
    void ShowWithoutBackButton(Notice notice);  // the player must take what is offered

    void okAction();
    void cancelAction();
    void closeAction();

    bool isLastWord() const override { return notice.isLastWord; }
    void createScreenArrangement() override;
    void goBackHandler() override;

private:
    Notice notice;
};
