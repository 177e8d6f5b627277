// The engine as a whole: starts its rooms, runs frames, and ends them.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>

enum class Display { Window, Offscreen, Headless };

struct EngineOptions {
    Display display = Display::Headless;
    int width = 1365, height = 768;
    float density = 0.0f;  // dots per inch; 0: what the device says
    std::optional<uint64_t> seed;
    std::filesystem::path contentFolder;
    std::filesystem::path dataFolder;  // preferences and files; empty: kept in memory only
    std::filesystem::path touches;     // a list to play back
    bool fixedStep = false;            // every frame is exactly 1/60 s, as fast as it can
};

class Engine {
public:
    explicit Engine(const EngineOptions& options);  // throws with a message for the player if it cannot start
    ~Engine();                                      // leaves every room as it was: the next one starts from nothing
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    bool runFrame();  // false once the player or the game wants to quit
    bool capture(const std::filesystem::path& pngFile) const;
};
