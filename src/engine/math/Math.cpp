/*
 * Mixes colours, inverts and applies placements, and converts, builds and compares rotations on
 * glm's types. Angles go in and out in degrees, while the trigonometry runs in radians. Vectors
 * without length get a plain answer, not a division by zero, mostly by way of normalizedOrZero.
 */
#include "engine/math/Math.h"

#include <algorithm>
#include <cmath>

Color mix(const Color& from, const Color& to, float share) {
    return {std::lerp(from.r, to.r, share), std::lerp(from.g, to.g, share), std::lerp(from.b, to.b, share),
            std::lerp(from.a, to.a, share)};
}

bool Rect::contains(Vec2 point) const {
    // All four edges count as inside, so a point on a shared edge lies in both neighbours.
    return point.x >= x && point.x <= x + width && point.y >= y && point.y <= y + height;
}

Affine Affine::inverse() const {
    // The columns of a placement need not be at right angles (a turned child of a stretched parent), so this is the
    // general inverse; axes of length zero are left out of it.
    const float determinant = glm::determinant(basis);
    if (std::abs(determinant) > 1e-20f) {
        const Mat3 inverted = glm::inverse(basis);
        return {inverted, -(inverted * origin)};
    }
    Mat3 rows(0.0f);
    // Each axis with a length becomes a row divided by its squared length: (2, 0, 0) gives (0.5,
    // 0, 0), which takes 2 back to 1. A flat axis leaves its row zero.
    for (int axis = 0; axis < 3; ++axis) {
        const float squared = glm::dot(basis[axis], basis[axis]);
        if (squared > 1e-20f)
            for (int row = 0; row < 3; ++row) rows[row][axis] = basis[axis][row] / squared;
    }
    return {rows, -(rows * origin)};
}

Bounds transformed(const Bounds& bounds, const Affine& placement) {
    if (bounds.isEmpty()) return bounds;
    const Vec3 center = placement.point(bounds.center());
    const Vec3 half = bounds.size() * 0.5f;
    const Mat3& basis = placement.basis;
    // Absolute values keep the axes from cancelling each other. Half sizes (1, 2, 0) turned by 90
    // degrees about z reach (2, 1, 0).
    const Vec3 reach = glm::abs(basis[0]) * half.x + glm::abs(basis[1]) * half.y + glm::abs(basis[2]) * half.z;
    return {center - reach, center + reach};
}

Quat fromEuler(Vec3 degrees) {
    const Vec3 half = degrees * (radiansPerDegree * 0.5f);
    const Quat x(std::cos(half.x), std::sin(half.x), 0.0f, 0.0f);
    const Quat y(std::cos(half.y), 0.0f, std::sin(half.y), 0.0f);
    const Quat z(std::cos(half.z), 0.0f, 0.0f, std::sin(half.z));
    // Read from the right: z turns first, then x, then y. toEuler takes the same order apart.
    return y * x * z;
}

Vec3 toEuler(const Quat& rotation) {
    const Mat3 m = glm::mat3_cast(glm::normalize(rotation));  // columns; m = Y * X * Z
    // Rounding can push the sine slightly past 1, where asin has no answer.
    const float sineX = std::clamp(-m[2][1], -1.0f, 1.0f);
    Vec3 radians(std::asin(sineX), 0.0f, 0.0f);
    if (std::abs(sineX) < 0.99999f) {
        radians.y = std::atan2(m[2][0], m[2][2]);
        radians.z = std::atan2(m[0][1], m[1][1]);
    } else {  // looking straight up or down: yaw alone tells the rest
        radians.y = std::atan2(-m[0][2], m[0][0]);
    }
    Vec3 degrees = radians * degreesPerRadian;
    for (int axis = 0; axis < 3; ++axis) {
        // Brings angles into the range from 0 up to 360, so -90 becomes 270. Tiny negatives become
        // 0, else rounding would show up as almost 360.
        if (degrees[axis] < -1e-4f)
            degrees[axis] += 360.0f;
        else if (degrees[axis] < 0.0f)
            degrees[axis] = 0.0f;
    }
    return degrees;
}

Vec3 normalizedOrZero(Vec3 vector) {
    const float length = glm::length(vector);
    return length > 1e-6f ? vector / length : Vec3(0.0f);
}

Quat lookRotation(Vec3 forward, Vec3 up) {
    const Vec3 z = normalizedOrZero(forward);
    if (z == Vec3(0.0f)) return Quat();
    Vec3 x = normalizedOrZero(glm::cross(up, z));
    if (x == Vec3(0.0f)) x = normalizedOrZero(glm::cross(std::abs(z.y) > 0.5f ? Vec3(0, 0, -z.y) : Vec3(0, 1, 0), z));
    return glm::normalize(glm::quat_cast(Mat3(x, glm::cross(z, x), z)));
}

float angleBetween(const Quat& from, const Quat& to) {
    // A quaternion and its negative are the same rotation, hence the absolute value.
    const float cosine = std::min(std::abs(glm::dot(from, to)), 1.0f);
    // Differences below about 0.16 degrees count as none.
    return cosine > 0.999999f ? 0.0f : 2.0f * std::acos(cosine) * degreesPerRadian;
}

float angleBetween(Vec3 from, Vec3 to) {
    const Vec3 a = normalizedOrZero(from), b = normalizedOrZero(to);
    if (a == Vec3(0.0f) || b == Vec3(0.0f)) return 0.0f;
    return std::acos(std::clamp(glm::dot(a, b), -1.0f, 1.0f)) * degreesPerRadian;
}

Quat slerp(const Quat& from, const Quat& to, float share) {
    return glm::normalize(glm::slerp(from, to, std::clamp(share, 0.0f, 1.0f)));
}

Quat turnTowards(const Quat& from, const Quat& to, float maxDegrees) {
    const float angle = angleBetween(from, to);
    // At 90 degrees apart and 30 allowed, the share is a third. Equal rotations take the first
    // branch if maxDegrees is not negative, so nothing is divided by zero.
    return angle <= maxDegrees ? to : slerp(from, to, maxDegrees / angle);
}
