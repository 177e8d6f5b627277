// Vectors, rotations and colours. The space is left-handed: x right, y up, z away from the viewer; yaw turns +z
// towards +x. Angles are degrees.
#pragma once

#define GLM_FORCE_CTOR_INIT  // a vector without a value is zero, a rotation without one turns nothing
#include <cstring>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat3x3.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat3 = glm::mat3;
using Mat4 = glm::mat4;
using Quat = glm::quat;

constexpr float degreesPerRadian = 57.29578f;
constexpr float radiansPerDegree = 0.017453292f;

struct Color {
    float r = 1.0f, g = 1.0f, b = 1.0f, a = 1.0f;

    static constexpr Color fromBytes(int red, int green, int blue) {
        return {static_cast<float>(red) / 255.0f, static_cast<float>(green) / 255.0f, static_cast<float>(blue) / 255.0f,
                1.0f};
    }

    bool operator==(const Color&) const = default;
};
inline Color operator*(const Color& color, float factor) {
    return {color.r * factor, color.g * factor, color.b * factor, color.a * factor};
}
Color mix(const Color& from, const Color& to, float share);

struct Rect {
    float x = 0.0f, y = 0.0f, width = 0.0f, height = 0.0f;

    bool contains(Vec2 point) const;
};

// A box along the axes; empty until something is added.
struct Bounds {
    Vec3 low{1e30f}, high{-1e30f};

    bool isEmpty() const { return low.x > high.x; }
    Vec3 size() const { return isEmpty() ? Vec3(0.0f) : high - low; }
    Vec3 center() const { return isEmpty() ? Vec3(0.0f) : (low + high) * 0.5f; }
    void add(Vec3 point) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    void add(const Bounds& other) {
        low = glm::min(low, other.low);
        high = glm::max(high, other.high);
    }
};

struct Ray {
    Vec3 origin;
    Vec3 direction{0.0f, 0.0f, 1.0f};  // of length 1
};

// A placement: where a local point, turned and scaled, comes to lie.
struct Affine {
    Mat3 basis{1.0f};
    Vec3 origin;

    Vec3 point(Vec3 local) const { return basis * local + origin; }
    Vec3 direction(Vec3 local) const { return basis * local; }
    Affine inverse() const;  // a flat placement has none: its flat axes read as zero
};
Affine operator*(const Affine& outer, const Affine& inner);

// The four columns of a placement, each worked on at once. The fourth number of a column means nothing.
class AffineColumns {
public:
    using Column [[gnu::vector_size(16)]] = float;

    explicit AffineColumns(const Affine& from)
        : x(at(from, 0)), y(at(from, 3)), z(at(from, 6)), origin(__builtin_shuffle(at(from, 8), Order{1, 2, 3, 0})) {}

    Column direction(Vec3 local) const { return x * local.x + y * local.y + z * local.z; }
    Column point(Vec3 local) const { return direction(local) + origin; }

private:
    using Order [[gnu::vector_size(16)]] = int;
    static_assert(sizeof(Affine) == 12 * sizeof(float));

    static Column at(const Affine& from, size_t number) {
        Column column;
        std::memcpy(&column, reinterpret_cast<const char*>(&from) + number * sizeof(float), sizeof column);
        return column;
    }

    Column x, y, z, origin;
};

inline Affine operator*(const Affine& outer, const Affine& inner) {
    const AffineColumns columns(outer);
    Affine product;
    for (int axis = 0; axis < 3; ++axis) {  // each writes a number too many, which belongs to the next
        const AffineColumns::Column column = columns.direction(inner.basis[axis]);
        std::memcpy(reinterpret_cast<char*>(&product) + axis * sizeof(Vec3), &column, sizeof column);
    }
    const AffineColumns::Column origin = columns.point(inner.origin);
    product.origin = {origin[0], origin[1], origin[2]};
    return product;
}
Bounds transformed(const Bounds& bounds, const Affine& placement);

// Euler angles turn about the fixed axes z, then x, then y. Reading back gives 0 to 360.
Quat fromEuler(Vec3 degrees);
Vec3 toEuler(const Quat& rotation);

// Safe for input of length zero, which turns nothing.
Vec3 normalizedOrZero(Vec3 vector);
Quat lookRotation(Vec3 forward, Vec3 up = {0.0f, 1.0f, 0.0f});
Quat turnTowards(const Quat& from, const Quat& to, float maxDegrees);
float angleBetween(const Quat& from, const Quat& to);
float angleBetween(Vec3 from, Vec3 to);
Quat slerp(const Quat& from, const Quat& to, float share);  // share is clamped to 0..1
