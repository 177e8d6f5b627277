// What Device and Window both hold. Nobody else includes this.
#pragma once

#include <SDL.h>
#include <functional>
#include <vector>

#include "engine/platform/Window.h"

struct Platform {
    WindowOptions options;
    SDL_Window* window = nullptr;  // only for Display::Window
    SDL_GLContext context = nullptr;
    int width = 0, height = 0;  // in pixels

    int targetFrameRate = 60;
    int framesPerImage = 1;
    bool hasFocus = true;
    bool needsPicture = true;
    bool isQuitting = false;
    std::vector<std::function<void(bool)>> focusListeners;
    std::vector<std::function<void()>> quitListeners;
    std::vector<std::function<void(const std::string&)>> linkListeners;
    std::vector<std::string> unheardLinks;
    std::string clipboard;  // without a window
};

extern Platform platform;
