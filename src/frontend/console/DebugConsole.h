// Takes commands from developers while the game runs: a word, and what follows it. Answers and everything typed stay in
// sight.
//
// GE_Main::makeDebugConsole() makes it. From then on each screen has a small tab at its upper edge that opens it.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "framework/sprites/RVBaseObject.h"

class UIO_Console;

class DebugConsole : public Component {
public:
    using Arguments = std::span<const std::string>;         // the words after the command, perhaps none
    using Handler = std::function<std::string(Arguments)>;  // returns an answer, or nothing
    void registerCommand(std::string_view word, Handler handler);
    const std::map<std::string, Handler, std::less<>>& commands() const { return handlers; }

    std::string run(std::string_view line);

    // what is being typed, and what has been
    void begin(std::string_view command);  // in place of what was typed
    void type(std::string_view text);
    void erase();
    void enter();
    const std::string& typed() const { return line; }
    const std::deque<std::string>& lines() const { return history; }

    void setOpen(bool open);

    void onCreate() override;
    void onStep() override;

private:
    void say(std::string_view text);
    void readKeys();
    void hear(Key key);

    std::map<std::string, Handler, std::less<>> handlers;
    std::string line;
    std::deque<std::string> history;
    bool isOpen = false;
    Ref<UIO_Console> window;  // both go with the screen, and come back on the next one
    Ref<RVBaseObject> tab;
};

void registerGameCommands(DebugConsole& console);
