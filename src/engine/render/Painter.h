// Draws what lists hold, through the graphics device.
#pragma once

#include <memory>

#include "engine/render/DeviceHandle.h"
#include "engine/render/DrawList.h"
#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"

class Painter {
public:
    Painter();

    // Into the framebuffer that is bound now.
    void draw(const DrawList& list, const ViewValues& view);
    void drawDepths(const DrawList& list, const ViewValues& view);  // for shadows
    static bool prepare(const Shader& shader);                      // for all it draws; false if its code has a fault

    Renderer::FrameCounts counts;  // since somebody set them back

private:
    void send(const DrawList& list, const ViewValues& view);
    void sendCorners(const DrawList& list);
    bool setLook(const Material& material, bool isOutline);
    bool setShader(const Shader& shader, bool isOutline);  // both: false if its code has a fault: nothing can be drawn
    void drawBatch(const DrawList::Batch& batch);
    void drawCorners(const DrawList::Batch& batch);
    void drawCopies(const DrawList::Batch& batch);  // of a mesh, each in its place

    DeviceHandle arrays{DeviceHandle::Kind::VertexArray};  // for corners that are no mesh's own
    DeviceHandle corners{DeviceHandle::Kind::Buffer}, triangles{DeviceHandle::Kind::Buffer};
    DeviceHandle places{DeviceHandle::Kind::Buffer}, viewBlock{DeviceHandle::Kind::Buffer};
    DeviceHandle white{DeviceHandle::Kind::Texture};  // for materials without a picture
    uint32_t cornersVersion = 0;
    size_t cornerRoom = 0;
    const Shader* current = nullptr;
    const Program* program = nullptr;  // the part of it that is in use
    bool isMirrored = false;
    Shader depthShader;
};
