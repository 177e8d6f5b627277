/*
 * Puts together the GLSL text for a shader and links it into a program. Both stages start with the
 * view's block and the names of the shader's values; then comes either the common corner stage or
 * the shader's own pixel code. Surface and outline differ in one constant, isOutline. Bindings
 * that stay the same are set once after linking, so that use() has only to switch programs.
 * Locations, units and the block's layout must agree with what Painter and MeshOnDevice set.
 */
#include "engine/render/Program.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/render/Lighting.h"
#include "engine/render/Shader.h"
#include "engine/render/View.h"

namespace {

// The version has to be the very first line of the text. ViewValues is sent as it lies in memory,
// so it must follow std140: the matrices and four vectors take 192 bytes, shadowTexel is at 192,
// pointLightCount at 196, and pointPlaces starts at 208, since arrays are aligned to 16.
constexpr std::string_view beginning = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2DShadow;

layout(std140) uniform View {
    mat4 toDevice;
    mat4 toShadow;
    vec4 eye;
    vec4 forward;
    vec4 sunDirection;
    vec4 sunTint;
    float shadowTexel;
    int pointLightCount;
    vec4 pointPlaces[8];
    vec4 pointColors[8];
};
)";
// The text repeats both numbers as digits, so a change of either constant must stop the build
// here. Eight lamps take the bits up to 128, and 256 is the next.
static_assert(ViewValues::mostPointLights == 8 && View::sunsShadow == 256);

// Normals are turned by the cross products of the matrix's columns. Stretched to double along x,
// these are (1, 0, 0), (0, 2, 0) and (0, 0, 2), so a normal of (1, 1, 0) becomes (1, 2, 0), still
// upright on the stretched slope. The sign turns them back when the thing is mirrored. What leaves
// this stage does not have unit length.
constexpr std::string_view cornerStage = R"(
layout(location = 0) in vec3 cornerPosition;
layout(location = 1) in vec2 cornerUv;
layout(location = 2) in vec4 cornerTint;
layout(location = 3) in vec3 cornerNormal;
layout(location = 4) in vec4 rowX;
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
layout(location = 7) in int reachedByLights;
layout(location = 8) in vec3 cornerOutwards;
out vec2 uv;
out vec4 tint;
out vec3 normal;
out vec3 place;
flat out int lights;

void main() {
    vec4 position = vec4(cornerPosition, 1.0);
    place = vec3(dot(rowX, position), dot(rowY, position), dot(rowZ, position));
    gl_Position = toDevice * vec4(place, 1.0);
    uv = cornerUv + MAIN_OFFSET;
    tint = cornerTint;
    lights = reachedByLights;

    // Normals stay upright on stretched and mirrored things.
    vec3 x = vec3(rowX.x, rowY.x, rowZ.x), y = vec3(rowX.y, rowY.y, rowZ.y), z = vec3(rowX.z, rowY.z, rowZ.z);
    vec3 acrossX = cross(y, z);
    mat3 turned = mat3(acrossX, cross(z, x), cross(x, y)) * sign(dot(x, acrossX));
    normal = turned * cornerNormal;

    if (isOutline) {  // a pixel wide, and more where a model is seen from near
        vec3 outwards = normalize(turned * cornerOutwards);
        // Backwards as well, or what touches would show specks.
        vec3 backwards = forward.w > 0.5 ? forward.xyz : normalize(place - eye.xyz);
        place += outwards * (0.6 + 1.2 * eye.w * gl_Position.w) + backwards * 2.0;
        gl_Position = toDevice * vec4(place, 1.0);
    }
}
)";

constexpr std::string_view pixelInputs = R"(
in vec2 uv;
in vec4 tint;
in vec3 normal;
in vec3 place;
flat in int lights;  // what reaches this thing: a bit for each lamp, and one for the sun's shadow
const int sunsShadow = 256;
out vec4 pixel;
uniform sampler2DShadow shadowDepths;
)";

// The shader's values and texture offsets are one array; its code knows them by name.
std::string namedValues(const Shader& shader) {
    // A name in GLSL cannot contain a space.
    const auto inCode = [](std::string name) {
        std::ranges::replace(name, ' ', '_');
        return name;
    };
    std::string text, mainOffset = "vec2(0.0)";
    size_t place = 0;
    // Two values, the second a number, and one texture become values[0], values[1].x and
    // values[2].xy. Painter sends a material's values as one array, so they must come in this same
    // order. The first texture's offset also moves the uv that the corner stage hands on.
    for (const Shader::Value& value : shader.values)
        text += fmt::format("#define {} values[{}]{}\n", inCode(value.name), place++, value.isNumber ? ".x" : "");
    for (const std::string& texture : shader.textures) {
        if (&texture == &shader.textures.front()) mainOffset = fmt::format("values[{}].xy", place);
        text += fmt::format("#define {}_offset values[{}].xy\n", inCode(texture), place++);
    }
    // GLSL allows no array of size 0, so without values none is declared and its location is -1.
    if (place > 0) text = fmt::format("uniform vec4 values[{}];\n", place) + text;
    return text + "#define MAIN_OFFSET " + mainOffset + "\n";
}

std::string pixelTextures(const Shader& shader) {
    std::string text;
    for (const std::string& texture : shader.textures) text += "uniform sampler2D " + texture + ";\n";
    return text;
}

bool compile(uint32_t program, uint32_t stage, const std::string& code, const std::string& name) {
    const uint32_t shader = glCreateShader(stage);
    const char* text = code.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isFine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
    if (!isFine) {
        // Longer messages are cut to fit.
        char message[1024] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        logError("shader '{}': {}", name, message);
    }
    glAttachShader(program, shader);
    // Only marks it: it lives on as long as it is attached to the program.
    glDeleteShader(shader);
    return isFine;
}

}  // namespace

Program::Program(const Shader& shader, Part part) : program(DeviceHandle::Kind::Program) {
    const uint32_t name = program.get();
    const bool isOutline = part == Part::Outline;
    // A bool is formatted as true or false, which GLSL reads as it stands.
    const std::string start =
        fmt::format("{}const bool isOutline = {};\n{}", beginning, isOutline, namedValues(shader));
    // Line numbers in messages count from the shader's own first line.
    const std::string pixelStage = start + std::string(pixelInputs) + pixelTextures(shader) + "#line 1\n" + shader.code;
    if (!compile(name, GL_VERTEX_SHADER, start + std::string(cornerStage), shader.name)) return;
    if (!compile(name, GL_FRAGMENT_SHADER, pixelStage, shader.name)) return;
    // Tools that look at the device's work find it by this name.
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        const std::string label = shader.name + (isOutline ? " outline" : "");
        glObjectLabelKHR(GL_PROGRAM_KHR, name, -1, label.c_str());
    }
    glLinkProgram(name);
    GLint isFine = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isFine);
    if (!isFine) {
        char message[1024] = "";
        glGetProgramInfoLog(name, sizeof message, nullptr, message);
        logError("shader '{}': {}", shader.name, message);
        return;
    }
    // Reached only if both stages compiled and the linking went well.
    linked = true;
    // glUniform1i sets the program in use. This one stays in use afterwards, so a caller must call
    // use() for the one it wants.
    glUseProgram(name);
    // Binding 0 is where Painter::send() puts the view's values.
    glUniformBlockBinding(name, glGetUniformBlockIndex(name, "View"), 0);
    for (size_t unit = 0; unit < shader.textures.size(); ++unit)
        glUniform1i(glGetUniformLocation(name, shader.textures[unit].c_str()), static_cast<GLint>(unit));
    // If the pixel code reads no shadows, the location is -1, which glUniform1i ignores.
    glUniform1i(glGetUniformLocation(name, "shadowDepths"), shadowUnit);
    values = glGetUniformLocation(name, "values");
}

void Program::use() const { glUseProgram(program.get()); }
