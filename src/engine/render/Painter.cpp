#include "engine/render/Painter.h"

#include <epoxy/gl.h>

#include "engine/render/DeviceTexture.h"
#include "engine/render/Material.h"
#include "engine/render/MeshOnDevice.h"
#include "engine/render/Program.h"

namespace {

void toggle(GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); }

void setColorWriting(GLboolean on) { glColorMask(on, on, on, on); }

void setCulling(Cull cull) {
    toggle(GL_CULL_FACE, cull != Cull::None);
    glCullFace(cull == Cull::Front ? GL_FRONT : GL_BACK);
}

void setPass(const DrawList::Batch& batch, bool isOutline) {
    glVertexAttrib2f(Program::Pass, batch.receivesShadows ? 1.0f : 0.0f, isOutline ? 1.0f : 0.0f);
}

const void* startingAt(size_t offset) { return reinterpret_cast<const void*>(offset); }

template <class Item>
void stream(GLenum kind, const DeviceHandle& buffer, std::span<const Item> items) {
    glBindBuffer(kind, buffer.get());
    glBufferData(kind, static_cast<GLsizeiptr>(items.size_bytes()), items.data(), GL_STREAM_DRAW);
}

Shader depthShader() {
    Shader shader;
    shader.name = "shadow";
    shader.blend = Blend::None;
    shader.writesDepth = true;
    shader.writesColor = false;
    shader.code = "void main() {}";
    return shader;
}

}  // namespace

Painter::Painter() : shadowShader(depthShader()) {
    constexpr uint32_t onePixel = ~0u;
    glBindTexture(GL_TEXTURE_2D, white.get());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &onePixel);
}

void Painter::draw(const DrawList& list, const ViewValues& view) {
    send(list, view);
    for (const DrawList::Batch& batch : list.batches())
        if (setLook(*batch.material)) drawBatch(batch);
}

void Painter::drawDepths(const DrawList& list, const ViewValues& view) {
    send(list, view);
    if (!setShader(shadowShader)) return;
    for (const DrawList::Batch& batch : list.batches()) drawBatch(batch);
}

void Painter::send(const DrawList& list, const ViewValues& view) {
    current = nullptr;
    glBindVertexArray(arrays.get());
    for (const uint32_t attribute : {Program::Position, Program::Uv, Program::Tint})
        glEnableVertexAttribArray(attribute);
    sendCorners(list);
    stream(GL_ELEMENT_ARRAY_BUFFER, triangles, list.triangles());
    stream(GL_ARRAY_BUFFER, places, list.places());
    stream(GL_UNIFORM_BUFFER, viewBlock, std::span(&view, 1));
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, viewBlock.get());
    glFrontFace(GL_CW);
}

// Most views of a frame share the corners; those of its own follow them.
void Painter::sendCorners(const DrawList& list) {
    const Drawables& drawables = Drawables::instance();
    const std::span<const Mesh::Corner> shared = drawables.corners(), own = list.ownCorners();
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    const size_t needed = shared.size() + own.size();
    const bool isNew = std::exchange(cornersVersion, drawables.cornersVersion()) != drawables.cornersVersion();
    if (isNew || needed > cornerRoom) {
        cornerRoom = needed + needed / 4;
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(cornerRoom * sizeof(Mesh::Corner)), nullptr,
                     GL_STREAM_DRAW);
        glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(shared.size_bytes()), shared.data());
    }
    glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(shared.size_bytes()),
                    static_cast<GLsizeiptr>(own.size_bytes()), own.data());
}

bool Painter::prepare(const Shader& shader) {
    if (!shader.program || !shader.program->isOfThisDevice()) shader.program = std::make_shared<Program>(shader);
    return shader.program->isUsable();
}

bool Painter::setShader(const Shader& shader) {
    if (current == &shader) return true;
    if (!prepare(shader)) return false;
    current = &shader;
    shader.program->use();

    toggle(GL_BLEND, shader.blend != Blend::None);
    // A target's alpha tells how much of it is covered, whatever was laid over each other.
    if (shader.blend == Blend::Alpha)
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (shader.blend == Blend::Multiplied)
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    toggle(GL_DEPTH_TEST, shader.testsDepth || shader.writesDepth);  // the device writes none without a test
    glDepthFunc(shader.testsDepth ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(shader.writesDepth);
    setColorWriting(shader.writesColor);
    setCulling(shader.cull);
    return true;
}

bool Painter::setLook(const Material& material) {
    if (!setShader(*material.shader)) return material.shader != Shader::standIn() && setLook(*Material::standIn());
    const Material::Ready& ready = material.ready();
    const int place = current->program->valuesPlace();
    if (place >= 0) glUniform4fv(place, static_cast<GLsizei>(ready.values.size()), &ready.values.front().x);
    for (int unit = 0; unit < std::ssize(ready.textures); ++unit) {
        if (const std::shared_ptr<Texture>& texture = ready.textures[static_cast<size_t>(unit)]) {
            static_cast<DeviceTexture&>(*texture).bind(unit);
        } else {
            glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
            glBindTexture(GL_TEXTURE_2D, white.get());
        }
    }
    return true;
}

void Painter::drawBatch(const DrawList::Batch& batch) {
    setPass(batch, false);
    glFrontFace(batch.isMirrored ? GL_CCW : GL_CW);
    if (batch.mesh)
        drawCopies(batch);
    else
        drawCorners(batch);
}

// Its corners are in place already.
void Painter::drawCorners(const DrawList::Batch& batch) {
    ++counts.drawCalls;
    counts.quads += static_cast<int>(batch.count / 6);
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    bindCorners();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangles.get());
    for (GLuint row = 0; row < 3; ++row) {
        glDisableVertexAttribArray(Program::FirstRow + row);
        glVertexAttrib4f(Program::FirstRow + row, row == 0, row == 1, row == 2, 0.0f);
    }
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count), GL_UNSIGNED_INT,
                   startingAt(batch.first * sizeof(uint32_t)));
}

void Painter::drawCopies(const DrawList::Batch& batch) {
    const MeshOnDevice& mesh = MeshOnDevice::of(*batch.mesh);
    mesh.bind();
    glBindBuffer(GL_ARRAY_BUFFER, places.get());
    for (GLuint row = 0; row < 3; ++row) {
        const size_t offset = batch.first * sizeof(DrawList::Place) + row * sizeof(Vec4);
        glEnableVertexAttribArray(Program::FirstRow + row);
        glVertexAttribPointer(Program::FirstRow + row, 4, GL_FLOAT, GL_FALSE, sizeof(DrawList::Place),
                              startingAt(offset));
        glVertexAttribDivisor(Program::FirstRow + row, 1);
    }
    const auto draw = [&] {
        ++counts.drawCalls;
        glDrawElementsInstanced(GL_TRIANGLES, mesh.indexCount(), GL_UNSIGNED_SHORT, nullptr,
                                static_cast<GLsizei>(batch.count));
    };
    if (current->isHollow) {  // first its depth alone, then what is nearest
        glDepthMask(GL_TRUE);
        setColorWriting(false);
        draw();
        setColorWriting(current->writesColor);
        glDepthMask(current->writesDepth);
    }
    draw();
    if (current->hasOutline) {  // of the larger copy only the far side is seen, around the edges of the other
        setPass(batch, true);
        setCulling(Cull::Front);
        draw();
        setCulling(current->cull);
    }
}
