#pragma once

#include "online/session/PlayerState.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// Moves a player in a room: his legs and his view, as the rest of the game sees them. Speeds are in metres a second.
class bl_FirstPersonControllerBase : public bl_RealtimeHelper {
public:
    PlayerState State = PlayerState::Idle;
    bool isControlable = true;
    bool BlockMovement = false;  // the player can neither walk nor look round, but he falls
    float CustomSpeedMult = 1;   // factor on the walking speed
    bool isGrounded = true;
    Vector3 Velocity;  // relative to what the player stands on; horizontal except on ladders

    virtual bool HasMovementInput() const { return false; }

    virtual void MoveToInstantly(Vector3 position) = 0;
    virtual void DoJump() = 0;
    virtual void DoJetpackJump(float force) = 0;          // upwards
    virtual void ApplyVelocity(Vector3 newVelocity) = 0;  // throws the player, or stops him with a zero velocity
};

}  // namespace game::TarnwickOnline
