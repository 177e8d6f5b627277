// Questions and messages to the player, in front of everything else, with one or two buttons to answer them.
//
//     Questions questions{*this};  // of a screen
//     questions.ask({.header = "DELETE", .message = "Are you sure?", .yes = [this] { remove(); }, .noText = "CANCEL"});
#pragma once

#include <functional>
#include <string_view>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"

struct Question {
    std::string_view header, message;
    std::string_view yesText = "OK";
    std::function<void()> yes = {};
    std::string_view noText = "";  // empty: one answer only
    std::function<void()> no = {};
    bool focusNo = false;   // the second answer is the orange one, since the first costs something
    bool isUrgent = false;  // there at once, without moving in, and its button is a little larger
};

// There is one at a time: a new one takes its place. When an answer's function runs, the pop-up is gone already, so it
// may ask the next question.
class Questions {
public:
    explicit Questions(RVUIScreenBase& screen) : screen(screen) {}

    void ask(const Question& question);
    bool isOpen() const { return bool(box); }
    void cancel();  // without an answer, as the back key does

private:
    void createBox(const Question& question);
    RVBaseObject& addAnswer(std::string_view text, const std::function<void()>& act, TouchOptions touch,
                            ButtonLook look);

    RVUIScreenBase& screen;
    Ref<UIO_SlicedPanel> box;
};
