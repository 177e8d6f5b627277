// A large mesh's own buffers on the graphics device.
#pragma once

#include <cstdint>

#include "engine/render/DeviceHandle.h"

class Mesh;

class MeshOnDevice {
public:
    static MeshOnDevice& of(Mesh& mesh);  // brought up to date

    void bind() const;  // its corners and indices
    int indexCount() const { return count; }

private:
    void send(Mesh& mesh);

    DeviceHandle corners{DeviceHandle::Kind::Buffer}, normals{DeviceHandle::Kind::Buffer};
    DeviceHandle indices{DeviceHandle::Kind::Buffer};
    int count = 0;
    bool hasNormals = false;
    uint32_t sentVersion = 0, sentTriangles = 0, sentNormals = 0;  // of the mesh's changes
};

void bindCorners();  // the buffer that is bound now holds Mesh::Corners; directions are off until a mesh brings its own
