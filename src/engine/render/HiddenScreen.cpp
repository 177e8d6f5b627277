/*
 * Draws frames into renderbuffers in place of a window's surface, and makes the EGL context for
 * it. The screen keeps two framebuffers of equal size: bind() leaves the multisampled one bound
 * for drawing, and read() merges it into the single-sampled one and takes the pixels from there. A
 * context must be current before either touches OpenGL; makeHiddenContext() provides one and
 * dropHiddenContext() ends it, both through the one shared record of display and context.
 */
#include "engine/render/HiddenScreen.h"

#include <algorithm>
#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include "engine/log/Log.h"
#include "engine/render/DeviceTexture.h"

namespace {

DeviceHandle makeStore(GLenum format, int samples, int width, int height) {
    DeviceHandle store(DeviceHandle::Kind::Renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, store.get());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
    return store;
}

void attach(GLenum place, const DeviceHandle& store) {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, store.get());
}

struct HiddenContext {
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
};
HiddenContext hidden;

EGLDisplay findDisplay() {
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
        return eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr);
    return eglGetDisplay(EGL_DEFAULT_DISPLAY);
}

}  // namespace

void HiddenScreen::bind(int newWidth, int newHeight) {
    // Storage is built anew only at first use or for another size, so binding the same size again
    // costs a single call.
    if (!frame || newWidth != width || newHeight != height) {
        width = newWidth;
        height = newHeight;
        GLint mostSamples = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
        // A device that offers 8 samples gets 4 here, one that offers 2 gets 2.
        const int samples = std::min(mostSamples, 4);
        frame = DeviceHandle(DeviceHandle::Kind::Framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, frame.get());
        attach(GL_COLOR_ATTACHMENT0, color = makeStore(GL_RGBA8, samples, width, height));
        attach(GL_DEPTH_ATTACHMENT, depth = makeStore(GL_DEPTH_COMPONENT24, samples, width, height));
        smoothFrame = DeviceHandle(DeviceHandle::Kind::Framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame.get());
        attach(GL_COLOR_ATTACHMENT0, smoothColor = makeStore(GL_RGBA8, 0, width, height));
    }
    glBindFramebuffer(GL_FRAMEBUFFER, frame.get());
}

Image HiddenScreen::read() {
    if (!frame) return {};
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame.get());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, smoothFrame.get());
    // Pixels can't be read from a multisampled framebuffer. This blit merges the samples, for
    // which OpenGL ES demands equal formats and equal rectangles on both sides.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFrame.get());
    Image image = readPixels(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return image;
}

bool makeHiddenContext() {
    hidden.display = findDisplay();
    if (!eglInitialize(hidden.display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API)) return false;
    // Without the 0 EGL would look for configurations that can draw to windows, its default.
    constexpr EGLint wanted[] = {EGL_SURFACE_TYPE, 0, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // EGL reports success even when nothing matches, hence the look at the count.
    if (!eglChooseConfig(hidden.display, wanted, &config, 1, &count) || count == 0) return false;
    constexpr EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_OPENGL_DEBUG, EGL_TRUE, EGL_NONE};
    hidden.context = eglCreateContext(hidden.display, config, EGL_NO_CONTEXT, version);
    return hidden.context && eglMakeCurrent(hidden.display, EGL_NO_SURFACE, EGL_NO_SURFACE, hidden.context);
}

void dropHiddenContext() {
    if (hidden.display == EGL_NO_DISPLAY) return;
    // A context that is still current would only be marked for destruction, so it is released
    // first.
    eglMakeCurrent(hidden.display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(hidden.display, hidden.context);
    eglTerminate(hidden.display);
    hidden = {};
}
