#pragma once

#include "engine/math/Quaternion.h"

namespace engine {

struct Ray {
    Vector3 origin;
    Vector3 direction = Vector3::Forward;  // of length 1

    Vector3 At(float distance) const { return origin + direction * distance; }
};

// A box along the world's axes.
struct Bounds {
    Vector3 center;
    Vector3 extents;  // half the size

    static Bounds FromMinMax(Vector3 low, Vector3 high) { return {(low + high) * 0.5f, (high - low) * 0.5f}; }
    Vector3 Min() const { return center - extents; }
    Vector3 Max() const { return center + extents; }
    Vector3 Size() const { return extents * 2.0f; }
    void Encapsulate(Vector3 point) { *this = FromMinMax(Vector3::Min(Min(), point), Vector3::Max(Max(), point)); }
    void Encapsulate(const Bounds& other) {
        Encapsulate(other.Min());
        Encapsulate(other.Max());
    }
    bool Contains(Vector3 point) const;
    bool Intersects(const Bounds& other) const;
    // Distance at which the ray enters the box, or a negative number when it misses.
    float Raycast(const Ray& ray) const;
    Vector3 ClosestPoint(Vector3 point) const { return Vector3::Max(Min(), Vector3::Min(Max(), point)); }
};

// A rectangle with its lower left corner and its size.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    Vector2 Center() const { return {x + width * 0.5f, y + height * 0.5f}; }
    Vector2 Size() const { return {width, height}; }
    bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
};

}  // namespace engine
