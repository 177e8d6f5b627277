// A field to type into: any script, with caret, selection, copy and paste.
//
//     auto* email = createCustomObject<UIO_InputField>("email");
//     email->build({.width = 420.0f, .placeholder = "you@example.com", .keyboard = Keyboard::Email});
//     email->onChange = [this](const std::string& text) { login->setInteractable(isEmailAddress(text)); };
//     email->onSubmit = [this](const std::string&) { logIn(); };
//
// A tap selects it and opens the keyboard; a tap elsewhere, the back key or Enter end that. Meanwhile what is typed
// reaches nothing else in the game.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Input.h"
#include "engine/text/TextEdit.h"
#include "framework/sprites/RVBaseObject.h"

class ListScroll;
class UIO_RichText;
class UIO_SlicedPanel;

enum class EditReason {  // why typing begins or ends
    UserSelect,
    ProgrammaticSelect,
    UserDeselect,
    ProgrammaticDeselect,
    KeyboardCancel,  // the back key
    KeyboardDone,    // Enter
    KeyboardNext     // on to the next field, or from the one before
};
std::string_view nameOf(EditReason reason);  // "user_select"

class UIO_InputField : public RVBaseObject {
public:
    struct Look {
        float width = 400.0f, height = 54.0f;
        std::string placeholder{};  // while it is empty
        Keyboard keyboard = Keyboard::Text;
        int longest = 254;      // in letters
        bool isSecret = false;  // dots in place of letters, and no copies
        bool hasLines = false;  // Enter starts a new one
        bool isCentered = false;
        bool isBare = false;           // nothing of it is seen: for boxes that show each letter by themselves
        float letterSize = 0.0f;       // 0: as all texts
        ListScroll* scroll = nullptr;  // of the page it lies on, if that moves
    };
    void build(const Look& look);

    const std::string& text() const { return edit.text(); }
    void setText(std::string_view text);  // onChange is not told
    void setError(bool hasError);         // until the text changes
    void setInteractable(bool isInteractable);

    void select(EditReason reason = EditReason::ProgrammaticSelect);
    void deselect(EditReason reason = EditReason::ProgrammaticDeselect);
    bool isSelected() const { return selected; }
    Ref<UIO_InputField> next;  // where Enter and Tab lead to

    std::function<void(const std::string& text)> onChange;  // by the player
    std::function<void(const std::string& text)> onSubmit;  // Enter, if no field is next
    std::function<void(EditReason)> onBeginEdit, onEndEdit;
    // Hears everything first; true: it was used, and the field's text stays. For boxes with a letter each.
    std::function<bool(const Typed&)> onTyped;

    void setVisible(bool visible) override;
    void onStep() override;
    void onDisable() override;

private:
    void buildPicture();
    void takeTouches();

    // what is typed
    void hear(const Typed& typed);
    void hearKey(const Typed& typed);
    void hearShortcut(Key key);
    void moveLines(int lines, bool selecting);
    void followFinger();

    // what is shown; its places are not those of the text if that is secret
    void show();
    void keepCaretInSight(const Rect& caretPlace);
    void showCaret(const Rect& caretPlace);
    void showSelection();
    void paintFrame();
    std::string shownText() const;
    size_t shownPlace(size_t place) const;
    size_t placeAt(Vec2 pixel) const;
    Vec2 room() const;      // for letters
    Rect onScreen() const;  // in pixels

    Look look;
    TextEdit edit;
    bool selected = false, hasError = false, interactable = true;
    int finger = -1;                // that selects
    double lastTap = -1.0;          // in seconds
    Vec2 corner;                    // of the letters, from the upper left of their room; y counts down
    double caretMoved = 0.0;        // when, so that it is seen while it moves
    std::string unfinished, drawn;  // as shown
    Rect toldArea;                  // to the device
    Ref<UIO_SlicedPanel> frame;
    Ref<UIO_RichText> letters, hint;
    Ref<RVBaseObject> caret;
    std::vector<Ref<RVBaseObject>> marks;  // behind what is selected
};
