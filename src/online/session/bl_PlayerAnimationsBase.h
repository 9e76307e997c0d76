#pragma once

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/math/Vector.h"
#include "online/session/GunType.h"
#include "online/session/PlayerState.h"

namespace game::TarnwickOnline {

class bl_NetworkGun;

// Animates the body in which others see a player, by what he does.
class bl_PlayerAnimationsBase : public Component {
public:
    Ref<engine::Animator> Animator;
    PlayerState BodyState = PlayerState::Idle;
    PlayerFPState FPState = PlayerFPState::Idle;
    bool IsGrounded = true;
    Vector3 Velocity;  // metres a second, in the world

    virtual void SetNetworkGun(GunType type, bl_NetworkGun* gun) = 0;
    virtual void PlayFireAnimation(GunType type) = 0;
    virtual void OnGetHit() = 0;
    virtual void BlockWeapons(int blockState) = 0;  // 1: the hands are empty
};

}  // namespace game::TarnwickOnline
