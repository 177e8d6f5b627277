// The window that the game is drawn in and hears its player through. The engine drives it; everybody else asks Device.
#pragma once

#include <optional>
#include <string>

#include "engine/math/Math.h"

enum class Display {
    Window,
    Offscreen,  // pictures are drawn when somebody asks for one
    Headless    // no graphics device at all
};

struct WindowOptions {
    Display display = Display::Headless;
    std::string title = {};
    std::string version = {};           // of the game
    int width = 1365, height = 768;     // in pixels
    float density = 0.0f;               // dots per inch; 0: what the device says
    std::optional<Rect> safeArea = {};  // in pixels; none: what the device says
    bool asFastAsItCan = false;         // frames don't wait for the screen or the clock
    float narrowest = 0.0f;             // width to height that the player can pull the window to; 0: any
    std::string link = {};              // by which the system started the game
};

namespace Window {

// Leaves a current OpenGL ES context if there is a window. Throws with a message for the player if there is no display
// to show it on.
void open(const WindowOptions& options);
void close();

// phases of the frame
void handleEvents();    // reports to Input and to Device's listeners
void show(bool isNew);  // what was drawn, if anything was; then waits until the next frame is due
bool needsPicture();    // the system has lost what was shown

// What the system does to a window; played-back lists do it too.
void changeFocus(bool hasFocus);
void resize(int width, int height);
void openLink(const std::string& address);  // by which the system turns to the game
bool hasFocus();

bool isQuitting();
void announceQuit();  // to Device's listeners, once

}  // namespace Window
