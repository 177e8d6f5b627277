/*
 * Plays the opening story and then leads on, either to the level select or to the greeting of a
 * first hero. createScreenArrangement() builds the scene with a hidden skip button and sets
 * _runningSequence; from then on onStep() counts the seconds. A tap anywhere reveals the button.
 * The button, goBackHandler() and the end of the count all meet in leave(), which acts only once.
 */
#include "frontend/levels/UI_Screen_StoryIntro.h"

#include <utility>

#include "driver/CVPlusHelper.h"
#include "engine/platform/Window.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "frontend/levels/UI_Screen_NewTeamMember.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/HeroTeam.h"

void UI_Screen_StoryIntro::createScreenArrangement() {
    UI_MenuSystem::instance()->DestructBG(true);
    CVPlusHelper::SetButtonsActive(false, false);
    _introSeq = 0.0f;
    _runningSequence = true;

    RVBaseObject* story = createObjectFromPrefab(BruntkeepAssets::instance()->gameIntro);
    constexpr float deepestPart = 10.0f;  // which has to lie before the menus' horizon
    story->object().setLocalPosition({0.0f, 0.0f, -deepestPart});

    auto* anywhere = createCustomObject<RVBaseObject>("BG");
    const Rect wholeScreen{realLeftBorder(), realBottomBorder(), realWidth(), realHeight()};
    onClick(*anywhere, [this] { showSkip(); }, {.area = wholeScreen, .growth = 1.0f});

    _btnSkip = createLabeledRectangularBtn("SKIP", {.color = Palette::gcol_btnOrange});
    constexpr float margin = 10.0f;
    _btnSkip->object().setLocalPosition(
        {rightBorder() - margin - _btnSkip->w2(), bottomBorder() + margin + _btnSkip->h2(), -100.0f});
    onClick(*_btnSkip, [this] { leave(); },
            {.sound = BruntkeepAssets::sfx().sfx_uiNegative, .reach = 1.5f, .growth = 1.07f});
    UI_Transition_Item::TemplateButton(_btnSkip->object(), false, 0.6f);
    // Hidden only after its transition is prepared. showSkip() takes an inactive button as the
    // sign that the intro has still to be triggered.
    _btnSkip->object().setActive(false);
}

void UI_Screen_StoryIntro::closeScreen() {
    // The last onStep() may have set the factor to 0 because the window had no focus, and that
    // must not outlast the story.
    attention.set(1.0f);
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_StoryIntro::playTune() const {
    RVSoundManager& sounds = *RVSoundManager::instance();
    sounds.stopMusic();  // it begins anew with the story
    sounds.setMusic("music_intro", false);
}

// Further taps return at once, so the transition doesn't start over while the button is already
// there.
void UI_Screen_StoryIntro::showSkip() {
    if (_btnSkip->object().isActive()) return;
    startPage();  // whoever tapped in its corner doesn't skip the story yet
    _btnSkip->object().setActive(true);
    UI_Transition_Item::Trigger(_btnSkip->object(), eTriggerType::intro);
}

void UI_Screen_StoryIntro::onStep() {
    constexpr float length = 23.5f;                   // of the animation's last scene
    attention.set(Window::hasFocus() ? 1.0f : 0.0f);  // the music waits, too
    _introSeq += RVTime::deltaTime;
    if (_introSeq >= length) leave();
}

// The button, the back handler and the timer can all arrive here. The exchange lets the first one
// through and turns the others away, so no second screen is opened. isReplay is static and
// outlives this screen, so it is cleared as it is read; it stands first in its condition so that
// an empty team can't leave it set.
void UI_Screen_StoryIntro::leave() {
    if (!std::exchange(_runningSequence, false)) return;
    // Who is new has not seen it, even if somebody else left a replay before its end.
    if (std::exchange(isReplay, false) && !HeroTeam::getHeroTeam().empty()) {
        UI_MenuSystem::instance()->openUIScreen("levelSelect");
    } else {
        // The class has to be set before the screen opens, since openUIScreen() passes on nothing
        // but a name.
        UI_Screen_NewTeamMember::SetPendingUnlock(ENUM_HeroClass::engineer);
        UI_MenuSystem::instance()->openUIScreen("newTeamMember");
    }
}
