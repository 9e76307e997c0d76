#include "actors/attacks/DrillsEffect.h"

#include <algorithm>
#include <cmath>

#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void DrillsEffect::Start() {
    _startTime = Time().RealNow();
    for (const auto& drill : _drills) {
        if (!drill) continue;
        const Vector3 place = drill->Position();
        const auto found = Physics().RaycastAll({place + Vector3::Up * 3, Vector3::Down}, 3.5f,
                                                Layer::Mask(Layer::Default), Triggers::Ignore);
        // The nearest surface is the ground: in a house the floor, not the roof.
        const auto ground =
            std::ranges::min_element(found, {}, [&](const RaycastHit& hit) { return std::abs(hit.point.y - place.y); });
        if (ground != found.end()) drill->SetPosition(ground->point);
    }
}

void DrillsEffect::Update() {
    if (_duration != 0 && Time().RealNow() - _startTime >= _duration) Destroy(gameObject);
}

}  // namespace game
