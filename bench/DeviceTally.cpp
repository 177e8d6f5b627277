/*
 * Puts functions of its own in place of three of epoxy's, those for shader code, draws and draws
 * of many copies; each does its counting or rewriting and then calls the device's own. Fragment
 * shaders are rewritten to add up their fragments in a buffer. Each draw reads its indices back to
 * count corners, and binds the part of that buffer that belongs to the current program. take()
 * brings both together by program and starts again from zero. Draws and take() need a current
 * context, and share the one tally.
 */
#include "bench/DeviceTally.h"

#include <algorithm>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <map>
#include <string_view>
#include <utility>

namespace {

// The device's own functions, below those that are listened to.
template <class Function>
Function own(const char* name) {
    // Asks the driver and not epoxy, whose pointers lead to the functions below while a
    // DeviceTally lives: they would call themselves without end.
    return reinterpret_cast<Function>(eglGetProcAddress(name));
}

constexpr GLsizei mostPrograms = 256;
constexpr size_t roomForCounts = 256;  // devices want a program's counts to start at multiples of this
using Counts = std::array<GLuint, 9>;  // as the shaders know them, see below

struct Program {
    DeviceWork work;
    // In bytes from the start of the buffer.
    size_t place;  // of its counts
};
struct Tally {
    std::map<GLint, Program> programs;
    GLuint counts = 0;
};
Tally tally;

std::string labelOf(GLint program) {
    char label[256] = "";
    glGetObjectLabelKHR(GL_PROGRAM_KHR, static_cast<GLuint>(program), sizeof label, nullptr, label);
    return label;
}

DeviceWork& currentWork() {
    if (tally.counts == 0) {
        glGenBuffers(1, &tally.counts);
        glBindBuffer(GL_SHADER_STORAGE_BUFFER, tally.counts);
        // Zeros have to be handed over: without data the buffer's contents would be undefined, and
        // the shaders only add to what is there.
        const std::vector<char> none(mostPrograms * roomForCounts);
        glBufferData(GL_SHADER_STORAGE_BUFFER, static_cast<GLsizeiptr>(none.size()), none.data(), GL_DYNAMIC_READ);
    }
    GLint name = 0;
    glGetIntegerv(GL_CURRENT_PROGRAM, &name);
    auto [found, isNew] = tally.programs.try_emplace(name);
    // The size already includes the new program, so the first gets place 0, the second 256. Places
    // stay unique because programs are never taken out one by one.
    if (isNew)
        found->second = {.work = {.shader = labelOf(name)}, .place = (tally.programs.size() - 1) * roomForCounts};
    // Bound anew for each draw, since the one before may have used another program. Index 0 is the
    // binding that takeCode() writes into the shaders.
    glBindBufferRange(GL_SHADER_STORAGE_BUFFER, 0, tally.counts, static_cast<GLintptr>(found->second.place),
                      sizeof(Counts));
    return found->second.work;
}

// Sorts a copy, as the mapped memory may only be read, so that equal indices stand side by side: 0
// 1 2 2 1 3 becomes 0 1 1 2 2 3, which makes 4.
template <class Index>
int64_t countDifferent(const void* start, GLsizei count) {
    std::vector<Index> indices(static_cast<const Index*>(start), static_cast<const Index*>(start) + count);
    std::ranges::sort(indices);
    return std::unique(indices.begin(), indices.end()) - indices.begin();
}

// The offset is in bytes within the bound index buffer, and three indices are taken for a triangle
// whatever the mode. Six indices with four different ones, drawn in 10 copies, add 20 triangles
// and 40 corners.
void count(GLsizei corners, GLenum type, const void* offset, GLsizei copies) {
    DeviceWork& work = currentWork();
    const GLsizeiptr size = type == GL_UNSIGNED_SHORT ? 2 : 4;
    const void* const indices =
        glMapBufferRange(GL_ELEMENT_ARRAY_BUFFER, reinterpret_cast<GLintptr>(offset), corners * size, GL_MAP_READ_BIT);
    ++work.draws;
    work.triangles += int64_t{corners} / 3 * copies;
    work.corners +=
        copies * (size == 2 ? countDifferent<uint16_t>(indices, corners) : countDifferent<uint32_t>(indices, corners));
    // Before the draw, which may not use a buffer that is still mapped.
    glUnmapBuffer(GL_ELEMENT_ARRAY_BUFFER);
}

void drawAndCount(GLenum mode, GLsizei corners, GLenum type, const void* offset) {
    // Has to come first: it binds the counts to which this draw's fragments are added.
    count(corners, type, offset, 1);
    static const auto draw = own<decltype(glDrawElements)>("glDrawElements");
    draw(mode, corners, type, offset);
}

void drawCopiesAndCount(GLenum mode, GLsizei corners, GLenum type, const void* offset, GLsizei copies) {
    count(corners, type, offset, copies);
    static const auto draw = own<decltype(glDrawElementsInstanced)>("glDrawElementsInstanced");
    draw(mode, corners, type, offset, copies);
}

// Counting needs a newer language. What throws fragments away itself has to see those behind other things as well.
void takeCode(GLuint shader, GLsizei, const GLchar* const* text, const GLint*) {
    constexpr std::string_view version = "#version 300 es";
    std::string code = *text;
    std::string start = "#version 310 es\n";
    GLint stage = 0;
    glGetShaderiv(shader, GL_SHADER_TYPE, &stage);
    if (stage == GL_FRAGMENT_SHADER) {
        // With early tests, depth would be written before a shader could discard the fragment, so
        // shaders that discard go without.
        if (code.find("discard") == std::string::npos) start += "layout(early_fragment_tests) in;\n";
        start += "#define main mainOfShader\n";
        // The shader's own main has become mainOfShader, and this one counts before calling it, so
        // discarded fragments count too. Eight bits of lights give 0 to 8 lamps, hence nine
        // counts: lights of 5 has two bits set and adds to fragments[2]. The shader must declare
        // lights itself.
        code += R"(
#undef main
layout(std430, binding = 0) buffer Counts { uint fragments[9]; };
void main() {
    atomicAdd(fragments[bitCount(lights & 255)], 1u);
    mainOfShader();
}
)";
    }
    // The code has to begin with the old version line, whose 15 characters are replaced. Vertex
    // shaders get the new version too, since both stages of a program must have the same.
    code.replace(0, version.size(), start);
    const GLchar* const changed = code.c_str();
    static const auto take = own<decltype(glShaderSource)>("glShaderSource");
    take(shader, 1, &changed, nullptr);
}

}  // namespace

DeviceTally::DeviceTally() {
    epoxy_glShaderSource = takeCode;
    epoxy_glDrawElements = drawAndCount;
    epoxy_glDrawElementsInstanced = drawCopiesAndCount;
}

DeviceTally::~DeviceTally() {
    epoxy_glShaderSource = own<decltype(glShaderSource)>("glShaderSource");
    epoxy_glDrawElements = own<decltype(glDrawElements)>("glDrawElements");
    epoxy_glDrawElementsInstanced = own<decltype(glDrawElementsInstanced)>("glDrawElementsInstanced");
    // The next DeviceTally may meet another context, where these program names and this buffer
    // mean nothing.
    tally = {};
}

std::vector<DeviceWork> DeviceTally::take() {
    std::vector<DeviceWork> all;
    if (tally.counts == 0) return all;
    glBindBuffer(GL_SHADER_STORAGE_BUFFER, tally.counts);
    auto* const counted = static_cast<char*>(glMapBufferRange(GL_SHADER_STORAGE_BUFFER, 0, mostPrograms * roomForCounts,
                                                              GL_MAP_READ_BIT | GL_MAP_WRITE_BIT));
    for (auto& [name, program] : tally.programs) {
        // Reads the counts and leaves zeros in their place, which is why the buffer is mapped for
        // writing too.
        std::ranges::copy(std::exchange(*reinterpret_cast<Counts*>(counted + program.place), {}),
                          program.work.fragments.begin());
        if (program.work.draws > 0) all.push_back(program.work);
        // The program itself stays in the map, because its place in the buffer must remain its
        // own.
        program.work = {.shader = program.work.shader};
    }
    glUnmapBuffer(GL_SHADER_STORAGE_BUFFER);
    return all;
}
