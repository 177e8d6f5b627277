// A light: one directional with a shadow, and point lights with a range. Dropped by quality, see Renderer.
#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

enum class LightKind { Directional, Point };

class Light : public Component {
public:
    LightKind kind = LightKind::Directional;  // shines along its object's forward direction
    Color color;
    float intensity = 1.0f;  // of the sun of a bright day 0.55
    float range = 300.0f;    // of a point light
    bool castsShadow = false;
    float shadowBias = 20.0f;  // hundredths of a unit by which shadows shrink, so that a surface throws none on itself

    static const std::vector<Light*>& allAwake();

    void onEnable() override;
    void onDisable() override;
    void fields(Fields& f) override;
};
