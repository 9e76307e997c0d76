#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

// How the first-person player moves, for his character and for the view motions.
class MovementBehaviour : public Component {
public:
    virtual float GetLastJumpTime() const = 0;  // game time; 0 after landing
    virtual float GetMultiplierForward() const = 0;
    virtual float GetMultiplierSideways() const = 0;
    virtual float GetMultiplierBackwards() const = 0;
    virtual Vector3 GetVelocity() const = 0;
    virtual bool IsGrounded() const = 0;
    virtual bool WasGrounded() const = 0;  // in the previous frame
    virtual bool IsJumping() const = 0;
    virtual bool CanCrouch(bool newCrouching) const = 0;
    virtual bool IsCrouching() const = 0;
    virtual void Jump() = 0;
    virtual void JeckPackBoost(float boost) = 0;
    virtual void Crouch(bool newCrouching) = 0;
    virtual void TryCrouch(bool newCrouching) = 0;  // waits with standing up until there is room
    virtual void TryToggleCrouch() = 0;
};

}  // namespace game::Ombrevo::Kestrune
