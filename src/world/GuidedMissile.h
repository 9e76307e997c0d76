#pragma once

#include "world/Rocket.h"

namespace game {

// A rocket that the player steers with the look area, through the eyes of a camera behind it, until it explodes.
class GuidedMissile : public Rocket {
public:
    float lookRotationSpeed = 12;  // degrees a second for each unit of drag in a usual frame
    Ref<Transform> cameraTransform;
    Vector3 cameraOffset{0, 0.6f, -3};

    void ActivateMissile();
    void DeactivateMissile();  // gives the player the view and controls back
    void Explosion(Vector3 normal) override;

    void Start() override;
    void OnEnable() override;
    void OnDisable() override { DeactivateMissile(); }
    void Update() override;
    void PhysicsStep() override;

private:
    Vector2 dragged;  // drag since the last physics step
};

}  // namespace game
