/*
 * Gathers what one camera's picture needs before drawing starts: the values for the light, then
 * the shadow's matrix and throwers, and last the things, whose view must already tell of lamps and
 * shadow.
 */
#include "engine/render/Shot.h"

#include "engine/render/Renderer.h"
#include "engine/render/ShadowMap.h"
#include "engine/scene/SceneObject.h"

namespace {

View viewOf(const Camera& camera) {
    const Quat rotation = camera.object().rotation();
    const Mat4 projection = camera.projection();
    View view;
    view.eye = camera.object().position();
    view.right = rotation * Vec3(1, 0, 0);
    view.up = rotation * Vec3(0, 1, 0);
    view.forward = rotation * Vec3(0, 0, 1);
    view.toDevice = projection * camera.view();
    const int height = camera.target ? camera.target->height() : Renderer::screenHeight();
    // With a field of view of 90 degrees projection[1][1] is 1, so at a height of 768 a pixel
    // covers 2 / 768, about 0.0026 units, at a distance of one.
    view.pixelSize = 2.0f / (projection[1][1] * static_cast<float>(height));
    view.layers = camera.layers;
    view.isFlat = camera.orthographic;
    return view;
}

}  // namespace

void Shot::prepare(const Camera& camera, int quality) {
    target = camera.target.get();
    clear = camera.clear;
    background = camera.background;
    View view = viewOf(camera);
    values = ViewValues(view, quality);
    const std::optional<View> sun = shadowView(view, quality);
    if (sun) {
        toSunsDevice = sun->toDevice;
        tellOfShadow(values, *sun, quality);
        throwers.prepare(*sun);
    } else if (toSunsDevice) {
        // Shots are used again: throwers left from a time with a shadow would make otherwise equal
        // shots differ.
        toSunsDevice.reset();
        throwers = {};
    }
    // View holds its lamps as a span, so whatever values.lamps() refers to must outlast the
    // preparing of things.
    view.lamps = values.lamps();
    view.hasShadow = toSunsDevice.has_value();
    things.prepare(view);
}
