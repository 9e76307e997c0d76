#pragma once

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Lets a thing that has settled fall when the ground under it is taken away. Actors fall too, unless they walk or
// hunt. In a room the device that controls the thing checks this.
class Foothold : public Component {
public:
    void OnEnable() override;

private:
    Routine Watch();
    Routine Ride();
    bool LiesAlive() const;
    bool StandsFirm() const;
    bool TipsOver() const;
    void Fall();
    void KeepVelocity();
    bool HasLostGround() const;
    void FindGround();

    Ref<Transform> ground;
    Vector3 groundPlace;  // where the ground was when the thing came onto it
    bool isOnGround = false;
};

}  // namespace game
