// Asks a player who wants to delete his account to type its address, so that nobody does it by chance.
#pragma once

#include "service/screens/HubScreen.h"
#include "service/screens/account/EmailField.h"

class popupDeleteAccount : public HubScreen {
public:
    static constexpr std::string_view key = "popupDeleteAccount";

    void ShowPopup(std::function<void()> okAction, std::function<void()> cancelAction, std::string_view type,
                   std::string_view context);

    void createScreenArrangement() override;
    void goBackHandler() override { close("action_cancel", onCancel); }

private:
    void close(std::string_view action_data, const std::function<void()>& andThen);

    std::function<void()> onOk, onCancel;
    std::string typed;  // while the window turns
};
