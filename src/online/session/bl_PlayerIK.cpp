#include "online/session/bl_PlayerIK.h"

#include "core/Ground.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "online/session/AvatarMoves.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

namespace {

// Place of the right hand with a weapon of this kind, from the middle of the chest, in the direction of the look.
Vector3 PlaceOfGrip(GunType type) {
    switch (type) {
        case GunType::Pistol:
        case GunType::ToolGun:
        case GunType::BalloonGun:
        case GunType::Shocker: return {0.1f, 0.2f, 0.48f};
        case GunType::Launcher: return {0.26f, 0.22f, 0.2f};
        default: return {0.2f, 0.08f, 0.26f};
    }
}

// Place of the right hand while the player looks along the barrel, measured in the same way.
Vector3 PlaceBeforeEye(GunType type) {
    switch (type) {
        case GunType::Pistol: return {0.02f, 0.36f, 0.48f};
        case GunType::Launcher: return {0.2f, 0.3f, 0.22f};
        default: return {0.06f, 0.32f, 0.34f};
    }
}

}  // namespace

void bl_PlayerIK::Wake() {
    parts = Ref<bl_PlayerReferences>(GetComponentInParent<bl_PlayerReferences>(true));
    if (animator) animator->OnPosed.Add(*this, &bl_PlayerIK::Pose);
}

void bl_PlayerIK::Pose() {
    const bl_PlayerAnimationsBase* body = parts ? parts->playerAnimations.Get() : nullptr;
    if (!body) return;
    const float time = Time().Delta();
    if (HeadLookTarget) {
        constexpr float quickness = 8;
        if (animator->look.weight == 0) animator->look.position = HeadLookTarget->Position();
        animator->look.position = Vector3::Lerp(animator->look.position, HeadLookTarget->Position(), quickness * time);
        animator->look.weight = 1;
        animator->look.body = 0.35f;
    }
    Aim(time);
    constexpr float standing = 0.1f;  // metres a second
    const bool stands = body->IsGrounded && body->Velocity.Length() <= standing;
    PlaceFoot(HumanBone::LeftFoot, animator->leftFoot, stands, time);
    PlaceFoot(HumanBone::RightFoot, animator->rightFoot, stands, time);
}

void bl_PlayerIK::Aim(float time) {
    const bl_PlayerNetwork* network = parts->playerNetwork.Get();
    const bl_NetworkGun* gun = network ? network->CurrenGun() : nullptr;
    const GunType type = gun && gun->LocalGun ? gun->LocalGun->WeaponType : GunType::None;
    const PlayerFPState hands = parts->playerAnimations->FPState;
    const AnimatorStateInfo arms = animator->CurrentState(1);
    const bool moves = arms.Is("Throw") || arms.Is("Equip");  // the animation needs both arms
    const bool points = ControlArmsWithIK && gun && HeadLookTarget && type != GunType::Knife && !moves &&
                        hands != PlayerFPState::Running && hands != PlayerFPState::Reloading;
    pointing = Math::MoveTowards(pointing, points ? 1 : 0, (moves ? 20 : 6) * time);
    const bool aims = hands == PlayerFPState::Aiming || hands == PlayerFPState::FireAiming;
    aiming = Math::MoveTowards(aiming, aims ? 1 : 0, 7 * time);
    LimbTarget &right = animator->rightHand, &left = animator->leftHand;
    right.positionWeight = right.rotationWeight = left.positionWeight = left.rotationWeight = pointing;
    const Transform* chest = animator->GetBone(HumanBone::Chest);
    if (pointing <= 0 || !points || !chest) return;

    const Vector3 middle = chest->Position();
    const float kick = KickOf(*animator);
    const Quaternion aim = Quaternion::LookRotation(animator->look.position - (middle + Vector3::Up * 0.3f)) *
                           Quaternion::Euler(-kick, 0, 0);
    constexpr float back = 0.006f;  // metres that the weapon moves back for each degree
    right.position =
        middle + aim * (Vector3::Lerp(PlaceOfGrip(type), PlaceBeforeEye(type), aiming) + Vector3::Back * (back * kick));
    right.rotation = aim;
    if (gun->LeftHandPosition) {
        // Place of the left grip when the right hand holds the gun at its new place.
        const Transform& hand = *gun->transform.Parent();
        const Vector3 grip = hand.InverseTransformPoint(gun->LeftHandPosition->Position());
        const Quaternion handAtRest = Quaternion::Euler(-90, 0, 0);
        left.position = right.position + aim * (handAtRest * grip);
        left.rotation = aim * Quaternion::Euler(0, 50, -70);
    } else {
        left.position = right.position + aim * Vector3(-0.05f, -0.03f, 0.02f);
        left.rotation = aim * Quaternion::Euler(0, 25, -20);
    }
}

void bl_PlayerIK::PlaceFoot(HumanBone bone, LimbTarget& target, bool stands, float time) const {
    const Transform* foot = animator->GetBone(bone);
    RaycastHit ground;
    if (foot && stands)
        ground = FindGround({foot->Position() + Vector3::Up * FootHeight, Vector3::Down}, 2 * FootHeight);
    const float weight = Math::MoveTowards(target.positionWeight, ground ? 1 : 0, (ground ? 10 : 4) * time);
    target.positionWeight = target.rotationWeight = weight;
    if (!ground) return;
    target.position = ground.point + Vector3::Up * TerrainOffset;
    target.rotation =
        Quaternion::LookRotation(Vector3::ProjectOnPlane(transform.Forward(), ground.normal), ground.normal);
}

}  // namespace game::TarnwickOnline
