/*
 * Collects a line from keys or from the window's buttons, looks up its first word among the
 * registered handlers, and keeps the command and its answer in a short history. The keyboard
 * arrives through hear(), while the window calls type(), erase() and enter() itself, so both edit
 * the same line. Window and tab go with their screen, and onStep() makes the one that is needed
 * whenever its reference is empty.
 */
#include "frontend/console/DebugConsole.h"

#include <fmt/format.h>

#include "engine/log/Log.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_MenuSystem.h"
#include "framework/storage/RVLocalStorage.h"
#include "frontend/console/UIO_Console.h"

void DebugConsole::onCreate() { registerGameCommands(*this); }

// emplace() leaves an existing entry alone, so the first handler of a word stays and the second is
// dropped.
void DebugConsole::registerCommand(std::string_view word, Handler handler) {
    if (!handlers.emplace(word, std::move(handler)).second) logError("there are two console commands '{}'", word);
}

// Repeated spaces leave empty words, which are removed: "kill  bob" gives "kill" and one argument.
// The arguments point into the local list, so a handler must not keep them after it returns.
std::string DebugConsole::run(std::string_view text) {
    std::vector<std::string> words = splitText(text, ' ');
    std::erase(words, "");
    if (words.empty()) return "";
    const auto command = handlers.find(words.front());
    if (command == handlers.end()) return fmt::format("there is no command '{}'", words.front());
    return command->second(Arguments(words).subspan(1));
}

void DebugConsole::begin(std::string_view command) { line = std::string(command) + " "; }

void DebugConsole::type(std::string_view text) { line += text; }

void DebugConsole::erase() {
    if (!line.empty()) line.pop_back();
}

void DebugConsole::enter() {
    if (line.empty()) return;
    // The line is emptied before the command runs, so whatever a handler does to it remains.
    const std::string command = std::exchange(line, "");
    say("> " + command);
    say(run(command));
}

void DebugConsole::say(std::string_view text) {
    constexpr size_t mostLines = 14;  // that fit into the window
    if (text.empty()) return;
    history.emplace_back(text);
    if (history.size() > mostLines) history.pop_front();
}

// the screen

void DebugConsole::setOpen(bool open) {
    isOpen = open;
    Input::setTyping(open);  // the battle would take the letters for orders
    if (window) window->destruct();
    if (tab) tab->destruct();
}

void DebugConsole::onStep() {
    RVUIScreenBase* screen = UI_MenuSystem::instance() ? UI_MenuSystem::instance()->getCurrentScreen() : nullptr;
    if (!screen || !screen->ScreenOpen()) return;
    if (isOpen) readKeys();
    // Asked again because the back key may just have closed the console in readKeys(); otherwise
    // its window would be built anew.
    if (isOpen) {
        if (!window) (window = screen->createCustomObject<UIO_Console>("console"))->build(*this);
        window->update();
    } else if (!tab) {
        tab = &createConsoleTab(*screen, [this] { setOpen(true); });
    }
}

void DebugConsole::readKeys() {
    Input::setTyping(true);                                                       // a text field may have ended it
    const std::vector<Typed> keys(Input::typed().begin(), Input::typed().end());  // a command may change them
    for (const Typed& typed : keys) hear(typed.key);
}

void DebugConsole::hear(Key key) {
    // Relies on consecutive key values: C lies two after A, so 'a' + 2 gives 'c'. Other keys fall
    // outside both ranges and type nothing.
    const auto typeFrom = [&](Key first, Key last, char letter) {
        if (key < first || key > last) return;
        letter = static_cast<char>(letter + static_cast<int>(key) - static_cast<int>(first));
        type({&letter, 1});
    };
    typeFrom(Key::A, Key::Z, 'a');
    typeFrom(Key::Digit0, Key::Digit9, '0');
    if (key == Key::Space) type(" ");
    if (key == Key::Backspace) erase();
    if (key == Key::Enter) enter();
    if (key == Key::Back) setOpen(false);
}
