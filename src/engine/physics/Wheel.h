#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/NotCopied.h"

namespace engine {

// The grip of a tyre, as a part of its load, by its slip. Up to the extremum the tyre holds; beyond it slides, and its
// grip falls to that of the asymptote. Forward slip is how much faster the tyre runs than the ground (1: twice as
// fast); sideways slip is the angle between the tyre and its way, in radians.
struct WheelFriction {
    float extremumSlip = 0.4f, extremumValue = 1;
    float asymptoteSlip = 0.8f, asymptoteValue = 0.5f;
    float stiffness = 1;  // multiplies the grip: 0 is ice
};

struct Suspension {
    float spring = 35000;         // newtons a metre
    float damper = 4500;          // newtons at one metre a second
    float targetPosition = 0.5f;  // position in which the spring rests: 0 fully out, 1 fully in
};

// The place where a wheel touches the ground.
struct WheelHit {
    Ref<Collider> collider;
    Vector3 point;
    Vector3 normal;
    Vector3 forwardDirection, sidewaysDirection;  // directions in which it rolls and slides, along the ground
    float force = 0;                              // newtons on the ground
    float forwardSlip = 0, sidewaysSlip = 0;      // compare WheelFriction
};

// A sprung wheel of the body above it. It hangs below its object's position, rolls along the object's forward
// direction, and drives, brakes and steers the body. The visible wheel is placed by the game with GetPose.
class Wheel : public Component {
public:
    Vector3 center;  // place of the wheel when its spring is fully in, in the object's own coordinates
    float radius = 0.5f;
    float mass = 20;
    float damping = 0.25f;            // slows a wheel that turns by itself: newton metres at one radian a second
    float suspensionDistance = 0.3f;  // metres from fully in to fully out
    float forcePointDistance = 0;  // metres above the lowest point of the resting wheel where the ground's force acts
    Suspension suspension;
    WheelFriction forwardFriction;
    WheelFriction sidewaysFriction{0.2f, 1, 0.5f, 0.75f, 1};

    float motorTorque = 0;  // newton metres; any value but 0 keeps the body awake
    float brakeTorque = 0;
    float steerAngle = 0;  // degrees, positive to the right

    bool IsGrounded() const { return state->grounded; }
    const WheelHit* GroundHit() const { return state->grounded ? &state->hit : nullptr; }
    float Rpm() const;                                        // turns a minute, positive forward
    float Angle() const { return state->angle; }              // radians that it has turned
    float Compression() const { return state->compression; }  // metres by which the spring is pressed in
    // The pose of the visible wheel in the world: with suspension, steering and rolling.
    Pose GetPose() const;
    // Sets into how many parts a physics step is cut, below and above a speed of the body in metres a second.
    void SetSubsteps(float speed, int below, int above);

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    friend class PhysicsWorld;
    class Vehicle;
    // Called before each step. Sorts the wheels by their vehicles.
    static void Drive(std::vector<Wheel*>& wheels, float seconds);
    struct State {
        Ref<Body> mount;  // the vehicle; null until the wheel looks for it
        bool grounded = false;
        WheelHit hit;
        float spin = 0;         // radians a second
        float angle = 0;        // radians turned
        float compression = 0;  // metres from fully out
        // Versions of the transforms of the body and the ground when the wheel last looked for the ground.
        uint32_t body = ~0u, ground = 0;
        uint32_t surroundings = 0;  // Vehicle::Surroundings when the vehicle last looked; only its first wheel has them
    };

    float substepSpeed = 5;
    int substepsBelow = 5, substepsAbove = 1;
    detail::NotCopied<State> state;
};

}  // namespace engine
