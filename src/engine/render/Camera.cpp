/*
 * Keeps the enabled cameras in drawing order and converts between world, view and screen.
 * halfExtent() gives the scale for projection(), toScreen() and toWorld(), so what is drawn and
 * what is pointed at agree; rayThrough() builds on toWorld(). Nothing is cached: each call works
 * from the current fields and the object's current place.
 */
#include "engine/render/Camera.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>

#include "engine/render/Renderer.h"
#include "engine/scene/Fields.h"
#include "engine/scene/SceneObject.h"

namespace {

std::vector<Camera*>& awakeCameras() {
    static std::vector<Camera*> cameras;
    return cameras;
}

constexpr float smallest = 1e-4f;

// Where a camera is set up wrongly, or a position is no number, the answers are useless but finite.
float finite(float value) { return std::isfinite(value) ? value : 0.0f; }
float above(float value, float least) { return std::isfinite(value) && value > least ? value : least; }

}  // namespace

auto enumNames(CameraClear) { return std::array<std::string_view, 3>{"Color", "DepthOnly", "Nothing"}; }

void Camera::fields(Fields& f) {
    f("orthographic", orthographic);
    f("orthographicSize", orthographicSize);
    f("fieldOfView", fieldOfView);
    f("nearPlane", nearPlane);
    f("farPlane", farPlane);
    f("aspect", aspect);
    f("clear", clear);
    f("background", background);
    f("layers", layers);
    f("order", order);
}

void Camera::onEnable() { awakeCameras().push_back(this); }
void Camera::onDisable() { std::erase(awakeCameras(), this); }

const std::vector<Camera*>& Camera::inOrder() {
    std::vector<Camera*>& cameras = awakeCameras();
    // `order` can change at any time, so it is checked on each call. The sort is stable: cameras
    // of equal order stay as they were enabled.
    if (!std::ranges::is_sorted(cameras, {}, &Camera::order)) std::ranges::stable_sort(cameras, {}, &Camera::order);
    return cameras;
}

Vec2 Camera::size() const {
    const Vec2 pixels =
        target ? Vec2(target->width(), target->height()) : Vec2(Renderer::screenWidth(), Renderer::screenHeight());
    // At least one pixel each way, as halfExtent() and toWorld() divide by this.
    return glm::max(pixels, Vec2(1.0f));
}

// With a field of view of 90 degrees, a distance of 10 and 1600 x 800 pixels, the height is
// tan(45°) * 10 = 10 and the result (20, 10). An orthographic camera ignores the distance.
Vec2 Camera::halfExtent(float distance) const {
    const Vec2 pixels = size();
    const float ratio = above(aspect, 0.0f) > 0.0f ? aspect : pixels.x / pixels.y;
    const float angle = std::clamp(finite(fieldOfView), 0.01f, 179.0f) * radiansPerDegree;
    const float height = orthographic ? above(orthographicSize, smallest) : std::tan(angle * 0.5f) * distance;
    return {height * ratio, height};
}

Mat4 Camera::view() const {
    // The transpose of a rotation is its inverse. The object's scale is left out.
    const Mat3 axes = glm::transpose(glm::mat3_cast(object().rotation()));
    Mat4 result(axes);
    result[3] = Vec4(-(axes * object().position()), 1.0f);
    return result;
}

Mat4 Camera::projection() const {
    // The device looks along +z too: depth runs from -1 at the near plane to 1 at the far one.
    const Vec2 half = halfExtent(1.0f);
    // Perspective divides by depth, so its near plane must lie in front of the camera; an
    // orthographic one may be at 0 or behind.
    const float front = orthographic ? finite(nearPlane) : above(nearPlane, smallest);
    const float back = above(farPlane, front + smallest);
    Mat4 result(0.0f);
    result[0][0] = 1.0f / half.x;
    result[1][1] = 1.0f / half.y;
    if (orthographic) {
        result[2][2] = 2.0f / (back - front);
        result[3][2] = -(back + front) / (back - front);
        result[3][3] = 1.0f;
    } else {
        // With planes at 1 and 3 these are 2 and -3: depth 1 gives (2 - 3) / 1 = -1, and depth 3
        // gives (6 - 3) / 3 = 1.
        result[2][2] = (back + front) / (back - front);
        result[3][2] = -2.0f * back * front / (back - front);
        result[2][3] = 1.0f;
    }
    return result;
}

Ray Camera::rayThrough(Vec2 screenPosition) const {
    const float start = orthographic ? finite(nearPlane) : above(nearPlane, smallest);
    const Vec3 origin = toWorld(Vec3(screenPosition, start));
    const Vec3 forward = object().forward();
    if (orthographic) return {origin, forward};
    // The second point lies one unit deeper under the same pixel. If the two coincide, the ray
    // goes straight ahead.
    const Vec3 direction = normalizedOrZero(toWorld(Vec3(screenPosition, start + 1.0f)) - origin);
    return {origin, direction == Vec3(0.0f) ? forward : direction};
}

Vec3 Camera::toScreen(Vec3 worldPoint) const {
    const Vec3 seen(view() * Vec4(worldPoint, 1.0f));
    // A point beside the camera's own position has no place on the screen; it gets one far outside.
    const float distance = std::abs(seen.z) < smallest ? std::copysign(smallest, seen.z) : seen.z;
    // Behind a perspective camera the extent is negative and the position comes out mirrored;
    // callers can tell by the negative z of the result.
    const Vec2 share = Vec2(seen) / halfExtent(distance);
    const Vec2 pixels = (share * 0.5f + 0.5f) * size();
    return {finite(pixels.x), finite(pixels.y), finite(seen.z)};
}

Vec3 Camera::toWorld(Vec3 screenPoint) const {
    // Undoes toScreen(): pixel 1200 of 1600 is 1200 / 1600 * 2 - 1 = 0.5, halfway from the centre
    // to the right edge.
    const Vec2 share = Vec2(finite(screenPoint.x), finite(screenPoint.y)) / size() * 2.0f - 1.0f;
    const float distance = finite(screenPoint.z);
    const Vec3 seen(share * halfExtent(distance), distance);
    return object().position() + object().rotation() * seen;
}

void Camera::render() const { Renderer::draw(*this); }
