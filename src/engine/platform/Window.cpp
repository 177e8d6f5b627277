/*
 * Runs the SDL window: turns system events into calls on Input, Window and Device, shows finished
 * images and paces the frames. The functions share `platform` and the table of fingers, which
 * open() resets, so it comes before the rest. In each frame handleEvents() sorts what SDL has
 * queued through handle() to the small handlers, and show() swaps and then waits. Without a window
 * the same functions work on the stored size alone, and no events are read.
 */
#include "engine/platform/Window.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <fmt/format.h>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/platform/Shared.h"

// open() and close() both replace it as a whole, so listeners registered before either call are
// gone after it.
Platform platform;

namespace {

using Clock = std::chrono::steady_clock;
// When the next image may appear; show() moves it on by one frame at a time.
Clock::time_point nextFrameDue;

// The device numbers its fingers as it likes; the game counts them from 0. The mouse is one of them.
constexpr SDL_FingerID mouseFinger = -1, noFinger = -2;
// Indexed by the game's finger number. It has to be filled with noFinger before use, as open()
// does: a zeroed entry would pass for a finger whose id is 0.
std::array<SDL_FingerID, 10> fingers;

// Closes before it throws, so a half-made window does not outlive a failed open(). The message is
// built before the call, so closing cannot change the SDL_GetError() text in it.
[[noreturn]] void fail(const std::string& messageForPlayer) {
    Window::close();
    throw std::runtime_error(messageForPlayer);
}

// SDL chooses the pixel format along with the window, so the attributes come first. A failed try
// leaves neither window nor context behind, which lets open() call this again with fewer samples.
bool makeWindow(int samplesPerPixel) {
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samplesPerPixel > 0 ? 1 : 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samplesPerPixel);
    platform.window =
        SDL_CreateWindow(platform.options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, platform.width,
                         platform.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!platform.window) return false;
    platform.context = SDL_GL_CreateContext(platform.window);
    // The pointer is emptied too, or close() would destroy the same window a second time.
    if (!platform.context) SDL_DestroyWindow(std::exchange(platform.window, nullptr));
    return platform.context != nullptr;
}

// Rounds up, so that the result is not narrower than the ratio allows: a height of 768 at 1.33 is
// 1021.44 and gives 1022. A ratio of 0 gives 0, which is no limit.
int leastWidth(int height) {
    return static_cast<int>(std::ceil(static_cast<float>(height) * platform.options.narrowest));
}

// The size kept in `platform` is in pixels, while the minimum is in window units; the two differ
// on dense screens, hence the two queries.
void measure() {
    SDL_GL_GetDrawableSize(platform.window, &platform.width, &platform.height);
    int width = 0, height = 0;
    SDL_GetWindowSize(platform.window, &width, &height);
    SDL_SetWindowMinimumSize(platform.window, std::max(leastWidth(height), 1), 1);  // widens one that is too narrow
}

// Window coordinates count from the upper left, on some screens in units of several pixels.
Vec2 toPixels(float x, float y) {
    // In a window of 800 x 600 units with 1600 x 1200 pixels, the point (200, 150) becomes (400,
    // 900).
    int width = 1, height = 1;
    SDL_GetWindowSize(platform.window, &width, &height);
    return {x * static_cast<float>(platform.width) / static_cast<float>(width),
            static_cast<float>(platform.height) * (1.0f - y / static_cast<float>(height))};
}

// The slot's index is the number that Input hears. A known finger keeps its slot, a new one takes
// the first free: if 0 and 1 are down and 0 lifts, the next finger is 0 while the other stays 1.
// With all ten taken, a further one is dropped.
void reportFinger(SDL_FingerID id, Vec2 position, TouchPhase phase) {
    auto place = std::ranges::find(fingers, id);
    if (place == fingers.end()) place = std::ranges::find(fingers, noFinger);
    if (place == fingers.end()) return;
    const bool isOver = phase == TouchPhase::Ended || phase == TouchPhase::Cancelled;
    *place = isOver ? noFinger : id;
    // The index is still right after the slot was freed above, since only its content changed.
    Input::reportTouch(static_cast<int>(place - fingers.begin()), position, phase);
}

void handleFinger(const SDL_TouchFingerEvent& event, TouchPhase phase) {
    const Vec2 size{static_cast<float>(platform.width), static_cast<float>(platform.height)};
    // SDL gives finger positions as shares of the window from 0 to 1, so they are scaled by the
    // pixel size directly and don't go through toPixels().
    reportFinger(event.fingerId, Vec2(event.x, 1.0f - event.y) * size, phase);
}

void handleMouseMove(const SDL_MouseMotionEvent& event) {
    const Vec2 position = toPixels(static_cast<float>(event.x), static_cast<float>(event.y));
    Input::reportPointer(position);
    // Only a drag counts as a touch; a mouse that merely hovers would otherwise occupy a slot.
    if (event.state & SDL_BUTTON_LMASK) reportFinger(mouseFinger, position, TouchPhase::Moved);
}

void handleMouseButton(const SDL_MouseButtonEvent& event) {
    const bool isDown = event.state == SDL_PRESSED;
    const Vec2 position = toPixels(static_cast<float>(event.x), static_cast<float>(event.y));
    Input::reportPointer(position);
    if (event.button == SDL_BUTTON_LEFT)
        reportFinger(mouseFinger, position, isDown ? TouchPhase::Began : TouchPhase::Ended);
    else if (event.button == SDL_BUTTON_RIGHT)
        Input::reportRightButton(isDown);
}

// The ranges are mapped by distance, so Key must list its letters, digits and F1 to F3 without
// gaps and in SDL's order: SDLK_c is 2 after SDLK_a and gives the key 2 after Key::A. Keys that
// have no match give nothing, and handle() ignores them.
std::optional<Key> keyOf(SDL_Keycode code) {
    const auto after = [](Key first, int steps) { return static_cast<Key>(static_cast<int>(first) + steps); };
    if (code >= SDLK_a && code <= SDLK_z) return after(Key::A, code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return after(Key::Digit0, code - SDLK_0);
    if (code >= SDLK_F1 && code <= SDLK_F3) return after(Key::F1, code - SDLK_F1);
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_SPACE: return Key::Space;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_TAB: return Key::Tab;
        case SDLK_LSHIFT:
        case SDLK_RSHIFT: return Key::Shift;
        case SDLK_LCTRL:
        case SDLK_RCTRL: return Key::Control;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        case SDLK_DELETE: return Key::Delete;
        default: return std::nullopt;
    }
}

void handleWindow(const SDL_WindowEvent& event) {
    platform.needsPicture = true;  // whatever happened to it
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED: return measure();
        case SDL_WINDOWEVENT_FOCUS_LOST: return Window::changeFocus(false);
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Window::changeFocus(true);
        default: return;
    }
}

void handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT: return Device::quit();
        case SDL_WINDOWEVENT: return handleWindow(event.window);
        case SDL_FINGERDOWN: return handleFinger(event.tfinger, TouchPhase::Began);
        case SDL_FINGERMOTION: return handleFinger(event.tfinger, TouchPhase::Moved);
        case SDL_FINGERUP: return handleFinger(event.tfinger, TouchPhase::Ended);
        case SDL_MOUSEMOTION: return handleMouseMove(event.motion);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: return handleMouseButton(event.button);
        case SDL_MOUSEWHEEL: return Input::reportWheel(event.wheel.preciseY);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            if (const std::optional<Key> key = keyOf(event.key.keysym.sym)) {
                // SDL sends further key-downs while a key is held; they are reported apart, so
                // that they don't count as new presses.
                if (event.key.repeat)
                    Input::reportKeyAgain(*key);
                else
                    Input::reportKey(*key, event.type == SDL_KEYDOWN);
            }
            return;
        case SDL_TEXTINPUT: return Input::reportText(event.text.text);
        case SDL_TEXTEDITING: return Input::reportUnfinished(event.edit.text);
        case SDL_DROPFILE:  // phones hand the addresses over as if they were files
            if (std::string_view(event.drop.file).find("://") != std::string_view::npos)
                Window::openLink(event.drop.file);
            // SDL leaves this string to the receiver, link or not. openLink() gets a std::string
            // made from it, so nothing there points into the freed memory.
            return SDL_free(event.drop.file);
        default: return;
    }
}

}  // namespace

namespace Window {

void open(const WindowOptions& options) {
    platform = {};
    platform.options = options;
    platform.width = options.width;
    platform.height = options.height;
    fingers.fill(noFinger);
    nextFrameDue = Clock::now();
    // The reset above has just removed the listeners, so this link waits in unheardLinks.
    if (!options.link.empty()) openLink(options.link);
    if (options.display != Display::Window) return;

    // The hints are set before the video subsystem starts, since some are read only then.
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // the older way to a context often knows no OpenGL ES
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");   // a finger is no mouse as well
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");  // phones and tablets: battles are wide
    SDL_SetMainReady();
    // "none" stands for a failed start, so that the loop below refuses it together with the
    // drivers that show nothing.
    const char* driver = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 ? SDL_GetCurrentVideoDriver() : "none";
    for (const std::string_view blind : {"none", "offscreen", "dummy"})
        if (driver == blind) fail("There is no display to show the game on; --offscreen and --headless need none.");

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    // Tries four samples per pixel first and then none, for drivers that cannot smooth edges this
    // way. The error text is that of the second try.
    if (!makeWindow(4) && !makeWindow(0))
        fail(fmt::format("The game needs a graphics driver with OpenGL ES 3.0, and this device has none ({}).",
                         SDL_GetError()));
    SDL_StopTextInput();  // on a desktop it is on from the start
    measure();
    // The interval belongs to the current context, so this has to follow makeWindow().
    SDL_GL_SetSwapInterval(options.asFastAsItCan ? 0 : platform.framesPerImage);
}

// Goes from the context to the window to the subsystem, as each needs the next. The checks let it
// run on a half-opened platform or a second time.
void close() {
    if (platform.context) SDL_GL_DeleteContext(platform.context);
    if (platform.window) SDL_DestroyWindow(platform.window);
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    platform = {};
}

void handleEvents() {
    if (!platform.window) return;
    SDL_Event event;
    while (SDL_PollEvent(&event)) handle(event);
}

void show(bool isNew) {
    // Without a new image there is no swap, as the back buffer's content is undefined after the
    // last one.
    if (platform.window && isNew) {
        SDL_GL_SwapWindow(platform.window);
        platform.needsPicture = false;
    }
    // A new image without a target rate relies on the swap to wait. A frame that drew nothing did
    // not swap, so the clock has to hold it back or the loop would spin.
    if (platform.options.asFastAsItCan || (isNew && platform.targetFrameRate <= 0)) return;

    // A screen that holds the frames back itself is a little off the clock: to wait for both would drop frames.
    constexpr std::chrono::milliseconds tolerance(2);
    const Clock::time_point now = Clock::now();
    if (nextFrameDue - now > tolerance) std::this_thread::sleep_until(nextFrameDue);
    constexpr int calmly = 60;  // frames a second, where only the screen would limit them
    const int frameRate = platform.targetFrameRate > 0 ? platform.targetFrameRate : calmly;
    const auto frameTime = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / frameRate));
    // Counting from the due time keeps small delays from adding up; `now` stops a long one from
    // being made good by a burst. At 60 a second, with a frame due at 100 ms, being there at 101
    // makes the next due at 116.7, but being there at 150 makes it 150.
    nextFrameDue = std::max(nextFrameDue + frameTime, now);
}

void changeFocus(bool focus) {
    if (platform.hasFocus == focus) return;
    platform.hasFocus = focus;
    if (!focus) {
        // Releases may not arrive while another window has the focus, so held input is dropped
        // here, and the slots with it.
        Input::letGo();
        fingers.fill(noFinger);
    }
    // Goes through a copy, so a listener may add or remove listeners while it is called.
    for (const auto& listener : std::vector(platform.focusListeners)) listener(focus);
}

void resize(int width, int height) {
    // Here `platform` changes only later, when SDL reports the new size and measure() runs.
    // Without a window the size is set at once, under the same least width.
    if (platform.window) return SDL_SetWindowSize(platform.window, width, height);
    platform.width = std::max(width, leastWidth(height));
    platform.height = height;
}

void openLink(const std::string& address) {
    if (platform.linkListeners.empty()) return platform.unheardLinks.push_back(address);
    for (const auto& listener : std::vector(platform.linkListeners)) listener(address);
}

bool needsPicture() { return platform.needsPicture; }
bool hasFocus() { return platform.hasFocus; }
bool isQuitting() { return platform.isQuitting; }

void announceQuit() {
    // The list is emptied before the first call, so a second announcement, even from within a
    // listener, does not call them again.
    for (const auto& listener : std::exchange(platform.quitListeners, {})) listener();
}

}  // namespace Window
