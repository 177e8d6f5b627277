/*
 * Makes the player type the address he is signed in with before the delete button works. ShowPopup
 * stores both callbacks before it pushes the screen, because the layout's buttons and the back key
 * use them later. Each way out dismisses the window first and then runs one of the callbacks, so
 * the caller has nothing to close.
 */
#include "service/screens/account/popupDeleteAccount.h"

#include <utility>

#include "service/screens/mainMenu.h"

void popupDeleteAccount::ShowPopup(std::function<void()> okAction, std::function<void()> cancelAction,
                                   std::string_view type, std::string_view context) {
    onOk = std::move(okAction);
    onCancel = std::move(cancelAction);
    typed.clear();
    theService().PushScreen(*this, true);
    reportPopup(type, context);
}

void popupDeleteAccount::createScreenArrangement() {
    UIO_Sheet& sheet =
        createSheet("Account/DeleteVerifyTitle", {.onClose = [this] { close("action_close", onCancel); }});
    addText(sheet, Translation::GetTranslation("Account/DeleteVerifyInfo"));
    // The comparison is exact: an address that differs only in the case of a letter does not
    // match, and the button stays off.
    const auto isOwn = [](std::string_view text) { return text == SignIn::GetFirebaseUserEmail(); };
    EmailField& address = EmailField::addTo(sheet, {.screen = "DeleteAccount", .isValid = isOwn}, typed);

    UIO_TextButton& ok = addButton(
        sheet.foot(), "Account/Delete", "action_ok",
        [this] {
            dismiss();
            onOk();
        },
        Palette::gcol_uiRed);
    ok.setInteractable(address.isValid());
    address.onChange = [this, &address, &ok] {
        typed = address.text();
        ok.setInteractable(address.isValid());
    };
    addButton(sheet.foot(), "Account/Cancel", "action_cancel", [this] {
        dismiss();
        onCancel();
    });
    sheet.settle();
}

void popupDeleteAccount::close(std::string_view action_data, const std::function<void()>& andThen) {
    ServiceAnalytics::SendInteractionAnalyticsButton(action_data);
    dismiss();
    andThen();
}
