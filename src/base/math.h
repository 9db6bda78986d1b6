/*
 * Small value types for points, sizes, rectangles, colours and affine transforms. They are copied
 * freely, own nothing, and compare field by field. A default transform changes nothing, and a
 * default colour has every channel full.
 */
#pragma once

#include <cstdint>

namespace base {

struct Vec2 {
    float x = 0;
    float y = 0;

    Vec2() = default;
    Vec2(float x, float y) : x(x), y(y) {}
    template <class P>
        requires requires(const P& point) {
            point.x;
            point.y;
        }
    // Takes any type with x and y; explicit, so that such a point never turns into a Vec2
    // unnoticed.
    explicit Vec2(const P& point) : x(point.x), y(point.y) {}  // a point of the core

    Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
    Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
    Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
    // Exact, without tolerance: results of different calculations may differ in the last bit.
    bool operator==(const Vec2&) const = default;
    float length() const;
};

struct Size {
    float width = 0;
    float height = 0;
    bool operator==(const Size&) const = default;
};

// Edges count as inside.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    // A negative width or height contains no point.
    bool contains(Vec2 point) const;
    bool intersects(const Rect& other) const;
    bool operator==(const Rect&) const = default;
};

struct Color3 {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    bool operator==(const Color3&) const = default;
};

struct Color4 {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    uint8_t a = 255;

    Color4() = default;
    Color4(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    // Not explicit, so a Color3 can be passed where a Color4 is wanted, and is then opaque.
    Color4(Color3 colour, uint8_t a = 255) : Color4(colour.r, colour.g, colour.b, a) {}
    bool operator==(const Color4&) const = default;
};

struct Color4f {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;
    bool operator==(const Color4f&) const = default;
};

// x' = a·x + c·y + x0, y' = b·x + d·y + y0
struct Transform {
    float a = 1;
    float b = 0;
    float c = 0;
    float d = 1;
    float x = 0;
    float y = 0;

    // With a = d = 2 and x = 10, the point (3, 1) becomes (16, 2).
    Vec2 apply(Vec2 point) const { return {a * point.x + c * point.y + x, b * point.x + d * point.y + y}; }
    Transform inverse() const;  // of a flattened one: the identity

    // First inner, then this.
    Transform operator*(const Transform& inner) const {
        // The inner offset is a point and gets this transform's offset as well; the other four
        // fields only get its linear part. Scale 2 with x = 10, times an inner x = 3, gives x =
        // 16. Swapping the factors gives another result.
        const Vec2 origin = apply({inner.x, inner.y});
        return {a * inner.a + c * inner.b,
                b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,
                b * inner.c + d * inner.d,
                origin.x,
                origin.y};
    }
};

}  // namespace base
