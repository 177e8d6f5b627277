// What the game was told when it was started.
#pragma once

#include <filesystem>
#include <span>
#include <string>

#include "engine/frame/Engine.h"

struct CommandLine {
    EngineOptions engine;
    int frames = 0;                 // ends after so many; 0: when the player quits
    std::filesystem::path capture;  // a picture of the last frame goes here
    std::filesystem::path service;  // settings of the games service; empty: the game's own
    bool checksContent = false;
    bool asksForHelp = false;

    // Throws with a helpful line for options and values that make no sense.
    static CommandLine read(std::span<const char* const> words);
    static std::string help();
};
