/*
 * Saves the games to the cloud or brings them back, in routines that last for several frames. Both
 * buttons first await loadCopy() to learn whether there is a copy, and the player is asked before
 * one is overwritten or restored. The spinner is the lock: while it exists, isBusy() holds, no
 * button starts a second flow and close() does nothing. Results and errors go through tell(),
 * whose answer opens the save slot screen.
 */
#include "frontend/start/UIO_CloudPopup.h"

#include "engine/time/Time.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/widgets/CmpUiFxSpin.h"
#include "framework/widgets/MaskLayer.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/start/CloudSaveId.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/CloudCopy.h"
#include "gamedata/player/TRV_Cloud.h"

namespace {

LocalMoment now() { return toLocal(Time::now()); }

std::string idOfCopy() { return TRV_Cloud::Get<std::string>("cloudTimeStamp", ""); }  // empty: there is none
// Makes sense only if there is a copy. An empty name would be read as the start of 2013 and give
// an age of years, so both flows test idOfCopy() first.
std::string ageOfCopy() { return FormatTimeSpan(now() - GetDateTimeFromId(idOfCopy())); }

}  // namespace

void UIO_CloudPopup::build(UI_Screen_BaseBruntkeepMenuScreen& screen) {
    menu = screen;
    buildPopup(*this, "CLOUD DATA", {450.0f, 250.0f}, -400.0f);
    centerTextHorizontally();
    constexpr float halfButton = 30.0f, margin = 16.0f;
    createButton("SAVE TO CLOUD", 0.0f, 0.3f, &UIO_CloudPopup::saveToCloud);
    createButton("RESTORE FROM CLOUD", margin + halfButton - h2(), 0.4f, &UIO_CloudPopup::restoreFromCloud);
    addCloseButton(*this, [this] { close(); });
    showPopup(*this);
}

// flow points to the routine that belongs to the button. It is called on the click, and only if
// nothing else is under way.
void UIO_CloudPopup::createButton(std::string_view label, float y, float delay, Routine (UIO_CloudPopup::*flow)()) {
    RVBaseObject* button = menu->createFittedLabeledRectangularBtn(
        label, *this, {.color = Palette::gcol_btnOrange, .font = Palette::font_heading, .inset = 30.0f});
    button->object().setLocalPosition({0.0f, y, -50.0f});
    onClick(*button, [this, flow] {
        if (!isBusy()) startRoutine(*this, (this->*flow)());
    });
    UI_Transition_Item::TemplateButton(button->object(), true, delay);
}

// A waiting routine goes on using this popup when it resumes, so the popup has to stay until then.
void UIO_CloudPopup::close() {
    if (!isBusy()) destruct();
}

Routine UIO_CloudPopup::saveToCloud() {
    co_await loadCopy();
    // No message is needed here, since loadCopy() has already told of the timeout.
    if (!isCloudDataLoaded) co_return;
    if (idOfCopy().empty()) {
        co_await upload();
        co_return;
    }
    // This routine ends as soon as the question is shown, so the answer starts upload() as a
    // routine of its own.
    menu->createConfirmationPopup({.header = "OVERWRITE CLOUD SAVE?",
                                   .message = "This will overwrite a Cloud Save from " + ageOfCopy() + " ago.",
                                   .yes = [this] { startRoutine(*this, upload()); },
                                   .noText = "CANCEL",
                                   .focusNo = true});
}

Routine UIO_CloudPopup::restoreFromCloud() {
    co_await loadCopy();
    if (!isCloudDataLoaded) co_return;
    if (idOfCopy().empty()) {
        // Nothing has changed, so this notice is given no function that would open the screen
        // anew, as tell() does.
        menu->createConfirmationPopup({.header = "NO CLOUD SAVES", .message = "You have no cloud saves to restore."});
        co_return;
    }
    menu->createConfirmationPopup({.header = "WARNING!",
                                   .message = "You will overwrite your current game state with a cloud save from " +
                                              ageOfCopy() + " ago. Are you sure?",
                                   .yesText = "REPLACE",
                                   .yes = [this] { restore(); },
                                   .noText = "CANCEL",
                                   .focusNo = true});
}

Routine UIO_CloudPopup::loadCopy() {
    constexpr double longestWait = 10.0;
    setBusy(true);
    // An earlier request may have left this true, which would end the wait at once.
    isCloudDataLoaded = false;
    // The answer may come after the popup has gone, so the callback holds a Ref and tests it
    // before it writes.
    TRV_Cloud::Load([popup = Ref(this)] {
        if (popup) popup->isCloudDataLoaded = true;
    });
    // Goes on when the answer is there or ten seconds have passed. Which of the two it was can be
    // told only from isCloudDataLoaded.
    co_await until(
        [this, deadline = Time::real() + longestWait] { return isCloudDataLoaded || Time::real() > deadline; });
    TRV_Cloud::stopWaiting();
    setBusy(false);
    if (!isCloudDataLoaded) tell("ERROR", "CONNECTION TIMED OUT");
}

Routine UIO_CloudPopup::upload() {
    setBusy(true);
    co_await nextFrame();  // shows the spinner
    const bool isSaved = CloudCopy::SaveToCloud(GenerateCloudId(now()));
    setBusy(false);
    tell("CLOUD SAVE", isSaved ? "SAVE SUCCESSFUL" : "SAVE FAILED");
}

void UIO_CloudPopup::restore() {
    if (CloudCopy::LoadFromCloud())
        UI_MenuSystem::instance()->openUIScreen("saveSlot");
    else
        tell("ERROR", "The cloud save cannot be read. Your games are as they were.");
}

// An old spinner goes first, so a second call with true doesn't leave two. isBusy() relies on
// _spinner reading as empty once its object is destructed.
void UIO_CloudPopup::setBusy(bool busy) {
    if (_spinner) _spinner->destruct();
    if (!busy) return;
    _spinner = menu->createSpriteNamed("gIapSpinner");
    _spinner->object().add<CmpUiFxSpin>();
    _spinner->setLz(-480.0f);
    moveToMaskLayer(*_spinner);
}

void UIO_CloudPopup::tell(std::string_view header, std::string_view message) {
    menu->createConfirmationPopup(
        {.header = header, .message = message, .yes = [] { UI_MenuSystem::instance()->openUIScreen("saveSlot"); }});
}
