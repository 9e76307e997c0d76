#include "online/session/bl_PlayerAnimations.h"

#include "engine/base/Clock.h"

namespace game::TarnwickOnline {

void bl_PlayerAnimations::Start() { Animator->SetTrigger("Run"); }

void bl_PlayerAnimations::Update() {
    constexpr float follow = 0.1f;  // seconds
    Animator->SetFloat("Speed", IsGrounded ? Velocity.Length() : 0, follow, Time().Delta());
}

void bl_PlayerAnimations::PlayFireAnimation(GunType) {}

void bl_PlayerAnimations::OnGetHit() { Animator->SetTrigger("Hit"); }

}  // namespace game::TarnwickOnline
