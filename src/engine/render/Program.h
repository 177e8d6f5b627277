// A shader on the graphics device: how it draws a surface, or the outline around it.
#pragma once

#include "engine/render/DeviceHandle.h"

struct Shader;

class Program {
public:
    enum class Part { Surface, Outline };
    Program(const Shader& shader, Part part);

    bool isUsable() const { return linked; }  // no, if its code has a fault, which was reported
    bool isOfThisDevice() const { return static_cast<bool>(program); }
    void use() const;
    int valuesPlace() const { return values; }

    // Corners as Mesh and DrawList hold them, and a row of places.
    enum Attribute { Position, Uv, Tint, Normal, FirstRow, Lights = FirstRow + 3, Outwards };
    static constexpr int shadowUnit = 7;  // the textures of materials come before it

private:
    DeviceHandle program;
    bool linked = false;
    int values = -1;
};
