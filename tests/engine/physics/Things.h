#pragma once

#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"

namespace game {

// Makes a box that doesn't move, as ground, wall or step.
inline BoxCollider& MakeBlock(Vector3 center, Vector3 size) {
    auto& object = GameObject::Create("Block");
    object.GetTransform().SetPosition(center);
    return object.AddComponent<BoxCollider>([&](BoxCollider& box) { box.SetSize(size); });
}

// Makes a large floor whose top is at height 0.
inline BoxCollider& MakeGround() { return MakeBlock({0, -5, 0}, {1000, 10, 1000}); }

inline Body& MakeCrate(Vector3 center, float mass = 1, Vector3 size = Vector3::One) {
    Body& body = MakeBlock(center, size).gameObject.AddComponent<Body>();
    body.SetMass(mass);
    return body;
}

inline Body& MakeBall(Vector3 center, float radius = 0.5f, float mass = 1) {
    auto& object = GameObject::Create("Ball");
    object.GetTransform().SetPosition(center);
    object.AddComponent<SphereCollider>().SetRadius(radius);
    Body& body = object.AddComponent<Body>();
    body.SetMass(mass);
    return body;
}

}  // namespace game
