#include "world/RidesAlong.h"

#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void RidesAlong::OnEnable() {
    const Ray down{transform.Position() + transform.Forward() * 0.1f, -transform.Forward()};
    const RaycastHit below = Physics().Raycast(down, 0.3f, Layer::Mask(Layer::Default), Triggers::Ignore);
    const auto* moving = below ? below.collider->GetComponentInParent<MovingFloor>() : nullptr;
    floor = moving ? Ref<Transform>(moving->transform) : Ref<Transform>();
    if (floor) place = floor->InverseTransformPoint(transform.Position());
}

void RidesAlong::Update() {
    if (floor) transform.SetPosition(floor->TransformPoint(place));
}

}  // namespace game
