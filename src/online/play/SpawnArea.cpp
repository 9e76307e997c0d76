#include "online/play/SpawnArea.h"

#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::TarnwickOnline {

// Returns the ground near a point. While the navigation mesh is still being built, any scenery below the point counts.
std::optional<Vector3> SpawnArea::GroundNear(Vector3 point) const {
    constexpr float farthest = 20;  // metres
    // Looks from the lower end of the area, as the ground beside a stall is nearer there than its roof.
    if (Navigation().IsBuilt()) return Navigation().Nearest(point.WithY(bounds.Min().y), farthest);
    const RaycastHit ground =
        Physics().Raycast({point, Vector3::Down}, farthest, Layer::Mask(Layer::Default), Triggers::Ignore);
    return ground ? std::optional(ground.point) : std::nullopt;
}

// Whether a player has room there. Movable things and people are not part of the navigation mesh, so they are looked
// for from head to foot. Scenery is only checked at his chest, as it may slope up beside his feet.
static bool IsFree(Vector3 ground) {
    constexpr float radius = 0.4f, height = 1.9f;
    const uint32_t movable = AllLayers & ~Layer::Mask(Layer::Default);
    return Physics().OverlapSphere(ground + Vector3::Up, radius, AllLayers, Triggers::Ignore, 1).empty() &&
           Physics()
               .OverlapCapsule(ground + Vector3::Up * radius, ground + Vector3::Up * (height - radius), radius, movable,
                               Triggers::Ignore, 1)
               .empty();
}

Vector3 SpawnArea::GetPoint() const {
    constexpr int tries = 50;
    for (int i = 0; i < tries; ++i) {
        const auto draw = [](float middle, float reach) { return Random().Range(middle - reach, middle + reach); };
        const Vector3 point{draw(bounds.center.x, bounds.extents.x), draw(bounds.center.y, bounds.extents.y),
                            draw(bounds.center.z, bounds.extents.z)};
        const auto ground = GroundNear(point);
        if (ground && IsFree(*ground)) return *ground;
    }
    return bounds.center;
}

}  // namespace game::TarnwickOnline
