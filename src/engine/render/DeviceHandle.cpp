/*
 * Makes and deletes one graphics object per handle, which also notes the number of the device it
 * was made on, so that a handle from an earlier device counts as empty.
 */
#include "engine/render/DeviceHandle.h"

#include <epoxy/gl.h>

DeviceHandle::DeviceHandle(Kind kind) : kind(kind), device(current) {
    switch (kind) {
        case Kind::Buffer: glGenBuffers(1, &name); break;
        case Kind::Texture: glGenTextures(1, &name); break;
        case Kind::Framebuffer: glGenFramebuffers(1, &name); break;
        case Kind::Renderbuffer: glGenRenderbuffers(1, &name); break;
        case Kind::VertexArray: glGenVertexArrays(1, &name); break;
        case Kind::Program: name = glCreateProgram(); break;
    }
}

DeviceHandle::~DeviceHandle() {
    // After a restart the same name may belong to a new object, which deleting it here would
    // destroy.
    if (!*this) return;
    switch (kind) {
        case Kind::Buffer: glDeleteBuffers(1, &name); break;
        case Kind::Texture: glDeleteTextures(1, &name); break;
        case Kind::Framebuffer: glDeleteFramebuffers(1, &name); break;
        case Kind::Renderbuffer: glDeleteRenderbuffers(1, &name); break;
        case Kind::VertexArray: glDeleteVertexArrays(1, &name); break;
        case Kind::Program: glDeleteProgram(name); break;
    }
}

void DeviceHandle::deviceStarted() {
    static uint32_t started = 0;
    current = ++started;
}
