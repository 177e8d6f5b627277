/*
 * Gives one mesh its own vertex array and buffers, and sends them what has changed since the last
 * time. A draw goes through of(), which makes or refreshes the buffers, then bind(), then
 * standAt(), which points the attributes of each copy at a stretch of places. Corners are sent at
 * each change, normals and triangles only when the mesh's numbers for them have moved. The vertex
 * array records the attribute pointers, so it must be bound before they are set.
 */
#include "engine/render/MeshOnDevice.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>
#include <numeric>
#include <tuple>
#include <utility>

#include "engine/render/DrawList.h"
#include "engine/render/Mesh.h"
#include "engine/render/Program.h"

namespace {

using Direction = std::array<int8_t, 4>;
struct Directions {
    Direction normal;
    Direction outwards;  // the same for all corners at one place, so that an outline has no gaps at hard edges
};

// Maps -1 to 1 onto -127 to 127: 0.5 gives 63.5 and is rounded to 64. Larger components would not
// fit into the byte. The fourth byte only fills up to four.
Direction shortened(Vec3 direction) {
    const auto byte = [](float value) { return static_cast<int8_t>(std::lround(value * 127.0f)); };
    return {byte(direction.x), byte(direction.y), byte(direction.z), 0};
}

struct Surface {
    std::vector<Directions> directions;
    std::vector<uint16_t> firstAtPlace;  // for each corner
};

// Sorts the corners by position, so that those at one place form a run, and handles each run as
// one. Vertices and normals must both hold at least count items. If corners 2, 5 and 9 share a
// place, all three get the same outward direction and the same first corner, whichever of them the
// sort put in front.
Surface surfaceOf(const Mesh& mesh, size_t count) {
    const std::span<const Vec3> places = mesh.vertices(), normals = mesh.normals();
    std::vector<uint16_t> order(count);
    std::iota(order.begin(), order.end(), uint16_t{0});
    const auto isBefore = [&](Vec3 a, Vec3 b) { return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z); };
    std::ranges::sort(order, isBefore, [&](uint16_t corner) { return places[corner]; });

    Surface surface{.directions = std::vector<Directions>(count), .firstAtPlace = std::vector<uint16_t>(count)};
    for (size_t first = 0, next = 0; first < count; first = next) {
        Vec3 sum;
        for (next = first; next < count && places[order[next]] == places[order[first]]; ++next)
            sum += normals[order[next]];
        const Vec3 outwards = normalizedOrZero(sum);
        for (size_t i = first; i < next; ++i) {
            // Opposite normals cancel out, as on a sheet with two sides. Each corner then goes
            // outwards along its own normal.
            surface.directions[order[i]] = {shortened(normals[order[i]]),
                                            shortened(outwards == Vec3(0.0f) ? normals[order[i]] : outwards)};
            surface.firstAtPlace[order[i]] = order[first];
        }
    }
    return surface;
}

const void* at(size_t offset) { return reinterpret_cast<const void*>(offset); }

}  // namespace

MeshOnDevice& MeshOnDevice::of(Mesh& mesh) {
    // If the handle of the corners tests false, the whole object is replaced. Its numbers are then
    // back at 0, and send() fills everything again.
    const bool isNew = !mesh.onDevice || !mesh.onDevice->corners;
    if (isNew) mesh.onDevice = std::make_shared<MeshOnDevice>();
    if (isNew || mesh.onDevice->sentVersion != mesh.version()) mesh.onDevice->send(mesh);
    return *mesh.onDevice;
}

// What wobbles or fades in every frame keeps its triangles and normals.
void MeshOnDevice::send(Mesh& mesh) {
    // Numbers of changes start at 1, so 0 means that nothing was sent yet.
    const bool isNew = sentVersion == 0;
    const GLenum usage = isNew ? GL_STATIC_DRAW : GL_STREAM_DRAW;  // it changes: it will again
    sentVersion = mesh.version();
    // The binding of the element buffer belongs to the vertex array; without this the indices
    // would end up in whichever array was bound before.
    bind();

    const std::span<const Mesh::Corner> ready = mesh.readyCorners();
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(ready.size_bytes()), ready.data(), usage);

    const bool hasNewTriangles = isNew || sentTriangles != mesh.triangleChanges;
    // New triangles may use more corners than before, so the normals go along even if their list
    // is the same.
    const bool hasNewNormals = hasNewTriangles || sentNormals != mesh.normalChanges;
    sentTriangles = mesh.triangleChanges;
    sentNormals = mesh.normalChanges;
    hullStart = 0;  // corners that move may leave the place that they shared
    Surface surface;
    if (hasNewNormals) {
        // surfaceOf reads a normal and a position for each corner in use. If either list is
        // shorter, an empty buffer is sent and describe() switches both directions off.
        hasNormals = std::min(mesh.normals().size(), mesh.vertices().size()) >= ready.size();
        if (hasNormals) surface = surfaceOf(mesh, ready.size());
        glBindBuffer(GL_ARRAY_BUFFER, normals.get());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(surface.directions.size() * sizeof(Directions)),
                     surface.directions.data(), usage);
    }
    if (hasNewTriangles) {
        std::vector<uint16_t> triangles(mesh.triangles().begin(), mesh.triangles().end());
        count = static_cast<int>(triangles.size());
        // The hull is a second list of indices behind the first. With 36 indices it starts at byte
        // 72, and count stays 36, which serves both. After a change hullStart remains 0, and
        // hull() leads to the ordinary triangles.
        if (isNew && hasNormals) {
            hullStart = triangles.size() * sizeof(uint16_t);
            for (const uint16_t corner : mesh.triangles()) triangles.push_back(surface.firstAtPlace[corner]);
        }
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.get());
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size() * sizeof(uint16_t)),
                     triangles.data(), usage);
    }
    if (hasNewNormals) describe();
}

void MeshOnDevice::describe() const {
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    describeCorners();
    for (GLuint row = 0; row < 3; ++row) {
        // A divisor of 1 moves on once for each copy instead of each corner. The pointers
        // themselves are set in standAt().
        glEnableVertexAttribArray(Program::FirstRow + row);
        glVertexAttribDivisor(Program::FirstRow + row, 1);
    }
    glEnableVertexAttribArray(Program::Lights);
    glVertexAttribDivisor(Program::Lights, 1);
    for (const GLuint direction : {Program::Normal, Program::Outwards})
        hasNormals ? glEnableVertexAttribArray(direction) : glDisableVertexAttribArray(direction);
    if (!hasNormals) return;
    glBindBuffer(GL_ARRAY_BUFFER, normals.get());
    glVertexAttribPointer(Program::Normal, 3, GL_BYTE, GL_TRUE, sizeof(Directions), at(0));
    glVertexAttribPointer(Program::Outwards, 3, GL_BYTE, GL_TRUE, sizeof(Directions), at(sizeof(Direction)));
}

void MeshOnDevice::bind() const { glBindVertexArray(arrays.get()); }

// Surfaces and outlines stand at the same places, and much of a battle at those of the last frame.
void MeshOnDevice::standAt(const DeviceHandle& places, size_t first) {
    // Pointers name a buffer and an offset, not the contents, so they hold when the same buffer is
    // refilled. firstPlace begins at the largest size_t, so even a first call with 0 sets them.
    if (std::exchange(firstPlace, first) == first) return;
    const size_t start = first * sizeof(DrawList::Place);
    glBindBuffer(GL_ARRAY_BUFFER, places.get());
    // The three rows must stand first in a Place, one after the other: row 2 lies 32 bytes in.
    for (GLuint row = 0; row < 3; ++row)
        glVertexAttribPointer(Program::FirstRow + row, 4, GL_FLOAT, GL_FALSE, sizeof(DrawList::Place),
                              at(start + row * sizeof(Vec4)));
    glVertexAttribIPointer(Program::Lights, 1, GL_INT, sizeof(DrawList::Place),
                           at(start + offsetof(DrawList::Place, lights)));
}

void describeCorners() {
    constexpr GLsizei size = sizeof(Mesh::Corner);
    for (const GLuint attribute : {Program::Position, Program::Uv, Program::Tint}) glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(Program::Position, 3, GL_FLOAT, GL_FALSE, size, at(offsetof(Mesh::Corner, position)));
    glVertexAttribPointer(Program::Uv, 2, GL_FLOAT, GL_FALSE, size, at(offsetof(Mesh::Corner, uv)));
    glVertexAttribPointer(Program::Tint, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, at(offsetof(Mesh::Corner, color)));
}
