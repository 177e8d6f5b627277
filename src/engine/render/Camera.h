// Looks at the scene along its object's forward direction. All awake cameras draw each frame, in order.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Math.h"
#include "engine/render/Texture.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layer.h"

enum class CameraClear { Color, DepthOnly, Nothing };

class Camera : public Component {
public:
    bool orthographic = false;
    float orthographicSize = 384.0f;  // half the height seen
    float fieldOfView = 60.0f;        // of the height, in degrees
    float nearPlane = 0.3f, farPlane = 1000.0f;
    float aspect = 0.0f;                     // width / height; 0: that of what it draws into
    CameraClear clear = CameraClear::Color;  // a target's depth is always clear at first: it keeps its colours alone
    Color background{0.0f, 0.0f, 0.0f, 1.0f};
    LayerMask layers = LayerMask::all();
    int order = 0;                    // low ones draw first
    std::shared_ptr<Texture> target;  // none: the screen

    // Screen positions are pixels from the lower left; z of a projected point is its distance along the view.
    Ray rayThrough(Vec2 screenPosition) const;  // from the near plane on
    Vec3 toScreen(Vec3 worldPoint) const;
    Vec3 toWorld(Vec3 screenPoint) const;

    void render() const;  // now, once, into the target; the camera's object may be inactive

    Mat4 view() const;
    Mat4 projection() const;

    static const std::vector<Camera*>& inOrder();  // as they draw; some may have been destroyed in this frame

    void onEnable() override;
    void onDisable() override;
    void fields(Fields& f) override;

private:
    Vec2 size() const;                      // in pixels, of what it draws into
    Vec2 halfExtent(float distance) const;  // of what it sees so far away
};
