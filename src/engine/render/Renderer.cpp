#include "engine/render/Renderer.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <memory>
#include <optional>

#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/DeviceTexture.h"
#include "engine/render/DrawList.h"
#include "engine/render/HiddenScreen.h"
#include "engine/render/Material.h"
#include "engine/render/MeshOnDevice.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Painter.h"
#include "engine/render/Shader.h"
#include "engine/render/ShadowMap.h"
#include "engine/scene/SceneObject.h"

namespace {

struct Studio {  // all that needs a device
    Painter painter;
    ShadowMap shadows;
    HiddenScreen hidden;
    DeviceHandle targetDepth;  // of the target drawn last: they need none afterwards
    int targetWidth = 0, targetHeight = 0;
    bool hasWindow = true;
};

struct State {
    std::unique_ptr<Studio> studio;
    DrawList list;
    int width = 1365, height = 768;
    int quality = 3;
    Renderer::FrameCounts counts;
};
State state;

void reportDeviceError(GLenum, GLenum kind, GLuint, GLenum, GLsizei length, const GLchar* text, const void*) {
    if (kind == GL_DEBUG_TYPE_ERROR)
        logError("graphics device: {}", std::string_view(text, static_cast<size_t>(length)));
}

View viewOf(const Camera& camera) {
    const Quat rotation = camera.object().rotation();
    View view;
    view.eye = camera.object().position();
    view.right = rotation * Vec3(1, 0, 0);
    view.up = rotation * Vec3(0, 1, 0);
    view.forward = rotation * Vec3(0, 0, 1);
    view.toDevice = camera.projection() * camera.view();
    const float height = static_cast<float>(camera.target ? camera.target->height() : state.height);
    view.pixelSize = 2.0f / (camera.projection()[1][1] * height);
    view.layers = camera.layers;
    view.isFlat = camera.orthographic;
    return view;
}

void bindTarget(Studio& studio, DeviceTexture& target) {
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer());
    const int width = target.width(), height = target.height();
    if (!studio.targetDepth || width != studio.targetWidth || height != studio.targetHeight) {
        studio.targetDepth = DeviceHandle(DeviceHandle::Kind::Renderbuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, studio.targetDepth.get());
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
        studio.targetWidth = width;
        studio.targetHeight = height;
    }
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, studio.targetDepth.get());
}

void clear(const Camera& camera) {
    GLbitfield parts = camera.target || camera.clear != CameraClear::Nothing ? GL_DEPTH_BUFFER_BIT : 0;
    if (camera.clear == CameraClear::Color) parts |= GL_COLOR_BUFFER_BIT;
    const Color& color = camera.background;
    glClearColor(color.r, color.g, color.b, color.a);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glClear(parts);
}

// After a refresh of the drawables.
void drawCamera(Studio& studio, const Camera& camera, bool intoHidden) {
    View view = viewOf(camera);
    ViewValues values(view, state.quality);
    view.lamps = values.lamps();
    studio.shadows.draw(state.list, studio.painter, view, values, state.quality);
    state.list.prepare(view);

    if (camera.target) {
        auto& target = static_cast<DeviceTexture&>(*camera.target);
        bindTarget(studio, target);
        glViewport(0, 0, target.width(), target.height());
    } else {
        if (intoHidden)
            studio.hidden.bind(state.width, state.height);
        else
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, state.width, state.height);
    }
    clear(camera);
    studio.painter.draw(state.list, values);
}

void drawCameras(Studio& studio, bool intoHidden) {
    Drawables::instance().refresh();
    for (const Camera* camera : Camera::inOrder())
        if (camera->isAwake()) drawCamera(studio, *camera, intoHidden);
}

void prepareCameras() {
    Drawables::instance().refresh();
    for (const Camera* camera : Camera::inOrder()) {
        if (!camera->isAwake()) continue;
        const View view = viewOf(*camera);
        if (const std::optional<View> shadow = shadowView(view, state.quality)) state.list.prepare(*shadow);
        state.list.prepare(view);
    }
}

bool startStudio(bool hasWindow) {
    if (epoxy_is_desktop_gl() || epoxy_gl_version() < 30) {
        logError("this device has no OpenGL ES 3.0 but '{}'", reinterpret_cast<const char*>(glGetString(GL_VERSION)));
        return false;
    }
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        glDebugMessageCallbackKHR(reportDeviceError, nullptr);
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
    if (makeHiddenContext() && startStudio(false)) return true;
    dropHiddenContext();
    return false;
}

void Renderer::stop() {
    state.studio.reset();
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

void Renderer::setScreenSize(int width, int height) {
    state.width = std::max(width, 1);
    state.height = std::max(height, 1);
}
int Renderer::screenWidth() { return state.width; }
int Renderer::screenHeight() { return state.height; }

void Renderer::setQuality(int level) { state.quality = std::clamp(level, 0, 3); }
int Renderer::quality() { return state.quality; }

void Renderer::drawFrame() {
    if (!state.studio) return prepareCameras();
    DeviceTexture::sendFinished();
    state.studio->painter.counts = {};
    drawCameras(*state.studio, !state.studio->hasWindow);
    state.counts = state.studio->painter.counts;
}

void Renderer::draw(const Camera& camera) {
    if (!state.studio) return;
    Drawables::instance().refresh();
    drawCamera(*state.studio, camera, !state.studio->hasWindow);
}

Image Renderer::capture() {
    if (!state.studio) return {};
    // What a window shows cannot be read back on every device, so the same scene is drawn again.
    drawCameras(*state.studio, true);
    return state.studio->hidden.read();
}

const Renderer::FrameCounts& Renderer::counts() { return state.counts; }
