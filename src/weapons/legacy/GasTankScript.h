#pragma once

#include "weapons/legacy/ExplosiveProp.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A gas tank. When it is hit it spins and flies off like a rocket, and explodes after explosionTimer.
class GasTankScript : public ExplosiveProp {
public:
    float explosionTimer = 1.5f;  // seconds from the hit to the blast
    float thrust = 17;            // metres a second squared, along its up direction
    float spin = 30;              // radians a second squared, about its up direction
    float wobble = 3.5f;          // largest random spin about the other axes
    Ref<GameObject> jet;          // shown while the tank flies

    void PhysicsStep() override;

protected:
    void SyncHit(bool byBlast) override;  // a blast makes it explode at once, without a flight

private:
    Vector3 twist;
    bool flies = false;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
