#include "online/session/bl_PlayerAnimations.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "online/session/AvatarMoves.h"
#include "online/session/bl_Footstep.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

void bl_PlayerAnimations::Wake() { parts = Ref<bl_PlayerReferences>(GetComponentInParent<bl_PlayerReferences>(true)); }

void bl_PlayerAnimations::Update() {
    if (!Animator) return;
    const float time = Time().Delta();
    FollowMovement(time);
    if (BodyState != lastBodyState) ChangeState();
    Animator->SetInt("BodyState", int(BodyState));
    Animator->SetFloat("Vertical", vertical);
    Animator->SetFloat("Horizontal", horizontal);
    Animator->SetFloat("Speed", movementSpeed);
    Animator->SetFloat("Pace", PaceOf(movementSpeed));
    Animator->SetBool("isGround", IsGrounded || BodyState == PlayerState::Climbing);
    const PlayerFPState hands = FPState == PlayerFPState::FireAiming ? PlayerFPState::Firing : FPState;
    if (hands == PlayerFPState::Reloading && Animator->GetInt("UpperState") != int(hands)) ShowReload();
    Animator->SetInt("UpperState", int(hands));
    Animator->SetInt("GunType", blocked ? -1 : heldType);  // each time, as a ride resets the animator
    if (BodyState == PlayerState::Dropping) TiltWhileDropping(time);

    constexpr float creeping = 0.3f, fastest = 12;  // metres a second; another device may claim more
    if (footstep && bl_GameData::Instance().CalculateNetworkFootSteps && Velocity.Length() >= creeping &&
        BodyState != PlayerState::Sliding && (IsGrounded || BodyState == PlayerState::Climbing)) {
        const float way = std::min(movementSpeed, fastest) * time;
        BodyState == PlayerState::Climbing ? footstep->Climb(way) : footstep->Walk(way);
    }
}

void bl_PlayerAnimations::FollowMovement(float time) {
    const Vector3 local = transform.InverseTransformDirection(Velocity);
    const float part = Math::Clamp01(time * blendSmoothness);
    // On a ladder the legs take the steps of a walk.
    const float ahead = BodyState == PlayerState::Climbing ? local.y : local.z;
    vertical += (ahead - vertical) * part;
    horizontal += (local.x - horizontal) * part;
    movementSpeed += (Velocity.Length() - movementSpeed) * part;
}

void bl_PlayerAnimations::ChangeState() {
    const PlayerState before = std::exchange(lastBodyState, BodyState);
    if (before == PlayerState::Sliding) Animator->CrossFade("Move", 0.2f, 0);
    if (before == PlayerState::Dropping) transform.SetLocalRotation(Quaternion::Identity);
    if (BodyState == PlayerState::Sliding) Animator->Play("Slide", 0);
    if (BodyState != PlayerState::Gliding && BodyState != PlayerState::Dropping) return;
    Animator->Play("EmptyUpper", 1);
    if (BodyState == PlayerState::Gliding) Animator->CrossFade("gliding-1", 0.33f, 0);
}

void bl_PlayerAnimations::TiltWhileDropping(float time) {
    constexpr float fullTilt = 50, steepest = 70;  // metres a second; degrees
    const Quaternion tilted = Quaternion::Euler(Math::Clamp01(Velocity.Length() / fullTilt) * steepest, 0, 0);
    transform.SetLocalRotation(Quaternion::Slerp(transform.LocalRotation(), tilted, 4 * time));
}

// --- The weapon ---

void bl_PlayerAnimations::SetNetworkGun(GunType type, bl_NetworkGun* gun) {
    heldType = gun && type != GunType::None ? int(type) : -1;
    if (Animator) Animator->Play(heldType < 0 || blocked ? "EmptyUpper" : "Equip", 1);
}

// The left hand goes to the belt once for each magazine, or for each round that is put in singly.
void bl_PlayerAnimations::ShowReload() {
    const bl_NetworkGun* seen = parts && parts->playerNetwork ? parts->playerNetwork->CurrenGun() : nullptr;
    const bl_Gun* gun = seen ? seen->LocalGun.Get() : nullptr;
    if (!gun) return;
    const int ways = gun->reloadPer == bl_Gun::ReloadPer::Bullet ? gun->bulletsPerClip : 1;
    Animator->SetFloat("ReloadSpeed", float(ways) / gun->Info().ReloadTime);
    Animator->Play("Holding", 1);
}

void bl_PlayerAnimations::BlockWeapons(int blockState) { blocked = blockState == 1; }

void bl_PlayerAnimations::PlayFireAnimation(GunType type) {
    const char* state = nullptr;
    switch (type) {
        case GunType::Machinegun: state = "RifleFire"; break;
        case GunType::Pistol: state = "PistolFire"; break;
        case GunType::Burst: state = "BurstFire"; break;
        case GunType::Knife: state = "FireKnife"; break;
        case GunType::Shotgun:
        case GunType::Sniper:
        case GunType::Launcher: state = "LauncherFire"; break;
        case GunType::Grenade: state = "Throw"; break;
        default: return;
    }
    if (Animator) Animator->Play(state, 1);
}

void bl_PlayerAnimations::OnGetHit() {
    if (Animator) Animator->Play(Random().Range(0, 2) ? "Right Hit" : "Left Hit", 2);
}

}  // namespace game::TarnwickOnline
