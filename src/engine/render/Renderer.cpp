/*
 * Keeps one shared state and turns the awake cameras into pictures in two steps: prepare gathers a
 * shot for each on the CPU, then draw sends the shots to the device. drawFrame compares the
 * gathered frame with the one shown last and draws only if they differ or the caller insists. What
 * needs a device lives in a Studio, which a successful start makes and stop drops. While there is
 * none, drawFrame still gathers and compares, and the device calls are left out.
 */
#include "engine/render/Renderer.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/DeviceTexture.h"
#include "engine/render/DrawList.h"
#include "engine/render/HiddenScreen.h"
#include "engine/render/LookChanges.h"
#include "engine/render/Material.h"
#include "engine/render/MeshOnDevice.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Painter.h"
#include "engine/render/Shader.h"
#include "engine/render/ShadowMap.h"
#include "engine/render/Shot.h"
#include "engine/scene/SceneObject.h"

namespace {

// Made after DeviceHandle::deviceStarted and destroyed before deviceStopped, so that its handles
// come and go while there is a device.
struct Studio {  // all that needs a device
    Painter painter;
    ShadowMap shadows;
    HiddenScreen hidden;
    DeviceHandle targetDepth;  // of the target drawn last: they need none afterwards
    int targetWidth = 0, targetHeight = 0;
    bool hasWindow = true;
};

// All that the cameras will draw.
struct Frame {
    // Entries from shotCount on are left over from earlier frames and must not be read.
    std::vector<Shot> shots;  // there may be more than cameras: their memory is used again
    size_t shotCount = 0;
    int width = 0, height = 0;
    uint64_t changes = 0;  // of what the shots only name

    bool operator==(const Frame& other) const {
        return changes == other.changes && width == other.width && height == other.height &&
               std::ranges::equal(std::span(shots).first(shotCount), std::span(other.shots).first(other.shotCount));
    }
};

struct State {
    std::unique_ptr<Studio> studio;
    Frame frame, shown;
    // Kept apart from frame, so that a camera drawn on demand does not disturb the comparison in
    // drawFrame.
    Shot single;  // of a camera that draws when it is told to
    int width = 1365, height = 768;
    int quality = 3;
    Renderer::FrameCounts counts;
};
State state;

void reportDeviceError(GLenum, GLenum kind, GLuint, GLenum, GLsizei length, const GLchar* text, const void*) {
    if (kind == GL_DEBUG_TYPE_ERROR)
        logError("graphics device: {}", std::string_view(text, static_cast<size_t>(length)));
}

void bindTarget(Studio& studio, DeviceTexture& target) {
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer());
    const int width = target.width(), height = target.height();
    // One depth buffer serves the targets in turn. Two targets of 512 x 512 in a row share it; one
    // of 256 x 256 after them gets a new one.
    if (!studio.targetDepth || width != studio.targetWidth || height != studio.targetHeight) {
        studio.targetDepth = DeviceHandle(DeviceHandle::Kind::Renderbuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, studio.targetDepth.get());
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
        studio.targetWidth = width;
        studio.targetHeight = height;
    }
    // Attached on every call, not just when the buffer is new: this framebuffer may last have been
    // used with an earlier buffer, or with none.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, studio.targetDepth.get());
}

void clear(const Shot& shot) {
    // A target's depth is cleared even for CameraClear::Nothing, because the shared buffer may
    // hold the depths of another target. On the screen, Nothing keeps both colours and depths of
    // the cameras before.
    GLbitfield parts = shot.target || shot.clear != CameraClear::Nothing ? GL_DEPTH_BUFFER_BIT : 0;
    if (shot.clear == CameraClear::Color) parts |= GL_COLOR_BUFFER_BIT;
    const Color& color = shot.background;
    glClearColor(color.r, color.g, color.b, color.a);
    // glClear obeys the write masks, so masks left off by earlier drawing would keep old colours
    // or depths.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glClear(parts);
}

void draw(Studio& studio, const Shot& shot, bool intoHidden) {
    // The shadow comes first: it binds a framebuffer and a viewport of its own, which are replaced
    // below.
    if (shot.toSunsDevice) studio.shadows.draw(shot.throwers, studio.painter, *shot.toSunsDevice, state.quality);
    if (shot.target) {
        auto& target = static_cast<DeviceTexture&>(*shot.target);
        bindTarget(studio, target);
        glViewport(0, 0, target.width(), target.height());
    } else {
        if (intoHidden)
            studio.hidden.bind(state.width, state.height);
        else
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, state.width, state.height);
    }
    clear(shot);
    studio.painter.draw(shot.things, shot.values);
}

void prepare(Frame& frame) {
    Drawables::instance().refresh();
    frame.shotCount = 0;
    for (const Camera* camera : Camera::inOrder()) {
        if (!camera->isAwake()) continue;
        // Grows only when more cameras are awake than ever before in this frame; otherwise an old
        // shot is filled again and keeps its memory.
        if (frame.shotCount == frame.shots.size()) frame.shots.emplace_back();
        frame.shots[frame.shotCount++].prepare(*camera, state.quality);
    }
    // The size is part of the comparison, so a resized screen is drawn again even if the shots are
    // equal.
    frame.width = state.width;
    frame.height = state.height;
    // Both only grow, so that their sum stays the same only if both do.
    frame.changes = Drawables::instance().cornersVersion() + LookChanges::count;
}

void draw(Studio& studio, const Frame& frame, bool intoHidden) {
    for (const Shot& shot : std::span(frame.shots).first(frame.shotCount)) draw(studio, shot, intoHidden);
}

bool startStudio(bool hasWindow) {
    // Desktop GL is refused whatever its version. epoxy_gl_version gives ten times the major
    // version plus the minor one: 3.0 is 30 and passes, 2.0 is 20 and fails.
    if (epoxy_is_desktop_gl() || epoxy_gl_version() < 30) {
        logError("this device has no OpenGL ES 3.0 but '{}'", reinterpret_cast<const char*>(glGetString(GL_VERSION)));
        return false;
    }
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        glDebugMessageCallbackKHR(reportDeviceError, nullptr);
        // Synchronous messages arrive within the call that caused them, so a breakpoint in the
        // callback shows the culprit.
        glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS_KHR);
    }
    DeviceHandle::deviceStarted();
    state.studio = std::make_unique<Studio>();
    state.studio->hasWindow = hasWindow;
    return true;
}

}  // namespace

bool Renderer::start() { return startStudio(true); }

bool Renderer::startWithoutWindow() {
    // startStudio needs a current context, hence the order. The context is dropped whichever of
    // the two steps fails.
    if (makeHiddenContext() && startStudio(false)) return true;
    dropHiddenContext();
    return false;
}

// The studio and the shots go first, while the context still exists, and the hidden context goes
// only after deviceStopped. Screen size and quality stay for a later start.
void Renderer::stop() {
    state.studio.reset();
    state.frame = state.shown = {};
    state.single = {};
    state.counts = {};
    DeviceHandle::deviceStopped();
    dropHiddenContext();
    Shader::forgetAll();
    Material::forgetAll();
}

bool Renderer::hasDevice() { return state.studio != nullptr; }

void Renderer::prepareShaders() {
    if (!state.studio) return;
    for (const std::shared_ptr<const Shader>& shader : Shader::all()) Painter::prepare(*shader);
}

void Renderer::prepareModels(const SceneObject& object) {
    if (!state.studio) return;
    for (const MeshRenderer* renderer : object.getAllBelow<MeshRenderer>(Search::InactiveToo))
        if (renderer->mesh && renderer->material && Drawables::isLarge(*renderer->mesh, *renderer->material))
            MeshOnDevice::of(*renderer->mesh);
}

void Renderer::letGo(Texture& picture) { static_cast<DeviceTexture&>(picture).letGo(); }

void Renderer::setScreenSize(int width, int height) {
    // At least 1 each, because the height is a divisor when a view's pixelSize is worked out.
    state.width = std::max(width, 1);
    state.height = std::max(height, 1);
}
int Renderer::screenWidth() { return state.width; }
int Renderer::screenHeight() { return state.height; }

void Renderer::setQuality(int level) { state.quality = std::clamp(level, 0, 3); }
int Renderer::quality() { return state.quality; }

// Without a device it still returns true for a changed frame. The counts are reset before the
// comparison, so they are zero after false.
bool Renderer::drawFrame(bool evenIfNothingChanged) {
    if (state.studio) DeviceTexture::sendFinished();
    prepare(state.frame);
    state.counts = {};
    if (state.frame == state.shown && !evenIfNothingChanged) return false;
    if (state.studio) {
        state.studio->painter.counts = {};
        ::draw(*state.studio, state.frame, !state.studio->hasWindow);
        state.counts = state.studio->painter.counts;
    }
    // Swapped, not copied: shown becomes what was just drawn, and the older frame's memory serves
    // the next prepare.
    std::swap(state.frame, state.shown);
    return true;
}

void Renderer::draw(const Camera& camera) {
    if (!state.studio) return;
    Drawables::instance().refresh();
    state.single.prepare(camera, state.quality);
    ::draw(*state.studio, state.single, !state.studio->hasWindow);
    // Shots refer to a target by pointer, which stays the same when its content changes; only this
    // count makes the next drawFrame notice.
    ++LookChanges::count;  // of its target
}

// Gathers into frame but leaves shown alone, so that the next drawFrame still compares with what
// was shown.
Image Renderer::capture() {
    if (!state.studio) return {};
    // What a window shows cannot be read back on every device, so the same scene is drawn again.
    prepare(state.frame);
    ::draw(*state.studio, state.frame, true);
    return state.studio->hidden.read();
}

const Renderer::FrameCounts& Renderer::counts() { return state.counts; }
