/*
 * Keeps one list of enabled lights, in the order in which they were enabled; onEnable() adds to it
 * and onDisable() takes out.
 */
#include "engine/render/Light.h"

#include <array>
#include <string_view>

#include "engine/scene/Fields.h"

namespace {

std::vector<Light*>& awakeLights() {
    static std::vector<Light*> lights;
    return lights;
}

}  // namespace

// The names must stand in the order of the enum's values.
auto enumNames(LightKind) { return std::array<std::string_view, 2>{"Directional", "Point"}; }

const std::vector<Light*>& Light::allAwake() { return awakeLights(); }
void Light::onEnable() { awakeLights().push_back(this); }
void Light::onDisable() { std::erase(awakeLights(), this); }

void Light::fields(Fields& f) {
    f("kind", kind);
    f("color", color);
    f("intensity", intensity);
    f("range", range);
    f("castsShadow", castsShadow);
    f("shadowBias", shadowBias);
}
