/*
 * Gathers what shaders need to know of a view's light: one sun and the point lights that are
 * brightest at the eye. Both come from the list of awake lights, and the quality decides how many
 * of them count; at 0 there are none, and fixed daylight takes the sun's place.
 */
#include "engine/render/Lighting.h"

#include <algorithm>

#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr Vec3 towardsDaylight{-0.45f, 0.75f, -0.48f};
constexpr float skyBrightness = 0.55f;
// The quality is the index, so it must be from 0 to 3.
constexpr std::array<size_t, 4> pointLightsByQuality = {0, 2, 4, ViewValues::mostPointLights};

Vec4 colorOf(const Light& light) { return Vec4(light.color.r, light.color.g, light.color.b, 1.0f) * light.intensity; }

}  // namespace

const Light* findSun() {
    const auto isSun = [](const Light* light) { return light->isAwake() && light->kind == LightKind::Directional; };
    const auto found = std::ranges::find_if(Light::allAwake(), isSun);
    return found == Light::allAwake().end() ? nullptr : *found;
}

ViewValues::ViewValues(const View& view, int quality)
    : toDevice(view.toDevice), eye(view.eye, view.pixelSize), forward(view.forward, view.isFlat ? 1.0f : 0.0f) {
    const Light* sun = quality > 0 ? findSun() : nullptr;
    sunDirection = Vec4(sun ? -sun->object().forward() : glm::normalize(towardsDaylight), 0.0f);
    // Paints look as they were mixed on a bright day.
    sunTint = glm::mix(Vec4(1.0f), (sun ? colorOf(*sun) : Vec4(skyBrightness)) / skyBrightness, 0.6f);

    // Point lights after the first 64 in the list aren't considered, however near.
    std::array<const Light*, 64> lamps;
    size_t lampCount = 0;
    for (const Light* light : Light::allAwake())
        if (light->isAwake() && light->kind == LightKind::Point && light->range > 0.0f && lampCount < lamps.size())
            lamps[lampCount++] = light;
    const size_t shown = std::min(lampCount, pointLightsByQuality[static_cast<size_t>(quality)]);
    // Falls with the square of the distance: intensity 1 and range 300 give 0.25 at 600 units.
    // Distances below one unit count as one, which avoids a division by zero.
    const auto brightness = [&](const Light* light) {
        const Vec3 away = light->object().position() - view.eye;
        return light->intensity * light->range * light->range / std::max(glm::dot(away, away), 1.0f);
    };
    // Only the first few places need order; the rest stay unsorted.
    std::partial_sort(lamps.begin(), lamps.begin() + shown, lamps.begin() + lampCount,
                      [&](const Light* a, const Light* b) { return brightness(a) > brightness(b); });
    pointLightCount = static_cast<int>(shown);
    for (size_t i = 0; i < shown; ++i) {
        // The range is above zero, for others were left out of the list.
        pointPlaces[i] = Vec4(lamps[i]->object().position(), 1.0f / lamps[i]->range);
        pointColors[i] = colorOf(*lamps[i]);
    }
}
