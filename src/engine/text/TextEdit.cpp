#include "engine/text/TextEdit.h"

#include <algorithm>
#include <cstdlib>
#include <glib.h>
#include <pango/pango.h>
#include <vector>

#include "engine/text/Markup.h"

namespace {

struct Stop {  // where a caret can stand
    size_t place;
    bool startsWord, endsWord;
};

std::vector<Stop> stopsOf(std::string_view text) {
    const auto count = static_cast<size_t>(g_utf8_strlen(text.data(), static_cast<gssize>(text.size())));
    std::vector<PangoLogAttr> marks(count + 1);
    pango_get_log_attrs(text.data(), static_cast<int>(text.size()), -1, pango_language_get_default(), marks.data(),
                        static_cast<int>(marks.size()));
    std::vector<Stop> stops;
    size_t place = 0;
    for (const PangoLogAttr& mark : marks) {
        if (mark.is_cursor_position) stops.push_back({place, mark.is_word_start != 0, mark.is_word_end != 0});
        if (place < text.size())
            place += static_cast<size_t>(g_utf8_next_char(text.data() + place) - (text.data() + place));
    }
    return stops;
}

}  // namespace

size_t countLetters(std::string_view text) { return stopsOf(text).size() - 1; }

size_t TextEdit::selectionStart() const { return std::min(caretPlace, anchor); }
size_t TextEdit::selectionEnd() const { return std::max(caretPlace, anchor); }
std::string TextEdit::selected() const { return content.substr(selectionStart(), selectionEnd() - selectionStart()); }

size_t TextEdit::letterAt(size_t place) const { return countLetters(std::string_view(content).substr(0, place)); }

size_t TextEdit::placeOfLetter(size_t number) const {
    const std::vector<Stop> stops = stopsOf(content);
    return stops[std::min(number, stops.size() - 1)].place;
}

void TextEdit::setText(std::string_view text) {
    content.clear();
    caretPlace = anchor = 0;
    insert(text);
}

void TextEdit::moveTo(size_t place, bool selecting) {
    caretPlace = 0;
    for (const Stop& stop : stopsOf(content))
        if (stop.place <= place) caretPlace = stop.place;
    if (!selecting) anchor = caretPlace;
}

void TextEdit::moveBy(int letters, bool selecting) {
    if (hasSelection() && !selecting) return moveTo(letters < 0 ? selectionStart() : selectionEnd());
    const std::vector<Stop> stops = stopsOf(content);
    const auto here = std::ranges::lower_bound(stops, caretPlace, {}, &Stop::place) - stops.begin();
    const auto there = std::clamp(here + letters, std::ptrdiff_t{0}, std::ssize(stops) - 1);
    moveTo(stops[static_cast<size_t>(there)].place, selecting);
}

void TextEdit::moveByWord(int words, bool selecting) {
    const std::vector<Stop> stops = stopsOf(content);
    size_t to = words < 0 ? 0 : content.size();
    for (const Stop& stop : stops) {
        if (words < 0 && stop.startsWord && stop.place < caretPlace) to = stop.place;
        if (words > 0 && stop.endsWord && stop.place > caretPlace) to = std::min(to, stop.place);
    }
    moveTo(to, selecting);
}

void TextEdit::selectAll() {
    anchor = 0;
    caretPlace = content.size();
}

void TextEdit::selectWordAt(size_t place) {
    anchor = 0;
    caretPlace = content.size();
    for (const Stop& stop : stopsOf(content)) {
        if (stop.startsWord && stop.place <= place) anchor = stop.place;
        if (stop.endsWord && stop.place > place) caretPlace = std::min(caretPlace, stop.place);
    }
    if (anchor > caretPlace) moveTo(place);
}

bool TextEdit::insert(std::string_view typed) {
    constexpr size_t mostBytes = 20'000;
    std::string clean = cleanText(typed, mostBytes);
    if (!hasLines)
        std::ranges::replace_if(
            clean, [](char byte) { return byte == '\n' || byte == '\t'; }, ' ');
    return !clean.empty() && replaceSelection(clean);
}

bool TextEdit::eraseBefore() {
    if (!hasSelection()) moveBy(-1, true);
    return replaceSelection("");
}

bool TextEdit::eraseAfter() {
    if (!hasSelection()) moveBy(1, true);
    return replaceSelection("");
}

bool TextEdit::replaceSelection(std::string_view typed) {
    const size_t start = selectionStart(), end = selectionEnd();
    std::string changed = content;
    changed.replace(start, end - start, typed);
    size_t caret = start + typed.size();
    // Letters can melt together with their neighbours, so the whole is counted.
    const std::vector<Stop> stops = stopsOf(changed);
    if (const size_t letters = stops.size() - 1; longest > 0 && letters > longest && !typed.empty()) {
        const auto last = std::ranges::upper_bound(stops, caret, {}, &Stop::place) - stops.begin() - 1;
        const auto kept = std::max(last - static_cast<std::ptrdiff_t>(letters - longest), std::ptrdiff_t{0});
        const size_t lastKept = std::max(stops[static_cast<size_t>(kept)].place, start);
        changed.erase(lastKept, caret - lastKept);
        caret = lastKept;
    }
    const bool isChanged = changed != content;
    content = std::move(changed);
    caretPlace = anchor = caret;
    return isChanged;
}
