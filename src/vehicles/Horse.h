#pragma once

#include "engine/physics/RaycastHit.h"
#include "vehicles/CarController.h"
#include "vehicles/RidingSound.h"

namespace game {

// A horse to ride. It has the car's rider, health and fire, but walks instead of rolling.
class Horse : public Trundor::CarController {
public:
    Ref<Animator> _animator;                       // "Move", and "Speed" from 0 to 1
    float _maxSpeed = 12;                          // metres a second
    float _acceleration = 10, _deceleration = 14;  // metres a second squared
    float _turnSpeed = 140;                        // degrees a second at full speed
    // The horse looks for ground this far down, from below its middle and its four corners.
    uint32_t _groundMask = ~0u;
    float _groundCheckDistance = 0.35f;
    Vector3 _groundCheckExtents{0.35f, 0, 0.8f};
    Ref<AudioSource> _gallopingSFX;
    RidingSound galloping;

    float _currentSpeed = 0;  // metres a second, negative backwards

    bool VehicleIsGrounded() const override { return bool(FindGround()); }
    void VehiclePhysicsUpdate() override;
    void SetPlayerIn(bool inside) override;
    void ResetVehicle() override;

    void Wake() override;
    void PhysicsStep() override;
    void Update() override;
    void OnCollisionStay(const Collision& collision) override;

private:
    RaycastHit FindGround() const;  // empty in the air
    Vector3 DeckVelocity() const;   // of the train or ferry that carries the horse, otherwise zero
    void Walk(float forward, float steer);
    void Stand();
};

}  // namespace game
