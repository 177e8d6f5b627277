/*
 * Rolls a column of logos and names, read from data/credits, through a window in a panel. The
 * column is built first, because its end, _yStack, gives the scroll its length. On a step the
 * player's own scrolling comes first; if there is none, scrollByItself moves the column, and then
 * the offset becomes the container's height. At the end it waits, asks for the medal if it is due,
 * and returns to the main menu.
 */
#include "frontend/encyclopedia/UI_Screen_Credits.h"

#include <cmath>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/resources/Resources.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/TableRows.h"
#include "framework/widgets/MaskLayer.h"
#include "framework/widgets/PanelParts.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/player/AchievementManager.h"

namespace {

// Units of the layouts.
constexpr float start = 250.0f;           // so far above the middle the column begins; it can be pulled down there
constexpr float restOfLastLogo = 150.0f;  // so far below it the last logo stops
constexpr float scrollSpeed = 100.0f;     // a second

// A missing attribute counts as 0. One that can't be read is logged and counts as 0 too, so a bad
// row costs its space but not the rest of the column.
float numberOf(const XmlElement& element, std::string_view key) {
    const std::string_view text = element.attribute(key, "0");
    const std::optional<float> number = parseFloat(text);
    if (!number) logError("data/credits:{}: {}=\"{}\" is no number", element.line, key, text);
    return number.value_or(0.0f);
}

}  // namespace

void UI_Screen_Credits::openScreen() {
    BruntkeepAssets::LoadCreditsTextures();
    UI_Screen_BaseBruntkeepMenuScreen::openScreen();
}

void UI_Screen_Credits::closeScreen() {
    BruntkeepAssets::UnloadCreditsTextures();
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_Credits::goBackHandler() { UI_MenuSystem::instance()->openUIScreen("mainMenu"); }

void UI_Screen_Credits::createScreenArrangement() {
    createBaseElementsWithScreenTitle("CREDITS", false, false);
    _scrollStartDelay = 1.5f;
    _scrollEndDelay = 5.0f;
    scrolledByHand = 0.0f;

    auto& frame = *createCustomObject<UIO_SlicedPanel>("credsFrame");
    frame.initObject("gFrame", "", width() - 2.0f * _paddingSide, GetFullPanelHeight(), Palette::gcol_btnBlue);
    frame.object().setLocalPosition({0.0f, bottomBorder() + frame.h2() + _paddingVertical, -25.0f});

    constexpr float edge = 3.0f;
    window = createCustomObject<RVBaseObject>("credsWindow");
    window->object().setParent(&frame.object());
    window->object().setLocalPosition({0.0f, 0.0f, -25.0f});
    window->setW(frame.w() - 2.0f * edge);
    window->setH(frame.h() - 2.0f * edge);
    scroll.addGround(*window);

    _creditsContainer = createCustomObject<RVBaseObject>("credsContentContainer");
    _creditsContainer->object().setParent(&window->object());
    if (const std::optional<XmlElement> credits = Resources::xml("data/credits"))
        createColumn(*credits);
    else
        logError("there are no credits");
    hideAboveAndBelow(*window);
    moveToMaskLayer(*window);
    UI_Transition_Item::TemplatePanelPopup({&frame.object()});

    // With this length the end of the column stops 150 below the middle. If _yStack ends at -1750,
    // the length is 250 + 1750 - 150 = 1850; at that offset the container stands at 1600, and the
    // end at -150.
    scroll.setLength(start - _yStack - restOfLastLogo);
    // At this offset the container stands at 0, with the column's top 250 above the middle. Offset
    // 0 would lower that top to the middle.
    scroll.jumpTo(start);
    // Puts the container in its place at once, not only with the next step.
    onStep();
}

// the column

void UI_Screen_Credits::createColumn(const XmlElement& credits) {
    checkRows(credits, "data/credits",
              {{"logos", {"heading?"}, {{"logo", {"sprite", "url?"}}}},
               {"names", {"heading?"}, {{"name", {"is"}}}},
               {"space", {"height?", "screens?"}}});
    _yStack = start;
    for (const XmlElement& part : credits.children) {
        if (part.name == "logos") AddLogo(part);
        if (part.name == "names") AddCreditsContent(part);
        // The two attributes add up: a height of 50 and 0.5 screens lower the end by 450 on a
        // screen 800 high.
        if (part.name == "space") _yStack -= numberOf(part, "height") + numberOf(part, "screens") * height();
    }
}

void UI_Screen_Credits::AddLogo(const XmlElement& group) {
    if (const auto heading = group.attribute("heading")) add(createLine(*heading, Palette::font_heading), 150.0f);
    // The first logo stands close to its heading, and those after it keep more distance from one
    // another.
    float gap = 40.0f;
    for (const XmlElement& shown : group.children) {
        RVBaseObject& logo = *createSpriteNamed(shown.attribute("sprite", ""));
        add(logo, gap);
        gap = 100.0f;
        const std::string url(shown.attribute("url", ""));
        if (url.empty()) continue;
        // The address is copied into the closure, since the parsed rows are gone once the screen
        // has been built.
        const auto follow = [this, url] {
            // Holds the column still for a second after the click before it moves on by itself.
            _scrollStartDelay = 1.0f;
            Device::openLink(url);
        };
        scroll.addButton(logo, follow, {.sound = BruntkeepAssets::sfx().sfx_uiSubtleClick, .reach = 1.5f});
    }
}

void UI_Screen_Credits::AddCreditsContent(const XmlElement& group) {
    if (const auto heading = group.attribute("heading")) add(createLine(*heading, Palette::font_heading), 60.0f);
    float gap = 30.0f;
    for (const XmlElement& person : group.children) {
        add(createLine(person.attribute("is", ""), Palette::font_body), gap);
        gap = 10.0f;
    }
}

RVBaseObject& UI_Screen_Credits::createLine(std::string_view text, std::string_view font) {
    return addText(*_creditsContainer, text, {},
                   {.font = font, .alignment = stringAlignment::center, .lineWidth = width() - 2.0f * _paddingSide});
}

void UI_Screen_Credits::add(RVBaseObject& line, float gap) {
    line.object().setParent(&_creditsContainer->object());
    line.object().setLocalPosition({0.0f, 0.0f, -5.0f});
    line.setLy(_yStack - gap - line.lBorderTop());
    _yStack = line.lBorderBottom();
}

// the frame

void UI_Screen_Credits::onStep() {
    // Before the arrangement is built there is nothing to move.
    if (!_creditsContainer) return;
    // Read after the last step's own scrolling, so only what the player moves in this step is
    // counted.
    const float before = scroll.offset();
    scroll.step(*window);
    const float moved = std::abs(scroll.offset() - before);
    // A finger that rests on the column holds it still, though nothing moves.
    if (scroll.isHeld() || moved > 0.01f) {
        constexpr float onPurpose = 20.0f;
        // Small moves add up, and only beyond 20 units in sum do they count as skipping. A slip of
        // the finger doesn't cost the medal.
        if ((scrolledByHand += moved) > onPurpose) _creditsScrolled = true;
        // After the last move by hand the column rests for at least half a second; a longer delay
        // that is still running is kept.
        _scrollStartDelay = std::max(_scrollStartDelay, 0.5f);
    } else {
        scrollByItself();
    }
    _creditsContainer->setY(scroll.offset() - start);
}

// Does one thing a step: wait, scroll, wait at the end, or leave. The offset is looked at anew
// each time, so a column pulled back from its end scrolls down again and then uses up what is left
// of the end's delay.
void UI_Screen_Credits::scrollByItself() {
    if (_scrollStartDelay > 0.0f) {
        _scrollStartDelay -= RVTime::deltaTime;
    } else if (scroll.offset() < scroll.length()) {
        scroll.jumpTo(scroll.offset() + scrollSpeed * RVTime::deltaTime);
    } else if (_scrollEndDelay > 0.0f) {
        if (!_creditsScrolled) AchievementManager::AchievementWatchedCredits();
        // Set with the first step at the end, so the medal isn't asked for again in the steps of
        // the wait that follow.
        _creditsScrolled = true;
        _scrollEndDelay -= RVTime::deltaTime;
    } else {
        goBackHandler();
    }
}
