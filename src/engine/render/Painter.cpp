/*
 * Turns draw lists into OpenGL calls. For each list it first sends corners, triangles, places and
 * the view's values, then walks through the batches in their order, setting shader and material
 * before each draw. Batches with a mesh are drawn as instanced copies from that mesh's own
 * buffers, the others from the buffers filled here. The program and the winding set last are
 * remembered to spare calls, and send() resets both for each list.
 */
#include "engine/render/Painter.h"

#include <epoxy/gl.h>
#include <utility>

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

const void* startingAt(size_t offset) { return reinterpret_cast<const void*>(offset); }

template <class Item>
void stream(GLenum kind, const DeviceHandle& buffer, std::span<const Item> items) {
    // Asking for new storage each time lets the driver keep the old one for draws that still read
    // it, instead of waiting for them.
    glBindBuffer(kind, buffer.get());
    glBufferData(kind, static_cast<GLsizeiptr>(items.size_bytes()), items.data(), GL_STREAM_DRAW);
}

Shader makeDepthShader() {
    Shader shader;
    shader.name = "depth";
    shader.blend = Blend::None;
    shader.writesDepth = true;
    shader.writesColor = false;
    // Depth is written without any help from the pixel stage.
    shader.code = "void main() {}";
    return shader;
}

}  // namespace

Painter::Painter() : depthShader(makeDepthShader()) {
    constexpr uint32_t onePixel = ~0u;
    glBindTexture(GL_TEXTURE_2D, white.get());
    // The default filter expects smaller levels, which this texture has not; it would be
    // incomplete and read as black.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &onePixel);
}

void Painter::draw(const DrawList& list, const ViewValues& view) {
    send(list, view);
    for (const DrawList::Batch& batch : list.batches())
        if (setLook(*batch.material, batch.isOutline)) drawBatch(batch);
}

void Painter::drawDepths(const DrawList& list, const ViewValues& view) {
    send(list, view);
    // One shader serves all batches and no material is looked at, so see-through parts of a
    // picture cast a shadow like solid ones.
    if (!setShader(depthShader, false)) return;
    for (const DrawList::Batch& batch : list.batches()) drawBatch(batch);
}

void Painter::send(const DrawList& list, const ViewValues& view) {
    // Makes the next setShader() set blending, depth and culling again, whatever happened to them
    // since the last list.
    program = nullptr;
    glBindVertexArray(arrays.get());
    sendCorners(list);
    describeCorners();
    // This array has no buffer for the rows, so the shader reads these constants: 1 0 0 0, 0 1 0 0
    // and 0 0 1 0, which leave each position as it is.
    for (GLuint row = 0; row < 3; ++row) glVertexAttrib4f(Program::FirstRow + row, row == 0, row == 1, row == 2, 0.0f);
    // The painter's array must still be bound here, for it takes note of the element buffer.
    stream(GL_ELEMENT_ARRAY_BUFFER, triangles, list.triangles());
    stream(GL_ARRAY_BUFFER, places, list.places());
    stream(GL_UNIFORM_BUFFER, viewBlock, std::span(&view, 1));
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, viewBlock.get());
    glFrontFace(GL_CW);
    isMirrored = false;
}

// Most views of a frame share the corners; those of its own follow them.
void Painter::sendCorners(const DrawList& list) {
    const Drawables& drawables = Drawables::instance();
    const std::span<const Mesh::Corner> shared = drawables.corners(), own = list.ownCorners();
    glBindBuffer(GL_ARRAY_BUFFER, corners.get());
    const size_t needed = shared.size() + own.size();
    const bool isNew = std::exchange(cornersVersion, drawables.cornersVersion()) != drawables.cornersVersion();
    // New storage is empty, so the shared corners are sent again along with it. The spare quarter,
    // 1250 for 1000 needed, lets later views bring more corners of their own without another
    // round.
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
    // A program whose code has a fault is kept as well, so it is not compiled again for each
    // batch.
    if (!shader.program || !shader.program->isOfThisDevice()) {
        shader.program = std::make_shared<Program>(shader, Program::Part::Surface);
        if (shader.hasOutline) shader.outline = std::make_shared<Program>(shader, Program::Part::Outline);
    }
    return shader.program->isUsable();
}

bool Painter::setShader(const Shader& shader, bool isOutline) {
    if (!prepare(shader)) return false;
    const Program* wanted = isOutline ? shader.outline.get() : shader.program.get();
    // Everything set below still stands then. This relies on drawCopies() putting back what it
    // changes.
    if (program == wanted) return true;
    current = &shader;
    program = wanted;
    program->use();

    // Blend::None ends in the last branch too, where the factors have no effect. With
    // Blend::Alpha, 0.5 laid over a target's alpha of 0.5 gives 0.5 + 0.5 * 0.5 = 0.75; adding
    // leaves the target's alpha alone.
    toggle(GL_BLEND, shader.blend != Blend::None);
    // A target's alpha tells how much of it is covered, whatever was laid over each other.
    if (shader.blend == Blend::Alpha)
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (shader.blend == Blend::Multiplied)
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    toggle(GL_DEPTH_TEST, shader.testsDepth || shader.writesDepth);  // the device writes none without a test
    // GL_ALWAYS lets each pixel pass, so a shader that writes depth without testing still leaves
    // its own.
    glDepthFunc(shader.testsDepth ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(shader.writesDepth);
    setColorWriting(shader.writesColor);
    setCulling(isOutline ? Cull::Front : shader.cull);  // only the far side of the larger copy is seen, at the edges
    return true;
}

bool Painter::setLook(const Material& material, bool isOutline) {
    if (!setShader(*material.shader, isOutline))
        return !isOutline && material.shader != Shader::standIn() && setLook(*Material::standIn(), false);
    const Material::Ready& ready = material.ready();
    const int place = program->valuesPlace();
    // The place is negative if the program has no values in use; front() needs at least one.
    if (place >= 0) glUniform4fv(place, static_cast<GLsizei>(ready.values.size()), &ready.values.front().x);
    // The unit is the texture's position in the list, as Program set its samplers. An empty slot
    // gets the white pixel, or it would show what the last material left there.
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
    // Mirroring turns the corners of a triangle the other way round, so the front is then
    // counter-clockwise.
    if (std::exchange(isMirrored, batch.isMirrored) != batch.isMirrored) glFrontFace(isMirrored ? GL_CCW : GL_CW);
    if (batch.mesh)
        drawCopies(batch);
    else
        drawCorners(batch);
}

// Its corners are in place already.
void Painter::drawCorners(const DrawList::Batch& batch) {
    ++counts.drawCalls;
    // Six indices make a quad: 12 count as two.
    counts.quads += static_cast<int>(batch.count / 6);
    // A mesh drawn before has left its own array bound.
    glBindVertexArray(arrays.get());
    glVertexAttribI4i(Program::Lights, batch.lights, 0, 0, 0);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count), GL_UNSIGNED_INT,
                   startingAt(batch.first * sizeof(uint32_t)));
}

// Here first and count of the batch speak of places, one for each copy; in drawCorners() they
// speak of indices.
void Painter::drawCopies(const DrawList::Batch& batch) {
    MeshOnDevice& mesh = MeshOnDevice::of(*batch.mesh);
    mesh.bind();
    mesh.standAt(places, batch.first);
    const auto draw = [&](const void* start) {
        ++counts.drawCalls;
        glDrawElementsInstanced(GL_TRIANGLES, mesh.indexCount(), GL_UNSIGNED_SHORT, start,
                                static_cast<GLsizei>(batch.count));
    };
    // With GL_LEQUAL the second pass lets through what equals the depth just written, so layers
    // behind it stay hidden. Both masks go back to the shader's own settings before it.
    if (current->isHollow) {  // first its depth alone, then what is nearest
        glDepthMask(GL_TRUE);
        setColorWriting(false);
        draw(nullptr);
        setColorWriting(current->writesColor);
        glDepthMask(current->writesDepth);
    }
    // Outlines and depths need no more than places, so the hull will do. A null start means offset
    // 0, the ordinary triangles.
    draw(batch.isOutline || current == &depthShader ? mesh.hull() : nullptr);
}
