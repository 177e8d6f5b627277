#include "engine/render/MeshOnDevice.h"

#include <epoxy/gl.h>

#include <array>
#include <cmath>
#include <cstddef>

#include "engine/render/Mesh.h"
#include "engine/render/Program.h"

MeshOnDevice& MeshOnDevice::of(Mesh& mesh) {
    const bool isNew = !mesh.onDevice || !mesh.onDevice->corners;
    if (isNew) mesh.onDevice = std::make_shared<MeshOnDevice>();
    if (isNew || mesh.onDevice->sentVersion != mesh.version()) mesh.onDevice->send(mesh);
    return *mesh.onDevice;
}

void MeshOnDevice::send(Mesh& mesh) {
    const GLenum usage = sentVersion == 0 ? GL_STATIC_DRAW : GL_STREAM_DRAW;  // it changes: it will again
    sentVersion = mesh.version();

    const std::span<const Mesh::Corner> ready = mesh.readyCorners();
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(ready.size_bytes()), ready.data(), usage);

    std::vector<std::array<int8_t, 4>> directions(mesh.normals().empty() ? 0 : ready.size());
    for (size_t i = 0; i < std::min(directions.size(), mesh.normals().size()); ++i)
        for (int axis = 0; axis < 3; ++axis)
            directions[i][static_cast<size_t>(axis)] = static_cast<int8_t>(std::lround(mesh.normals()[i][axis] * 127.0f));
    glBindBuffer(GL_ARRAY_BUFFER, normals.get());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(directions.size() * 4), directions.data(), usage);
    hasNormals = !directions.empty();

    const std::span<const uint16_t> triangles = mesh.triangles();
    count = static_cast<int>(triangles.size());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.get());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size_bytes()), triangles.data(), usage);
}

void MeshOnDevice::bind() const {
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    bindCorners();
    if (hasNormals) {
        glBindBuffer(GL_ARRAY_BUFFER, normals.get());
        glEnableVertexAttribArray(Program::Normal);
        glVertexAttribPointer(Program::Normal, 3, GL_BYTE, GL_TRUE, 4, nullptr);
    } else {
        glDisableVertexAttribArray(Program::Normal);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.get());
}

void bindCorners() {
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    constexpr GLsizei size = sizeof(Mesh::Corner);
    glVertexAttribPointer(Program::Position, 3, GL_FLOAT, GL_FALSE, size, at(offsetof(Mesh::Corner, position)));
    glVertexAttribPointer(Program::Uv, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(Mesh::Corner, uv)));
    glVertexAttribPointer(Program::Tint, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, at(offsetof(Mesh::Corner, color)));
}
