// A text while somebody types it: with a caret, and perhaps a selection. Steps go by what a reader calls a letter,
// however many characters it is made of.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

class TextEdit {
public:
    size_t longest = 0;     // in letters; 0: any number
    bool hasLines = false;  // else line breaks become spaces

    const std::string& text() const { return content; }
    void setText(std::string_view text);  // the caret goes to its end

    // places are bytes from the start
    size_t caret() const { return caretPlace; }
    size_t selectionStart() const;
    size_t selectionEnd() const;
    bool hasSelection() const { return caretPlace != anchor; }
    std::string selected() const;

    size_t letterAt(size_t place) const;  // which one starts there, from 0
    size_t placeOfLetter(size_t number) const;

    void moveTo(size_t place, bool selecting = false);
    void moveBy(int letters, bool selecting = false);
    void moveByWord(int words, bool selecting = false);
    void selectAll();
    void selectWordAt(size_t place);

    // All of these replace the selection if there is one. False: nothing changed.
    bool insert(std::string_view typed);  // as much of it as there is room for; what is no text is left out
    bool eraseBefore();
    bool eraseAfter();

private:
    bool replaceSelection(std::string_view typed);

    std::string content;
    size_t caretPlace = 0, anchor = 0;  // the selection reaches from one to the other
};

size_t countLetters(std::string_view text);
