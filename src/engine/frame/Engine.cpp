#include "engine/frame/Engine.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <malloc.h>
#include <stdexcept>
#include <utility>

#include "engine/animation/AnimationController.h"
#include "engine/audio/Audio.h"
#include "engine/frame/EngineClasses.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/models/ModelReader.h"
#include "engine/net/Http.h"
#include "engine/particles/EmitterKind.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Device.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Resources.h"
#include "engine/routines/Later.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/storage/Preferences.h"
#include "engine/time/Time.h"
#include "engine/tweens/Tween.h"

namespace {

constexpr double fixedSeconds = 1.0 / 60.0;

bool isRunning = false;

// The process can end in the middle of a frame, as when the display goes away. Nobody could take a standing scene apart
// then, with half of what it needs gone already: the game saves and leaves at once.
void leaveInTheMiddle() {
    if (!isRunning) return;
    Preferences::flush();
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);
}

// Once a large picture was freed, glibc would keep the memory of all that come after it.
void giveBackLargeMemory() {
#ifdef M_MMAP_THRESHOLD
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
#endif
}

}  // namespace

bool Engine::runFrame() {
    Time::advance(secondsSinceLastFrame());
    hearSystem();
    if (fixedStep) {
        finishBackgroundWork();
        waitForWeb(fixedSeconds);
    }
    runMainThreadCalls();

    Scene::step();  // the game's driver first, then parents before children, then as created
    stepRoutines();
    runLateCalls();
    stepTweens();
    Physics::step();

    Scene::removeDead();
    Scene::loadPending();

    Audio::step();
    // Without a window nobody looks until capture() draws a picture.
    const bool isNew = hasWindow && Renderer::drawFrame(Window::needsPicture());
    Window::show(isNew);
    return !Window::isQuitting();
}

Engine::Engine(const EngineOptions& options)
    : hasWindow(options.display == Display::Window),
      fixedStep(options.fixedStep),
      touches(options.touches.empty() ? TouchList() : TouchList(options.touches)) {
    giveBackLargeMemory();
    registerEngineClasses();
    Resources::setFolder(options.contentFolder);
    Random::seed(options.seed);
    if (options.dataFolder.empty())
        Preferences::openInMemory();
    else
        Preferences::open(options.dataFolder);
    Window::open({.display = options.display,
                  .title = options.title,
                  .version = options.version,
                  .width = options.width,
                  .height = options.height,
                  .density = options.density,
                  .safeArea = options.safeArea,
                  .asFastAsItCan = options.fixedStep,
                  .narrowest = options.narrowest,
                  .link = options.link});
    startDrawing(options.display);
    if (!options.recording.empty())
        Audio::record(options.recording);
    else if (hasWindow)
        Audio::open();

    Scene::reset();
    forgetRoutines();  // both exist now, and so would go after this:
    [[maybe_unused]] static const int once = std::atexit(leaveInTheMiddle);
    isRunning = true;
}

Engine::~Engine() {
    isRunning = false;
    Window::announceQuit();
    Preferences::flush();

    Scene::reset();
    forgetRoutines();
    stopWeb();  // nobody waits for the net any more
    forgetLateCalls();
    forgetTweens();
    Physics::reset();
    Template::forgetAll();
    AnimationController::forgetAll();
    EmitterKind::forgetAll();
    ModelReader::forgetPaints();
    Resources::keepAll(false);
    Audio::close();
    Renderer::stop();
    Window::close();
    Preferences::openInMemory();
    Input::reset();
    Time::reset();
}

bool Engine::capture(const std::filesystem::path& pngFile) const { return writePng(pngFile, Renderer::capture()); }

void Engine::startDrawing(Display display) {
    Renderer::setQuality(3);
    Renderer::setScreenSize(Device::width(), Device::height());
    if (display == Display::Headless) return;
    if (display == Display::Window ? Renderer::start() : Renderer::startWithoutWindow()) return;
    Window::close();
    throw std::runtime_error("The game needs a newer graphics driver: this one knows no OpenGL ES 3.0.");
}

double Engine::secondsSinceLastFrame() {
    constexpr double longest = 1.0 / 3.0;  // after a stall the game goes on where it was
    const auto now = std::chrono::steady_clock::now();
    const std::chrono::duration<double> passed = now - std::exchange(lastFrame, now);
    return fixedStep ? fixedSeconds : std::min(passed.count(), longest);
}

void Engine::hearSystem() {
    const bool hadFocus = Window::hasFocus();
    Window::handleEvents();
    touches.play(Time::frame());
    if (hadFocus && !Window::hasFocus()) Preferences::flush();  // a phone may end the game without another word
    Input::beginFrame();
    Renderer::setScreenSize(Device::width(), Device::height());
}
