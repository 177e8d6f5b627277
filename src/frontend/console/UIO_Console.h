// The console's window: what was said, the line that is typed, a keyboard for fingers, and the commands
// that begin like it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/screens/UIO_SlicedPanel.h"

class DebugConsole;

class UIO_Console : public UIO_SlicedPanel {
public:
    void build(DebugConsole& console);
    void update();

private:
    void createKeyboard(DebugConsole& console);
    void suggest();
    RVBaseObject& addKey(std::string_view label, Rect place, const Color& color, std::function<void()> press);

    Ref<DebugConsole> console;
    Ref<RVSpriteString> output, input;
    std::vector<Ref<RVBaseObject>> suggestions;
    std::string suggestedFor = "?";  // what was typed then
    size_t firstSuggestion = 0;
};

RVBaseObject& createConsoleTab(RVUIScreenBase& screen, std::function<void()> open);
