#include "engine/render/MeshOnDevice.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>
#include <tuple>

#include "engine/render/Mesh.h"
#include "engine/render/Program.h"

namespace {

using Direction = std::array<int8_t, 4>;
struct Directions {
    Direction normal;
    Direction outwards;  // the same for all corners at one place, so that an outline has no gaps at hard edges
};

Direction shortened(Vec3 direction) {
    const auto byte = [](float value) { return static_cast<int8_t>(std::lround(value * 127.0f)); };
    return {byte(direction.x), byte(direction.y), byte(direction.z), 0};
}

std::vector<Directions> directionsOf(const Mesh& mesh, size_t count) {
    const std::span<const Vec3> places = mesh.vertices(), normals = mesh.normals();
    std::vector<uint32_t> order(count);
    for (uint32_t i = 0; i < count; ++i) order[i] = i;
    const auto isBefore = [&](Vec3 a, Vec3 b) { return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z); };
    std::ranges::sort(order, isBefore, [&](uint32_t corner) { return places[corner]; });

    std::vector<Directions> result(count);
    for (size_t first = 0, next = 0; first < count; first = next) {
        Vec3 sum;
        for (next = first; next < count && places[order[next]] == places[order[first]]; ++next)
            sum += normals[order[next]];
        const Vec3 outwards = normalizedOrZero(sum);
        for (size_t i = first; i < next; ++i)
            result[order[i]] = {shortened(normals[order[i]]),
                                shortened(outwards == Vec3(0.0f) ? normals[order[i]] : outwards)};
    }
    return result;
}

}  // namespace

MeshOnDevice& MeshOnDevice::of(Mesh& mesh) {
    const bool isNew = !mesh.onDevice || !mesh.onDevice->corners;
    if (isNew) mesh.onDevice = std::make_shared<MeshOnDevice>();
    if (isNew || mesh.onDevice->sentVersion != mesh.version()) mesh.onDevice->send(mesh);
    return *mesh.onDevice;
}

// What wobbles or fades in every frame keeps its triangles and normals.
void MeshOnDevice::send(Mesh& mesh) {
    const bool isNew = sentVersion == 0;
    const GLenum usage = isNew ? GL_STATIC_DRAW : GL_STREAM_DRAW;  // it changes: it will again
    sentVersion = mesh.version();

    const std::span<const Mesh::Corner> ready = mesh.readyCorners();
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(ready.size_bytes()), ready.data(), usage);

    const bool hasNewTriangles = isNew || sentTriangles != mesh.triangleChanges;
    const bool hasNewNormals = hasNewTriangles || sentNormals != mesh.normalChanges;
    sentTriangles = mesh.triangleChanges;
    sentNormals = mesh.normalChanges;
    if (hasNewNormals) {
        hasNormals = std::min(mesh.normals().size(), mesh.vertices().size()) >= ready.size();
        const std::vector<Directions> directions =
            hasNormals ? directionsOf(mesh, ready.size()) : std::vector<Directions>();
        glBindBuffer(GL_ARRAY_BUFFER, normals.get());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(directions.size() * sizeof(Directions)),
                     directions.data(), usage);
    }
    if (hasNewTriangles) {
        const std::span<const uint16_t> triangles = mesh.triangles();
        count = static_cast<int>(triangles.size());
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.get());
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size_bytes()), triangles.data(), usage);
    }
}

void MeshOnDevice::bind() const {
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    bindCorners();
    if (hasNormals) {
        glBindBuffer(GL_ARRAY_BUFFER, normals.get());
        glEnableVertexAttribArray(Program::Normal);
        glEnableVertexAttribArray(Program::Outwards);
        glVertexAttribPointer(Program::Normal, 3, GL_BYTE, GL_TRUE, sizeof(Directions), nullptr);
        glVertexAttribPointer(Program::Outwards, 3, GL_BYTE, GL_TRUE, sizeof(Directions),
                              reinterpret_cast<const void*>(sizeof(Direction)));
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.get());
}

void bindCorners() {
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    constexpr GLsizei size = sizeof(Mesh::Corner);
    glVertexAttribPointer(Program::Position, 3, GL_FLOAT, GL_FALSE, size, at(offsetof(Mesh::Corner, position)));
    glVertexAttribPointer(Program::Uv, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(Mesh::Corner, uv)));
    glVertexAttribPointer(Program::Tint, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, at(offsetof(Mesh::Corner, color)));
    glDisableVertexAttribArray(Program::Normal);
    glDisableVertexAttribArray(Program::Outwards);
}
