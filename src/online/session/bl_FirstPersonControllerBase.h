#pragma once

#include "engine/physics/CharacterController.h"
#include "online/session/PlayerState.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// The legs and the neck of a player in a room, as the rest of the game sees them. Speeds are in metres a second.
class bl_FirstPersonControllerBase : public bl_RealtimeHelper {
public:
    PlayerState State = PlayerState::Idle;
    bool isControlable = true;
    bool BlockMovement = false;  // he can neither walk nor look round, but he falls
    float CustomSpeedMult = 1;   // of his walking speed
    bool isGrounded = true;
    Vector3 Velocity;                   // over what he stands on; level
    Vector3 PlatformVelocity;           // of what he stands on and is carried along by
    bool IsOnExternalPlatform = false;  // something carries him

    virtual bool HasMovementInput() const { return false; }
    // Carried along while he stands still: he does not seem to walk.
    bool SuppressExternalMotionAnimation() const { return IsOnExternalPlatform && !HasMovementInput(); }

    virtual void MoveToInstantly(Vector3 position) = 0;
    virtual void DoJump() = 0;
    virtual void DoJetpackJump(float force) = 0;          // upwards
    virtual void ApplyVelocity(Vector3 newVelocity) = 0;  // he is thrown, or stopped with a zero velocity
    virtual void MoveCharacterController(Vector3 way) {
        if (auto* body = GetComponent<CharacterController>()) body->Move(way);
    }
};

}  // namespace game::TarnwickOnline
