// The device the game runs on, and its window.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Input.h"
#include "engine/math/Math.h"

struct Resolution {
    int width = 0, height = 0;

    bool operator==(const Resolution&) const = default;
};

namespace Device {

// screen
int width();  // in pixels
int height();
Rect safeArea();  // in pixels from the lower left
float density();  // dots per inch; 0 when the device does not tell
std::vector<Resolution> resolutions();
void setResolution(int width, int height, bool fullScreen);
bool isFullScreen();
void setVerticalSync(int framesPerImage);      // 0: off
void setTargetFrameRate(int framesPerSecond);  // 0: no limit
int targetFrameRate();
void setMaySleep(bool maySleep);  // the screen
// A picture whose upper left corner points, in place of the system's pointer: four bytes a pixel (red, green, blue,
// alpha), rows from the top. Without pixels, the system's own again.
void setPointer(std::span<const uint8_t> pixels, int width, int height);

// Typing: the device's keyboard opens if it has one on the screen, and Input::typed() tells what comes. The field's
// area (in pixels from the lower left) stays in sight; call it again when that moves.
void startTyping(Rect field, Keyboard keyboard);
void stopTyping();
std::string clipboard();
void setClipboard(const std::string& text);

// the rest
void openLink(std::string_view address);  // in the device's browser; web addresses only
std::string language();                   // "en"
std::string region();                     // "GB"; empty when the device does not tell
std::string title();                      // of the game
std::string version();
void quit();  // at the end of the frame

void onFocusChanged(std::function<void(bool hasFocus)> listener);  // the first call is always a loss
void onQuit(std::function<void()> listener);
// An address by which the system opened the game, or turned to it while it was running. Those that came before anybody
// listened are told at once, in their order. Anybody can make such an address: check what it asks for.
void onLink(std::function<void(const std::string& address)> listener);

std::filesystem::path programFolder();                            // where the program lies, its content beside it
std::filesystem::path playerFolder(const std::string& gameName);  // the usual place for what a player keeps

}  // namespace Device
