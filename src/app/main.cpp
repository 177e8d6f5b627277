#include <cmath>
#include <cstdio>
#include <fmt/format.h>
#include <span>
#include <stdexcept>

#include "app/CommandLine.h"
#include "app/ContentCheck.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "frontend/GameStart.h"
#include "service/backend/ServiceSettings.h"
#include "service/screens/ServiceClasses.h"

namespace {

constexpr int firstScene = 0;  // the games service; it begins the game itself

// Without a screen, the game plays on a phone, where it belongs.
float densityOfPhone(const EngineOptions& engine) {
    constexpr float inches = 6.5f;
    return std::hypot(static_cast<float>(engine.width), static_cast<float>(engine.height)) / inches;
}

int play(const CommandLine& line) {
    Engine engine(line.engine);
    Scene::load(firstScene);
    for (int frame = 1; engine.runFrame() && frame != line.frames;) ++frame;
    if (!line.capture.empty() && !engine.capture(line.capture))
        throw std::runtime_error(fmt::format("{} cannot be written", line.capture.string()));
    return 0;
}

int start(std::span<const char* const> words) {
    CommandLine line = CommandLine::read(words);
    if (line.asksForHelp) {
        fmt::print("{}", CommandLine::help());
        return 0;
    }
    line.engine.title = "Bruntkeep";
    line.engine.narrowest = 4.0f / 3.0f;  // the screens need as much
    line.engine.version = GAME_VERSION;
    line.engine.contentFolder = Device::programFolder() / "content";
    ServiceSettings::useFile(line.service);
    connectGame();
    registerServiceClasses();
    if (line.checksContent) return checkContent(line.engine) ? 0 : 1;
    if (line.engine.density == 0.0f && line.engine.display != Display::Window)
        line.engine.density = densityOfPhone(line.engine);
    // Without a window it is a test or a trial, which must not touch what the player has reached.
    if (line.engine.dataFolder.empty() && line.engine.display == Display::Window)
        line.engine.dataFolder = Device::playerFolder("bruntkeep");
    return play(line);
}

}  // namespace

int main(int count, char** words) {
    try {
        return start({words + 1, words + count});
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
