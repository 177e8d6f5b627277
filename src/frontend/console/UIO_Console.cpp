/*
 * Shows the state that DebugConsole holds and sends presses back to it. build() lays out frame,
 * texts and keyboard once; after that update() copies the typed line and the history into the
 * texts, and calls suggest() when the line has changed. Text and keyboard share the left part, and
 * the matching commands fill a column of 270 on the right. The tab that opens the console is made
 * separately and needs no window.
 */
#include "frontend/console/UIO_Console.h"

#include <algorithm>
#include <fmt/ranges.h>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/MaskLayer.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/console/DebugConsole.h"

namespace {

constexpr Vec2 windowSize{980.0f, 720.0f};
constexpr float nearest = -960.0f;  // above all pop-ups
constexpr float margin = 10.0f, inFront = -5.0f;
constexpr float wordsWidth = 270.0f;
constexpr float keyHeight = 56.0f;
constexpr int keyRows = 5;

// A button that is a frame with a label.
UIO_SlicedPanel& createKey(RVUIScreenBase& screen, std::string_view label, Vec2 keySize, const Color& color) {
    auto& key = *screen.createCustomObject<UIO_SlicedPanel>(label);
    key.initObject("gFrameFilled", "", keySize.x, keySize.y, color);
    addText(key, label, {}, {.color = color, .alignment = stringAlignment::center});
    return key;
}

}  // namespace

RVBaseObject& createConsoleTab(RVUIScreenBase& screen, std::function<void()> open) {
    UIO_SlicedPanel& tab = createKey(screen, "> _", {70.0f, 32.0f}, Palette::gcol_btnOrange);
    // Half its height below the border, so that its upper edge meets the edge of the screen.
    tab.object().setPosition({0.0f, screen.topBorder() - tab.h2(), nearest});
    onClick(tab, std::move(open), {.reach = 1.3f});
    moveToMaskLayer(tab);
    return tab;
}

void UIO_Console::build(DebugConsole& owner) {
    console = owner;
    buildPopup(*this, "DEVELOPER CONSOLE", windowSize, nearest);
    addCloseButton(*this, [this] { console->setOpen(false); });
    // Positions count from the window's centre: with a width of 980 the left edge is at -490 and
    // this is -480.
    const float left = margin - w2();
    const TextLook look{.font = Palette::font_body,
                        .color = Palette::white,
                        .vertAlignment = stringVerticalAlignment::bottom,
                        .lineWidth = w() - wordsWidth - 4.0f * margin};
    // Five rows of 56 above the lower margin: 10 + 280 - 360 = -70. The typed line and the history
    // are placed upwards from there; the history is aligned at its bottom and so grows away from
    // the keyboard.
    const float keyboardTop = margin + keyRows * keyHeight - h2();
    input = addText(*this, "_", {left, keyboardTop + 20.0f}, {.font = Palette::font_subHeading});
    output = addText(*this, " ", {left, keyboardTop + 60.0f}, look);
    createKeyboard(owner);
    moveToMaskLayer(*this);
    // Lists the first commands too, because suggestedFor starts as "?", which no key can type.
    update();
}

void UIO_Console::update() {
    input->setString(console->typed() + "_", Palette::font_subHeading, Palette::gcol_btnOrange);
    output->setString(fmt::format("{}", fmt::join(console->lines(), "\n")), Palette::font_body, Palette::white);
    // Without this the keys would be rebuilt at every step, and MORE would be undone at once by
    // the return to the first page.
    if (console->typed() == suggestedFor) return;
    suggestedFor = console->typed();
    firstSuggestion = 0;
    suggest();
}

RVBaseObject& UIO_Console::addKey(std::string_view label, Rect place, const Color& color, std::function<void()> press) {
    constexpr float gap = 4.0f;
    UIO_SlicedPanel& key = createKey(*uiScreen(), label, {place.width - gap, place.height - gap}, color);
    key.object().setParent(&object());
    // place is given by its lower left corner, while objects are positioned by their centre.
    key.object().setLocalPosition({place.x + place.width * 0.5f, place.y + place.height * 0.5f, inFront});
    onClick(key, std::move(press), {.growth = 1.1f});
    return key;
}

void UIO_Console::createKeyboard(DebugConsole& owner) {
    constexpr std::string_view rows[] = {"1234567890", "qwertyuiop", "asdfghjkl.", "zxcvbnm"};
    // Ten keys share what the suggestions and three margins leave: (980 - 270 - 30) / 10 = 68.
    const float left = margin - w2(), width = (w() - wordsWidth - 3.0f * margin) / 10.0f;
    float y = margin + keyRows * keyHeight - h2();
    for (const std::string_view row : rows) {
        y -= keyHeight;
        float x = left;
        for (const char letter : row) {
            // The letter is copied, as the loop variable is gone by the time of a press; the owner
            // is referred to and must outlive the window.
            addKey({&letter, 1}, {x, y, width, keyHeight}, Palette::gcol_btnBlue, [&owner, letter] {
                owner.type({&letter, 1});
            });
            x += width;
        }
        // DELETE fills the rest of a short row: after seven letters that is three key widths, 204.
        if (row.size() < 10)
            addKey("DELETE", {x, y, left + 10.0f * width - x, keyHeight}, Palette::gcol_uiRed,
                   [&owner] { owner.erase(); });
    }
    y -= keyHeight;
    addKey("SPACE", {left, y, 6.0f * width, keyHeight}, Palette::gcol_btnBlue, [&owner] { owner.type(" "); });
    addKey("RUN", {left + 6.0f * width, y, 4.0f * width, keyHeight}, Palette::gcol_btnOrange,
           [&owner] { owner.enter(); });
}

void UIO_Console::suggest() {
    for (const Ref<RVBaseObject>& old : suggestions)
        if (old) old->destruct();
    suggestions.clear();
    std::vector<std::string> fitting;
    // Compares with the whole line, so an empty one fits every command. Once a space follows the
    // word, as after begin(), nothing fits and the column is empty.
    for (const auto& [word, handler] : console->commands())
        if (word.starts_with(suggestedFor)) fitting.push_back(word);

    constexpr size_t rows = 12;
    // One row more than the twelve commands, to leave room for MORE.
    const float height = (h() - titleBarHeight() - 2.0f * margin) / (rows + 1);
    float y = h2() - titleBarHeight() - margin;
    const auto add = [&](std::string_view label, const Color& color, std::function<void()> press) {
        y -= height;
        RVBaseObject& key = addKey(label, {w2() - wordsWidth - margin, y, wordsWidth, height}, color, std::move(press));
        // Suggestions are made after build() has moved the window to its layer, so they have to be
        // given that layer here.
        key.object().setLayerOfAll(object().layer());
        suggestions.emplace_back(key);
    };
    for (size_t index = firstSuggestion; index < std::min(firstSuggestion + rows, fitting.size()); ++index)
        add(fitting[index], Palette::gcol_uiTeal, [this, word = fitting[index]] { console->begin(word); });
    if (fitting.size() <= rows) return;
    add("MORE", Palette::gcol_btnBlue, [this, count = fitting.size()] {
        // With 30 commands the pages start at 0, 12 and 24; 36 is past the end, so the next press
        // returns to 0.
        firstSuggestion = firstSuggestion + rows < count ? firstSuggestion + rows : 0;
        suggest();
    });
}
