#pragma once

#include "weapons/legacy/ExplosiveProp.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A gas tank: a hit turns it into a rocket that spins, flies off and blows up when its time is over.
class GasTankScript : public ExplosiveProp {
public:
    float explosionTimer = 1.5f;  // seconds from the hit to the blast
    float thrust = 17;            // along its up direction, metres a second squared
    float spin = 30;              // about that axis, radians a second squared
    float wobble = 3.5f;          // across it, at most
    Ref<GameObject> jet;          // shown while it flies

    void PhysicsStep() override;

protected:
    void SyncHit(bool byBlast) override;  // a blast leaves it no time to fly

private:
    Vector3 twist;
    bool flies = false;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
