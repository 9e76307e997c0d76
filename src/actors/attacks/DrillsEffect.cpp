#include "actors/attacks/DrillsEffect.h"

#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void DrillsEffect::Start() {
    _startTime = Time().RealNow();
    for (const auto& drill : _drills) {
        if (!drill) continue;
        const Vector3 place = drill->Position();
        if (const auto ground = Physics().Linecast(place + Vector3::Up * 3, place + Vector3::Down * 0.5f,
                                                   Layer::Mask(Layer::Default), Triggers::Ignore))
            drill->SetPosition(ground.point);
    }
}

void DrillsEffect::Update() {
    if (_duration != 0 && Time().RealNow() - _startTime >= _duration) Destroy(gameObject);
}

}  // namespace game
