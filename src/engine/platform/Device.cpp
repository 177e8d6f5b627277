/*
 * Answers the game's questions about the machine from the shared `platform` record, and passes its
 * wishes on to SDL. What needs a real window looks at `platform.window` first; without one, it
 * falls back on the options, a fixed list, a log line or a field of `platform`, so that the game
 * also runs in tests. Listeners are only put on lists here, except that waiting links are told at
 * once. Sizes and areas are in pixels from the lower left, and are converted where SDL counts
 * otherwise.
 */
#include "engine/platform/Device.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "engine/platform/Shared.h"

namespace {

// Without a screen there is still something to choose from.
const std::vector<Resolution> usualResolutions = {{2400, 1080}, {1920, 1080}, {1280, 720}, {1024, 768}, {800, 600}};

// SDL answers with a negative number on failure; the first display stands in, so callers need no
// check of their own.
int displayIndex() { return std::max(0, SDL_GetWindowDisplayIndex(platform.window)); }

// Anything else could name a file or a program on the player's machine.
bool isWebAddress(std::string_view address) {
    constexpr std::string_view schemes[] = {"https://", "http://", "market://"};  // the last leads to a store
    const auto isScheme = [&](std::string_view scheme) { return address.starts_with(scheme); };
    // The scheme must match letter for letter, so one in capitals is refused. The second test
    // covers the whole address: a space, tab or line break anywhere in it refuses it.
    return std::ranges::any_of(schemes, isScheme) &&
           std::ranges::all_of(address, [](char letter) { return letter > ' ' && letter != 127; });
}

struct Locale {
    std::string language = "en", region;
};

Locale preferredLocale() {
    Locale locale;
    if (!platform.window) return locale;
    // SDL sorts the list by preference and ends it with an entry without a language. Only the
    // first entry is read, and an empty list leaves "en". The strings belong to the list, so they
    // are copied before it is freed.
    if (SDL_Locale* preferred = SDL_GetPreferredLocales()) {
        if (preferred->language) locale.language = preferred->language;
        if (preferred->country) locale.region = preferred->country;
        SDL_free(preferred);
    }
    return locale;
}

}  // namespace

namespace Device {

int width() { return platform.width; }
int height() { return platform.height; }

Rect safeArea() {
    const Rect screen{0.0f, 0.0f, static_cast<float>(platform.width), static_cast<float>(platform.height)};
    return platform.options.safeArea.value_or(screen);
}

float density() {
    // A density from the options wins over the display's own. Without a window the option is
    // returned even if it is 0, which stands for unknown.
    if (platform.options.density > 0.0f || !platform.window) return platform.options.density;
    float dotsPerInch = 0.0f;
    return SDL_GetDisplayDPI(displayIndex(), &dotsPerInch, nullptr, nullptr) == 0 ? dotsPerInch : 0.0f;
}

std::vector<Resolution> resolutions() {
    if (!platform.window) return usualResolutions;
    std::vector<Resolution> found;
    const int display = displayIndex();
    // A failure gives a negative count, so the list stays empty. SDL sorts modes from the widest
    // down, and the result keeps that order: 1920x1080 at 60 and at 144 hertz becomes one entry.
    for (int index = 0; index < SDL_GetNumDisplayModes(display); ++index) {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(display, index, &mode) != 0) continue;
        const Resolution size{mode.w, mode.h};  // which comes with several refresh rates
        if (std::ranges::find(found, size) == found.end()) found.push_back(size);
    }
    return found;
}

void setResolution(int width, int height, bool fullScreen) {
    if (!platform.window) return Window::resize(width, height);
    if (!fullScreen) {
        // Full screen is left first, because the size is meant for the window as it stands on the
        // desktop.
        SDL_SetWindowFullscreen(platform.window, 0);
        SDL_SetWindowSize(platform.window, width, height);
        return;
    }
    SDL_DisplayMode desktop;
    const int display = displayIndex();
    // The desktop's own size needs no change of the display's mode, so a borderless window over
    // the whole screen does.
    if (SDL_GetDesktopDisplayMode(display, &desktop) == 0 && desktop.w == width && desktop.h == height) {
        SDL_SetWindowFullscreen(platform.window, SDL_WINDOW_FULLSCREEN_DESKTOP);
        return;
    }
    // Format and refresh rate stay 0, which lets SDL take the desktop's.
    SDL_DisplayMode wanted{}, closest;
    wanted.w = width;
    wanted.h = height;
    // SDL looks for a mode at least as large as the wanted one. If there is none, the window keeps
    // the mode it had, and full screen is tried with that.
    if (SDL_GetClosestDisplayMode(display, &wanted, &closest)) SDL_SetWindowDisplayMode(platform.window, &closest);
    if (SDL_SetWindowFullscreen(platform.window, SDL_WINDOW_FULLSCREEN) != 0)
        logWarning("the screen cannot show {}x{}: {}", width, height, SDL_GetError());
}

// The flag for a full screen of the desktop's size contains this bit too, so both kinds count.
bool isFullScreen() { return platform.window && (SDL_GetWindowFlags(platform.window) & SDL_WINDOW_FULLSCREEN) != 0; }

void setVerticalSync(int framesPerImage) {
    platform.framesPerImage = framesPerImage;
    // The number is kept in any case, but a game that runs as fast as it can is never made to wait
    // for the screen.
    if (platform.window && !platform.options.asFastAsItCan) SDL_GL_SetSwapInterval(framesPerImage);
}

void setTargetFrameRate(int framesPerSecond) { platform.targetFrameRate = framesPerSecond; }
int targetFrameRate() { return platform.targetFrameRate; }

void setMaySleep(bool maySleep) {
    if (!platform.window) return;
    if (maySleep)
        SDL_EnableScreenSaver();
    else
        SDL_DisableScreenSaver();
}

void setPointer(std::span<const uint8_t> pixels, int width, int height) {
    if (!platform.window) return;
    SDL_Cursor* pointer = SDL_GetDefaultCursor();
    if (!pixels.empty()) {
        // The surface only borrows the pixels, so they must hold `width * 4` bytes for each row,
        // without gaps. The cursor gets its own copy, and the surface can go at once.
        SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(pixels.data()), width, height,
                                                                  32, width * 4, SDL_PIXELFORMAT_RGBA32);
        pointer = SDL_CreateColorCursor(picture, 0, 0);  // SDL frees it when the window's system ends
        SDL_FreeSurface(picture);
    }
    // If no cursor could be made, `pointer` is null, and SDL just redraws the one it has.
    SDL_SetCursor(pointer);
}

void startTyping(Rect field, Keyboard keyboard) {
    // Told even without a window, so that typed text finds a listener in tests.
    Input::setTyping(true);
    if (!platform.window) return;
    // SDL itself knows one kind of keyboard. The activity that opens it on a phone asks for this hint.
    constexpr const char* kinds[] = {"text", "email", "digits", "password"};
    // The keyboard's value is the index, so `kinds` must keep the order of the enum.
    SDL_SetHint("GAME_KEYBOARD", kinds[static_cast<size_t>(keyboard)]);
    int windowWidth = platform.width, windowHeight = platform.height;
    SDL_GetWindowSize(platform.window, &windowWidth, &windowHeight);
    // SDL wants the area in the window's units from the upper left, which can be coarser than
    // pixels. With a window of 800x600 units and 1200 pixels in height, a field at y 100 that is
    // 40 high gets the top 600 - 140 * 0.5 = 530 and the height 20.
    const Vec2 scale(static_cast<float>(windowWidth) / static_cast<float>(platform.width),
                     static_cast<float>(windowHeight) / static_cast<float>(platform.height));
    const SDL_Rect area{static_cast<int>(field.x * scale.x),
                        windowHeight - static_cast<int>((field.y + field.height) * scale.y),
                        static_cast<int>(field.width * scale.x), static_cast<int>(field.height * scale.y)};
    SDL_SetTextInputRect(&area);
    // When a field only moves, typing is already active and goes on undisturbed with the new area.
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

void stopTyping() {
    Input::setTyping(false);
    if (platform.window) SDL_StopTextInput();
}

std::string clipboard() {
    if (!platform.window) return platform.clipboard;
    char* text = SDL_GetClipboardText();
    // SDL leaves its text to the caller to free, so it is copied first.
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void setClipboard(const std::string& text) {
    platform.clipboard = text;
    if (platform.window) SDL_SetClipboardText(text.c_str());
}

void openLink(std::string_view address) {
    const std::string_view place = address.substr(0, address.find('?'));  // what follows may tell who plays
    // Checked before the window, so a test meets the same refusal as a player.
    if (!isWebAddress(address)) return logWarning("'{}' is no web address and is not opened", place);
    if (!platform.window) return logInfo("link: {}", address);  // for tests: nobody plays
    if (SDL_OpenURL(std::string(address).c_str()) != 0) logWarning("cannot open {}: {}", place, SDL_GetError());
}

std::string language() { return preferredLocale().language; }
std::string region() { return preferredLocale().region; }

std::string title() { return platform.options.title; }
std::string version() { return platform.options.version; }
void quit() { platform.isQuitting = true; }

void onFocusChanged(std::function<void(bool hasFocus)> listener) {
    platform.focusListeners.push_back(std::move(listener));
}
void onQuit(std::function<void()> listener) { platform.quitListeners.push_back(std::move(listener)); }

void onLink(std::function<void(const std::string& address)> listener) {
    platform.linkListeners.push_back(listener);
    // The list is emptied before the listener is called, so a later listener doesn't hear the same
    // links again, and a link that arrives during these calls doesn't disturb the loop.
    for (const std::string& address : std::exchange(platform.unheardLinks, {})) listener(address);
}

std::filesystem::path programFolder() {
    char* folder = SDL_GetBasePath();
    // Without an answer from SDL, the working folder is taken.
    const std::filesystem::path path = folder ? folder : ".";
    SDL_free(folder);
    return path;
}

std::filesystem::path playerFolder(const std::string& gameName) {
    // SDL also creates the folder if it isn't there yet. The path is empty on failure.
    char* folder = SDL_GetPrefPath(nullptr, gameName.c_str());
    const std::filesystem::path path = folder ? folder : "";
    SDL_free(folder);
    return path;
}

}  // namespace Device
