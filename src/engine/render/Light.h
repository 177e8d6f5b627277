// A light: one directional with a shadow, and point lights with a range. Dropped by quality, see Renderer.
#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

enum class LightKind { Directional, Point };

class Light : public Component {
public:
    LightKind kind = LightKind::Directional;
    Color color;
    float intensity = 1.0f;
    float range = 300.0f;  // of a point light
    bool castsShadow = false;

    void onEnable() override;
    void onDisable() override;
    void fields(Fields& f) override;
};
