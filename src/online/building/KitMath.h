#pragma once

#include <vector>

#include "engine/base/Transform.h"
#include "engine/math/Geometry.h"
#include "engine/render/Renderer.h"

namespace game::BrevaltCOnline {

// Calculations with boxes and grids for the construction kit.
struct MathExtension {
    // Moves a box from an object's own coordinates into the world. Its sides stay parallel to the world's axes, however
    // the object is turned.
    static Bounds GetWorldBounds(const Transform& transform, const Bounds& local);
    // The box around everything that an object shows, measured without its rotation and scale, relative to its
    // position.
    static Bounds GetBounds(GameObject& object, const std::vector<Ref<Renderer>>& ignored = {});
    // The nearest point of a grid; halves are rounded to the even one.
    static Vector3 Grid(float gridSize, float gridOffset, Vector3 position);
    static Vector3 Clamp(Vector3 value, Vector3 low, Vector3 high);
};

}  // namespace game::BrevaltCOnline
