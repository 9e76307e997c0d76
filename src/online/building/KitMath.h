#pragma once

#include <vector>

#include "engine/base/Transform.h"
#include "engine/math/Geometry.h"
#include "engine/render/Renderer.h"

namespace game::BrevaltCOnline {

// Boxes and grids of the construction kit.
struct MathExtension {
    // A box of the object in the world. It stays along the world's axes, however the object is turned.
    static Bounds GetWorldBounds(const Transform& transform, const Bounds& local);
    // Round all that an object shows, as if it stood unturned and in its true size; seen from its place.
    static Bounds GetBounds(GameObject& object, const std::vector<Ref<Renderer>>& ignored = {});
    // The nearest place of a grid; halves go to the even one.
    static Vector3 Grid(float gridSize, float gridOffset, Vector3 position);
    static Vector3 Clamp(Vector3 value, Vector3 low, Vector3 high);
};

}  // namespace game::BrevaltCOnline
