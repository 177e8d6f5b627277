/*
 * Fills a sheet with headings and names from the XML resource data/credits and moves its list on
 * in each step until the end. If the resource is missing, the sheet stays empty but can still be
 * closed.
 */
#include "service/screens/creditsScreen.h"

#include "engine/resources/Resources.h"
#include "engine/time/Time.h"
#include "service/core/corvellPlusSystem.h"

void creditsScreen::createScreenArrangement() {
    people = createSheet("Hub/Credits", {.onClose = [this] { CloseScreen(); }});
    addPeople(*people);
    people->settle();
}

void creditsScreen::addPeople(UIO_Sheet& sheet) {
    const std::optional<XmlElement> credits = Resources::xml("data/credits");
    if (!credits) return;
    const auto add = [&sheet](const std::string& text, const Color& color, float gap) {
        auto* line = sheet.uiScreen()->createCustomObject<UIO_RichText>("credit");
        line->setText(text, {.color = color, .width = sheet.body().width, .align = TextAlign::Center});
        sheet.body().add(*line, {.gap = gap});
    };
    for (const XmlElement* group : credits->all("names")) {
        // A heading takes a gap of 36 and its names 4, which keeps a group together.
        add("<b>" + std::string(group->attribute("heading", "")) + "</b>", Palette::gcol_btnBlue, 36.0f);
        for (const XmlElement& name : group->children) add(std::string(name.attribute("is", "")), Palette::white, 4.0f);
    }
}

void creditsScreen::onStep() {
    HubScreen::onStep();
    if (!touches().empty()) return;
    ListScroll& scroll = *people->scroll();
    // Unscaled time keeps the pace whatever the game's time scale: a step of 0.02 seconds moves
    // the list by 0.6 units.
    if (scroll.offset() < scroll.length()) scroll.jumpTo(scroll.offset() + scrollSpeed * Time::unscaledDelta());
}

void creditsScreen::CloseScreen() { dismiss(); }
