// The engine as a whole: starts its rooms, runs frames, and ends them.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/math/Math.h"
#include "engine/platform/TouchList.h"
#include "engine/platform/Window.h"

struct EngineOptions {
    Display display = Display::Headless;
    int width = 1365, height = 768;
    float narrowest = 0.0f;             // width to height that the player can pull the window to; 0: any
    float density = 0.0f;               // dots per inch; 0: what the device says
    std::optional<Rect> safeArea = {};  // in pixels from the lower left; none: what the device says
    uint64_t seed = 1;                  // the same seed plays the same game
    std::filesystem::path contentFolder = "content";
    std::filesystem::path dataFolder = {};  // preferences and files; empty: kept in memory only
    std::filesystem::path touches = {};     // a list to play back
    std::filesystem::path recording = {};   // of all that is heard; empty: the speakers play it, if there is a window
    std::string link = {};                  // by which the system started the game
    bool fixedStep = false;                 // every frame is exactly 1/60 s, as fast as it can
    std::string title = {};
    std::string version = {};
};

class Engine {
public:
    explicit Engine(const EngineOptions& options);  // throws with a message for the player if it cannot start
    ~Engine();                                      // leaves every room as it was: the next one starts from nothing
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    bool runFrame();  // false once the player or the game wants to quit
    bool capture(const std::filesystem::path& pngFile) const;

private:
    static void startDrawing(Display display);
    double secondsSinceLastFrame();
    void hearSystem();

    bool hasWindow;
    bool fixedStep;
    TouchList touches;
    std::chrono::steady_clock::time_point lastFrame = std::chrono::steady_clock::now();
};
