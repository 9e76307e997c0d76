// Changing the weapon, and where and how large the player's body is.
#include "weapons/Character.h"
#include "core/Layers.h"
#include "core/scene/IKAttachments.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/AHashes.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/Movement.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/look/CameraLook.h"
#include "weapons/motion/Motion.h"
#include "weapons/motion/MotionApplier.h"

namespace game::Ombrevo::Kestrune {

void Character::OnTryInventoryNext(WeaponType type, bool fromRespawn) {
    if (!inventory || !gameObject.ActiveInHierarchy() || (!fromRespawn && !CanChangeWeapon())) return;
    StartRoutine(Equip(type));
    _equippingWeaponType = type;
    OnChangedWeapon->Raise(type);
}

Routine Character::Equip(WeaponType type) {
    if (!holstered) {
        holstering = true;
        if (characterAnimator) {
            characterAnimator->SetBool(AHashes::Holstered, true);
            co_await While([this] { return holstering; });
        }
    }
    if (characterAnimator) {
        characterAnimator->SetBool(AHashes::Holstered, false);
        characterAnimator->Play("Unholster", layerHolster, 0);
    }
    const auto* weapon = inventory->GetWeaponByType(type);
    if (!weapon) co_return;
    if (!ikAttachmentsManager) ikAttachmentsManager = GetComponent<IKAttachmentsManager>();
    if (ikAttachmentsManager) ikAttachmentsManager->SetAttachments(weapon->GetComponent<IKAttachmentsHandler>());
    inventory->Equip(type);
    RefreshWeaponSetup();
}

void Character::SetPosToSpawnPoint() {}

Routine Character::HoldAtSpawnPoint() {
    const double end = Time().RealNow() + 2;
    while (Time().RealNow() < end) {
        if (!lastSpawnPoint)
            SetPosToSpawnPoint();
        else if (Vector3::Distance(transform.Position(), lastSpawnPoint->Position()) > 1)
            SetPosition(lastSpawnPoint->Position());
        co_await NextFrame();
    }
}

void Character::SetPosAndRotToSpawnPoint_PvpArena() {}

void Character::SetPosition(Vector3 position) {
    auto* controller = GetComponent<CharacterController>();
    if (movement) movement->SetEnabled(false);
    SetEnabled(false);
    if (controller) controller->SetEnabled(false);
    transform.SetPosition(position);
    SetEnabled(true);
    if (movement) movement->SetEnabled(true);
    if (controller) controller->SetEnabled(true);
}

void Character::Scale(float factor) {
    if (transform.LocalScale().x == factor) return;
    Tweens::Kill(transform);
    Tweens::Scale(transform, factor, 0.15f);
    if (movement) movement->speedWalking = movement->DefaultWalkingSpeed() + (factor == 1 ? 0 : factor * 1.5f);
}

bool Character::IsInsideShield() const { return false; }

void Character::EnableJumpMotion() {
    if (_jumpMotionEnabled) return;
    _jumpMotionEnabled = true;
    for (const auto& motion : {_jumpMotion, _landMotion})
        if (motion) motion->SetAlpha(1);
}

void Character::DisableJumpMotion() {
    if (!_jumpMotionEnabled) return;
    _jumpMotionEnabled = false;
    for (const auto& motion : {_jumpMotion, _landMotion})
        if (motion) motion->SetAlpha(0);
}

}  // namespace game::Ombrevo::Kestrune
