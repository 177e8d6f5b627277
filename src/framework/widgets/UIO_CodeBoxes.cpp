/*
 * Shows a code letter by letter in a row of boxes. One bare input field lies over all of them and
 * hands what is typed to hear(), which changes the text kept in typed. show() then spreads that
 * text over the boxes and lights the one that comes next.
 */
#include "framework/widgets/UIO_CodeBoxes.h"

#include <algorithm>
#include <string>

#include "engine/platform/Device.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/UIO_RichText.h"

void UIO_CodeBoxes::build(int count, ListScroll* scroll) {
    constexpr Vec2 box(72.0f, 84.0f);
    constexpr float gap = 12.0f;
    typed.longest = static_cast<size_t>(count);
    // The last box has no gap behind it: six make 6 * 84 - 12 = 492, with middles from -210 to 210
    // in steps of 84.
    _w = static_cast<float>(count) * (box.x + gap) - gap;
    _h = box.y;
    for (int index = 0; index < count; ++index) {
        const float x = (box.x - _w) * 0.5f + static_cast<float>(index) * (box.x + gap);
        auto* frame = uiScreen()->createCustomObject<UIO_SlicedPanel>("codeBox");
        frame->initObject("gTextField", "", box.x, box.y, Palette::gcol_btnBlue);
        auto* letter = uiScreen()->createCustomObject<UIO_RichText>("codeLetter");
        letter->drawsAtOnce = true;
        for (RVBaseObject* part : std::initializer_list<RVBaseObject*>{frame, letter}) {
            part->object().setParent(&object());
            part->object().setLocalPosition({x, 0.0f, part == frame ? 0.0f : -3.0f});
        }
        boxes.emplace_back(*frame);
        letters.emplace_back(*letter);
    }
    field = uiScreen()->createCustomObject<UIO_InputField>("codeField");
    field->object().setParent(&object());
    // In front of frames and letters, so that a press on any box reaches the field.
    field->object().setLocalPosition({0.0f, 0.0f, -5.0f});
    field->build({.width = _w, .height = _h, .isBare = true, .scroll = scroll});
    field->onTyped = [this](const Typed& event) { return hear(event); };
    show();
}

// Counts letters and not bytes, as the limit in typed.longest and the boxes do.
int UIO_CodeBoxes::letterCount() const { return static_cast<int>(countLetters(code())); }

void UIO_CodeBoxes::clear() {
    typed.setText("");
    show();
}

void UIO_CodeBoxes::add(std::string_view text) {
    // Writing on after a full code starts a new one.
    if (static_cast<size_t>(letterCount()) == typed.longest) typed.setText("");
    std::string letters;  // mails like to add blanks when a code is copied
    for (const char letter : text)
        if (letter != ' ' && letter != '\n' && letter != '\t') letters += letter;
    // Drawn even when nothing went in, for the old code may just have been emptied above.
    if (!typed.insert(letters)) return show();
    show();
    if (onChange) onChange(code());
    if (static_cast<size_t>(letterCount()) < typed.longest) return;
    // Before onComplete, so that its function finds the field already left. onChange has heard of
    // the last letter by then.
    field->deselect();
    if (onComplete) onComplete(code());
}

void UIO_CodeBoxes::removeLast() {
    if (!typed.eraseBefore()) return;
    show();
    if (onChange) onChange(code());
}

// The field stays empty: all that is written stands in the boxes.
bool UIO_CodeBoxes::hear(const Typed& event) {
    // One event may bring text, a key or both, so each is looked at on its own.
    if (!event.text.empty()) add(event.text);
    if (event.key == Key::V && event.withControl) add(Device::clipboard());
    if (event.key == Key::Backspace) removeLast();
    return event.key != Key::Back && event.key != Key::Enter && event.key != Key::Tab;
}

void UIO_CodeBoxes::onStep() {
    // isLit is the state last drawn, so the boxes are redrawn only when the field is entered or
    // left.
    if (field->isSelected() != isLit) show();
}

void UIO_CodeBoxes::show() {
    isLit = field && field->isSelected();
    // With all boxes full there is no next one, and the last stays marked.
    const size_t next = std::min(static_cast<size_t>(letterCount()), boxes.size() - 1);
    size_t place = 0;
    for (size_t index = 0; index < boxes.size(); ++index) {
        // Each box takes the piece from the end of the letter before to the end of its own. With
        // two letters in four boxes, the last two get empty pieces, which also wipes what stood
        // there before.
        const size_t end = typed.placeOfLetter(index + 1);
        letters[index]->setText(std::string_view(code()).substr(place, end - place),
                                {.font = std::string(Palette::font_heading), .size = 44.0f, .isPlain = true});
        place = end;
        boxes[index]->setColor(isLit && index == next ? Palette::gcol_btnOrange : Palette::gcol_btnBlue);
    }
}
