// A large mesh's own buffers on the graphics device.
#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/render/DeviceHandle.h"

class Mesh;

class MeshOnDevice {
public:
    static MeshOnDevice& of(Mesh& mesh);  // brought up to date

    void bind() const;                                       // its corners and triangles
    void standAt(const DeviceHandle& places, size_t first);  // once it is bound: where its copies stand
    int indexCount() const { return count; }
    // Where its triangles start for shadows and outlines. There a place is one corner, whatever meets at it: the device
    // works out half as many.
    const void* hull() const { return reinterpret_cast<const void*>(hullStart); }

private:
    void send(Mesh& mesh);
    void describe() const;

    DeviceHandle arrays{DeviceHandle::Kind::VertexArray};
    DeviceHandle corners{DeviceHandle::Kind::Buffer}, normals{DeviceHandle::Kind::Buffer};
    DeviceHandle indices{DeviceHandle::Kind::Buffer};
    int count = 0;
    uintptr_t hullStart = 0;
    bool hasNormals = false;
    size_t firstPlace = ~size_t{0};
    uint32_t sentVersion = 0, sentTriangles = 0, sentNormals = 0;  // of the mesh's changes
};

void describeCorners();  // the buffer that is bound now holds Mesh::Corners
