/*
 * Turns typed events, taps and drags into edits of one TextEdit, then redraws the letters, caret
 * and selection from it. Places in the text are bytes, and the drawn string can differ from the
 * text, so shownPlace and placeAt translate between the two. While selected, the field reads the
 * input each frame in onStep; select and deselect open and close the device's keyboard and tell
 * the callbacks. A bare field runs through the same editing without a picture, so drawing code
 * checks that its parts exist.
 */
#include "framework/widgets/UIO_InputField.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/platform/Device.h"
#include "engine/time/Time.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Fingers.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/ListScroll.h"
#include "framework/widgets/PixelGrid.h"
#include "framework/widgets/UIO_RichText.h"

namespace {

// Kept free on both sides of each axis: a field of 400 by 54 leaves its letters 372 by 38.
constexpr Vec2 padding(14.0f, 8.0f);
constexpr std::string_view dot = "•";

// Lets a newly selected field end the typing in the one before. It may still name a field that was
// deselected since, which does no harm because deselect then returns at once.
Ref<UIO_InputField> selectedField;  // there is one keyboard

}  // namespace

// The names stand in the order of EditReason and are found by its number, so both lists must
// change together.
std::string_view nameOf(EditReason reason) {
    constexpr std::array<std::string_view, 7> names = {"user_select",           "programmatic_select", "user_deselect",
                                                       "programmatic_deselect", "keyboard_cancel",     "keyboard_done",
                                                       "keyboard_next"};
    return names[static_cast<size_t>(reason)];
}

void UIO_InputField::build(const Look& given) {
    look = given;
    edit.longest = static_cast<size_t>(std::max(look.longest, 0));
    edit.hasLines = look.hasLines;
    _w = look.width;
    _h = look.height;
    // Without a picture letters, hint, caret and frame stay empty: show and paintFrame then return
    // early, and a tap puts the caret at the end of the text.
    if (!look.isBare) buildPicture();
    takeTouches();
}

void UIO_InputField::buildPicture() {
    // A lower depth lies further in front: the frame at 0, selection marks at -2, letters and hint
    // at -3, the caret at -4.
    const auto put = [this](RVBaseObject& part, float depth) {
        part.object().setParent(&object());
        part.object().setLocalPosition({0.0f, 0.0f, depth});
    };
    frame = uiScreen()->createCustomObject<UIO_SlicedPanel>("fieldFrame");
    frame->initObject("gTextField", "", _w, _h, Palette::gcol_btnBlue);
    put(*frame, 0.0f);

    hint = uiScreen()->createCustomObject<UIO_RichText>("fieldHint");
    put(*hint, -3.0f);
    letters = uiScreen()->createCustomObject<UIO_RichText>("fieldText");
    letters->drawsAtOnce = true;
    put(*letters, -3.0f);
    caret = uiScreen()->createSpriteNamed("gWhiteSquare");
    RVMeshUtil::setMeshColorOnGameObject(caret->object(), Palette::gcol_btnOrange);
    put(*caret, -4.0f);
    show();
}

void UIO_InputField::takeTouches() {
    const auto tap = [this] {
        if (!interactable) return;
        // Comes before the caret is placed, since select moves it to the end of the text.
        if (!selected) select(EditReason::UserSelect);
        // Each tap leaves its time for the next, so a second one within 0.35 seconds selects the
        // word under it.
        const bool isDouble = Time::real() - std::exchange(lastTap, Time::real()) < 0.35;
        const size_t place = placeAt(Input::pointer());
        isDouble ? edit.selectWordAt(place) : edit.moveTo(place);
        show();
    };
    if (look.scroll) {
        look.scroll->addButton(*this, tap, {.growth = 1.0f});
    } else {
        const auto handle = [this, tap](RVUIInteraction& interaction) {
            if (interaction.currentPhase != interactionPhase::down) return;
            tap();
            // Remembered so that followFinger can extend the selection as this finger moves. On a
            // scrolling page no finger is noted, so a drag doesn't select there.
            if (selected) finger = interaction.touchID;
        };
        uiScreen()->setObjectInteraction(*this, handle);
    }
}

void UIO_InputField::setText(std::string_view text) {
    edit.setText(text);
    setError(false);
    show();
}

void UIO_InputField::setError(bool isWrong) {
    hasError = isWrong;
    paintFrame();
}

void UIO_InputField::setInteractable(bool isInteractable) {
    interactable = isInteractable;
    if (!interactable) deselect();
    paintFrame();
}

void UIO_InputField::setVisible(bool visible) {
    RVBaseObject::setVisible(visible);
    if (!visible) deselect();
    if (frame) frame->object().setActive(visible);
    show();
}

void UIO_InputField::paintFrame() {
    if (!frame) return;
    const Color usual = interactable ? Palette::gcol_btnBlue : mix(Palette::gcol_btnBlue, Palette::gcol_deepBlue, 0.5f);
    const Color lit = mix(Palette::gcol_btnBlue, Palette::white, 0.5f);
    // An error outranks selection, so a wrong field stays red while it is being corrected, until
    // the text changes.
    frame->setColor(hasError ? Palette::gcol_uiRed : selected ? lit : usual);
}

// Does nothing if the field is already selected, not interactable or not awake, so onBeginEdit
// comes once for each time typing begins.
void UIO_InputField::select(EditReason reason) {
    if (selected || !interactable || !isAwake()) return;
    // The old field must close first: its deselect stops the device's typing, which would
    // otherwise shut the keyboard opened below. It hears UserDeselect after a tap, or else the
    // same reason as this field.
    if (selectedField) selectedField->deselect(reason == EditReason::UserSelect ? EditReason::UserDeselect : reason);
    selectedField = *this;
    selected = true;
    edit.moveTo(edit.text().size());
    toldArea = onScreen();
    Device::startTyping(toldArea, look.keyboard);
    paintFrame();
    show();
    if (onBeginEdit) onBeginEdit(reason);
}

void UIO_InputField::deselect(EditReason reason) {
    if (!selected) return;
    // Cleared before anything else, so a callback that calls deselect again returns at once and
    // onEndEdit isn't told twice.
    selected = false;
    finger = -1;
    unfinished.clear();
    Device::stopTyping();
    paintFrame();
    show();
    if (onEndEdit) onEndEdit(reason);
}

void UIO_InputField::onDisable() {  // its screen may be closing, so nobody is told
    if (std::exchange(selected, false)) Device::stopTyping();
}

void UIO_InputField::onStep() {
    if (!selected) return;
    // Goes through a copy, because the callbacks run here may change the input's own list.
    for (const Typed& typed : std::vector(Input::typed().begin(), Input::typed().end())) {
        // An earlier event, such as Enter, may have ended the typing; the rest of this frame's
        // events then no longer belong to this field.
        if (!selected) return;
        if (!typed.text.empty() || typed.key == Key::Backspace || typed.key == Key::Enter)
            uiScreen()->playKey(*this, typed.key == Key::Enter);
        if (!onTyped || !onTyped(typed)) hear(typed);
    }
    if (!selected) return;
    // Text the input method is still composing isn't part of the edit yet; it is only drawn at the
    // caret.
    if (unfinished != Input::unfinished()) {
        unfinished = Input::unfinished();
        show();
    }
    followFinger();
    if (!selected) return;
    // The device was told where the field lies, so it is told again once the field has moved, for
    // instance with its page.
    if (const Rect area = onScreen(); area.x != toldArea.x || area.y != toldArea.y || area.width != toldArea.width)
        Device::startTyping(toldArea = area, look.keyboard);

    if (!caret) return;
    constexpr double blink = 1.0;
    const double since = Time::real() - caretMoved;
    // Seen in the first half of each second since the caret last moved: after 1.2 seconds it
    // shows, after 1.7 it doesn't.
    caret->setVisible(visible() && since - std::floor(since / blink) * blink < blink * 0.5);
}

void UIO_InputField::followFinger() {
    for (const Touch& touch : uiScreen()->touches()) {
        const Rect area = onScreen();
        if (touch.finger == finger && touch.phase == TouchPhase::Moved) {
            // Moves the caret but keeps the other end of the selection, and only once the touch
            // counts as a drag, so a slightly unsteady tap selects nothing.
            if (isDrag(touch)) edit.moveTo(placeAt(touch.position), true), show();
        } else if (touch.finger == finger && touch.phase != TouchPhase::Stationary &&
                   touch.phase != TouchPhase::Began) {
            finger = -1;
        } else if (touch.phase == TouchPhase::Began && !area.contains(touch.position)) {
            // Returns at once, as the field has nothing more to follow after it is deselected.
            return deselect(EditReason::UserDeselect);
        }
    }
}

void UIO_InputField::hear(const Typed& typed) {
    // Compared afterwards, so that arrows, or Backspace in an empty field, neither clear the error
    // nor call onChange.
    const std::string before = edit.text();
    if (typed.text.empty())
        hearKey(typed);
    else
        edit.insert(typed.text);
    if (edit.text() != before) hasError = false;
    if (selected) paintFrame(), show();
    if (edit.text() != before && onChange) onChange(edit.text());
}

void UIO_InputField::hearKey(const Typed& typed) {
    // This field ends its typing before the next one begins, so the keyboard is closed and then
    // opened for the new field, never the other way round.
    const auto leave = [this](EditReason reason) {
        deselect(reason);
        if (reason == EditReason::KeyboardNext && next) next->select(reason);
    };
    switch (typed.key) {
        case Key::Back: return leave(EditReason::KeyboardCancel);
        case Key::Tab:
            if (next) leave(EditReason::KeyboardNext);
            return;
        case Key::Enter:
            if (look.hasLines) {
                edit.insert("\n");
            } else if (next) {
                leave(EditReason::KeyboardNext);
            } else {
                leave(EditReason::KeyboardDone);
                if (onSubmit) onSubmit(edit.text());
            }
            return;
        case Key::Backspace:
            // With Control the selection first grows over the word before the caret, and the same
            // erase then removes it whole. An existing selection is erased as it is.
            if (typed.withControl && !edit.hasSelection()) edit.moveByWord(-1, true);
            edit.eraseBefore();
            return;
        case Key::Delete:
            if (typed.withControl && !edit.hasSelection()) edit.moveByWord(1, true);
            edit.eraseAfter();
            return;
        case Key::Left:
        case Key::Right: {
            const bool isRightToLeft = letters && letters->layout()->isRightToLeft();
            // Left and Right go by what is seen: in right-to-left text the Right key steps back by
            // one letter.
            const int steps = (typed.key == Key::Right) != isRightToLeft ? 1 : -1;
            return typed.withControl ? edit.moveByWord(steps, typed.withShift) : edit.moveBy(steps, typed.withShift);
        }
        case Key::Up: return moveLines(-1, typed.withShift);
        case Key::Down: return moveLines(1, typed.withShift);
        case Key::Home: return edit.moveTo(0, typed.withShift);
        case Key::End: return edit.moveTo(edit.text().size(), typed.withShift);
        default:
            if (typed.withControl) hearShortcut(typed.key);
    }
}

void UIO_InputField::hearShortcut(Key key) {
    if (key == Key::A) edit.selectAll();
    if (key == Key::V) edit.insert(Device::clipboard());
    // A secret text can be pasted into but not copied or cut.
    if ((key != Key::C && key != Key::X) || look.isSecret || !edit.hasSelection()) return;
    Device::setClipboard(edit.selected());
    if (key == Key::X) edit.eraseBefore();
}

// Aims at the middle of the neighbouring line at the caret's x. For a caret at y 40 and 20 high,
// one line up is 30 and one down is 70. Beyond the first or last line, or in a field without
// lines, it goes to the start or end of the text.
void UIO_InputField::moveLines(int lines, bool selecting) {
    const TextLayout* layout = letters ? letters->layout() : nullptr;
    if (!layout || !look.hasLines) return edit.moveTo(lines < 0 ? 0 : edit.text().size(), selecting);
    const Rect here = layout->caretAt(edit.caret());
    const float y = here.y + here.height * (static_cast<float>(lines) + 0.5f);
    if (y < 0.0f || y > layout->size().y) return edit.moveTo(lines < 0 ? 0 : edit.text().size(), selecting);
    edit.moveTo(layout->placeAt({here.x, y}), selecting);
}

Vec2 UIO_InputField::room() const { return Vec2(_w, _h) - 2.0f * padding; }

Rect UIO_InputField::onScreen() const {
    const Vec2 from = toPixels(*this, {borderLeft(), borderBottom()}),
               to = toPixels(*this, {borderRight(), borderTop()});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

std::string UIO_InputField::shownText() const {
    if (look.isSecret) {
        std::string dots;
        // One dot for each letter, not for each byte, so a letter of several bytes doesn't show as
        // several dots.
        for (size_t count = edit.letterAt(edit.text().size()); count > 0; --count) dots += dot;
        return dots;
    }
    std::string shown = edit.text();
    return shown.insert(edit.caret(), unfinished);
}

// Turns a place in the text into one in the drawn string. The dot takes three bytes in UTF-8, so
// the place after four secret letters is 12. Otherwise places from the caret on move behind the
// unfinished text, which puts the drawn caret after it.
size_t UIO_InputField::shownPlace(size_t place) const {
    if (look.isSecret) return edit.letterAt(place) * dot.size();
    return place < edit.caret() ? place : place + unfinished.size();
}

size_t UIO_InputField::placeAt(Vec2 pixel) const {
    if (!letters) return edit.text().size();
    const Vec2 upperLeft = toPixels(*this, {borderLeft() + padding.x + corner.x, borderTop() - padding.y - corner.y});
    // Pixels count upwards and the layout downwards, hence the flipped y.
    const Vec2 point = (pixel - upperLeft) / pixelsPerUnit(*this) * Vec2(1.0f, -1.0f);
    const size_t place = letters->layout()->placeAt(point);
    return look.isSecret ? edit.placeOfLetter(place / dot.size()) : place;
}

void UIO_InputField::show() {
    if (!letters) return;
    const std::string shown = shownText();
    const RichTextLook style{.size = look.letterSize,
                             .color = Palette::white,
                             .width = look.hasLines ? room().x : 0.0f,
                             .align = look.isCentered && look.hasLines ? TextAlign::Center : TextAlign::Start,
                             .isPlain = true};
    // Laid out again only when the string differs, as show also runs for mere caret moves. An
    // empty text becomes a space, so there is still a layout to take the caret's place and height
    // from.
    if (!letters->layout() || shown != drawn) letters->setText(shown.empty() ? " " : shown, style);
    drawn = shown;
    letters->setVisible(visible());

    RichTextLook pale = style;
    pale.color = Palette::gcol_btnBlue;
    pale.color.a = 0.65f;
    pale.width = room().x;
    pale.mostLines = look.hasLines ? 0 : 1;
    if (look.isCentered) pale.align = TextAlign::Center;
    if (hint->visible() != (visible() && shown.empty())) hint->setVisible(visible() && shown.empty());
    if (!hint->layout() && !look.placeholder.empty()) hint->setText(look.placeholder, pale);
    if (look.hasLines) hint->setLy(h2() - padding.y - hint->h2());

    const Rect caretPlace = letters->layout()->caretAt(shownPlace(edit.caret()));
    keepCaretInSight(caretPlace);
    // Positions count from the field's middle, while corner counts from the room's upper left. In
    // a room 372 wide, letters 100 wide with corner at 0 get -136, so they begin at the left edge,
    // -186.
    letters->setLx(corner.x + (letters->w() - room().x) * 0.5f);
    letters->setLy((room().y - letters->h()) * 0.5f - corner.y);
    // Cuts the letters to the room. The window is counted from the letters' own corner, so letters
    // moved 50 to the left show from 50 on.
    letters->setWindow(Rect{-corner.x, -corner.y, room().x, room().y});
    showCaret(caretPlace);
    showSelection();
}

// What fits stands where its script begins; what doesn't moves along with the caret.
void UIO_InputField::keepCaretInSight(const Rect& caretPlace) {
    const Vec2 left = room() - Vec2(letters->w(), letters->h());
    const bool isRightToLeft = letters->layout()->isRightToLeft();
    // Free room is shared out by alignment. Without any, the corner moves just enough to show the
    // caret, and no further than the text's ends. Letters 500 wide in a room of 372 leave -130
    // with the caret's width; a caret at 500 then moves the corner from 0 to -130, and stands at
    // 370 to 372.
    const auto settle = [](float corner, float free, float share, float from, float to, float room) {
        if (free >= 0.0f) return free * share;
        return std::clamp(std::clamp(corner, -from, room - to), free, 0.0f);
    };
    constexpr float caretWidth = 2.0f;
    const float share = look.isCentered ? 0.5f : isRightToLeft ? 1.0f : 0.0f;
    corner.x = settle(corner.x, left.x - caretWidth, share, caretPlace.x, caretPlace.x + caretWidth, room().x);
    corner.y =
        settle(corner.y, left.y, look.hasLines ? 0.0f : 0.5f, caretPlace.y, caretPlace.y + caretPlace.height, room().y);
}

void UIO_InputField::showCaret(const Rect& caretPlace) {
    constexpr float spriteSize = 5.0f, width = 2.0f;
    // Restarts the blinking, so the caret is seen as long as it keeps moving.
    caretMoved = Time::real();
    caret->setVisible(selected && visible());
    caret->object().setLocalScale({width / spriteSize, caretPlace.height / spriteSize, 1.0f});
    caret->setLx(corner.x + caretPlace.x - room().x * 0.5f);  // between two letters
    caret->setLy(room().y * 0.5f - corner.y - caretPlace.y - caretPlace.height * 0.5f);
}

void UIO_InputField::showSelection() {
    // Marks aren't reused: each call ends the old ones and makes one for each area of the present
    // selection.
    for (const Ref<RVBaseObject>& mark : std::exchange(marks, {})) mark->destruct();
    if (!selected || !edit.hasSelection()) return;
    const std::vector<Rect> areas =
        letters->layout()->areasOf(shownPlace(edit.selectionStart()), shownPlace(edit.selectionEnd()));
    for (const Rect& area : areas) {
        // Cut to the room, as marks have no window like the letters; areas scrolled wholly out of
        // sight end up empty and are skipped.
        const Vec2 from = glm::clamp(corner + Vec2(area.x, area.y), Vec2(0.0f), room());
        const Vec2 to = glm::clamp(corner + Vec2(area.x + area.width, area.y + area.height), Vec2(0.0f), room());
        if (from.x >= to.x || from.y >= to.y) continue;
        constexpr float spriteSize = 5.0f;
        RVBaseObject* mark = uiScreen()->createSpriteNamed("gWhiteSquare");
        RVMeshUtil::setMeshColorOnGameObject(mark->object(), Palette::gcol_btnTextLabelDarkBlue);
        mark->object().setParent(&object());
        mark->object().setLayerOfAll(object().layer());
        mark->object().setLocalScale(Vec3((to - from) / spriteSize, 1.0f));
        const Vec2 middle = (from + to) * 0.5f;
        mark->object().setLocalPosition({middle.x - room().x * 0.5f, room().y * 0.5f - middle.y, -2.0f});
        marks.emplace_back(*mark);
    }
}
