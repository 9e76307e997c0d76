// The parts of Character that change the weapon and the place and size of the body.
#include "player/Character.h"
#include "catalogue/WeaponGravyGun.h"
#include "content/SaveManager.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Tween.h"
#include "engine/base/Routine.h"
#include "engine/data/Preferences.h"
#include "engine/physics/CharacterController.h"
#include "modes/arena/pvp/PvpArenaArcsMap.h"
#include "player/GravyButton.h"
#include "player/ShootButton.h"
#include "player/iOSSaves.h"
#include "scene/Map.h"
#include "weapons/AHashes.h"
#include "weapons/Inventory.h"
#include "weapons/Movement.h"
#include "weapons/PlayerShield.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/look/CameraLook.h"
#include "weapons/motion/Motion.h"
#include "weapons/motion/MotionApplier.h"

namespace game::Ombrevo::Kestrune {

HandTool Character::InHand() const {
    const WeaponBehaviour* held = inventory ? inventory->GetEquipped() : nullptr;
    return held ? held->tool : HandTool::None;
}

bool Character::Take(HandTool tool) {
    if (InHand() == tool && !holstered && !holstering) return true;
    const auto* carried = dynamic_cast<Inventory*>(inventory.Get());
    if (!carried) return false;
    for (const Ref<WeaponBehaviour>& weapon : carried->Weapons())
        if (weapon && weapon->tool == tool) return OnTryInventoryNext(weapon->weaponType, true);
    return false;
}

IGravityGun* Character::GravityGun() const { return WeaponGravyGun::Instance().Get(); }

bool Character::OnTryInventoryNext(WeaponType type, bool fromRespawn) {
    if (!inventory || !gameObject.ActiveInHierarchy() || (!fromRespawn && !CanChangeWeapon())) return false;
    StartRoutine(Equip(type));
    _equippingWeaponType = type;
    OnChangedWeapon->Raise(type);
    return true;
}

Routine Character::Equip(WeaponType type) {
    HandOverControls(type);
    if (PutAway()) co_await While([this] { return holstering; });
    DrawWeapon();
    const auto* weapon = inventory->GetWeaponByType(type);
    if (!weapon) co_return;
    HoldGrips(weapon);
    CutOffActions();
    inventory->Equip(type);
    RefreshWeaponSetup();
    OnToolChanged->Raise(InHand());
    if (characterAnimator) characterAnimator->SetBool(AHashes::Reloading, false);
}

// Lets the gravity gun drop what it holds, and shows the buttons for the new weapon.
void Character::HandOverControls(WeaponType type) {
    if (!gravyButton) gravyButton = FindComponent<GravyButton>(true);
    const auto gun = WeaponGravyGun::Instance();
    if (gun && gravyButton) {
        gun->Throw();
        gun->SwitchBuildingMode(false);
        type == WeaponType::GravyGun ? gravyButton->Show() : gravyButton->Hide();
    }
    // The gun throws things only until it is put away: the catalogue and other screens bring it back to place them.
    if (gun && gun->red && type != WeaponType::GravyGun) StartRoutine(gun->ChangeColor(true));
    if (auto* button = ShootButton::Instance(); button && !(type == WeaponType::GravyGun && gun && gun->red))
        button->Show();
}

void Character::SetPosToSpawnPoint() {
    const auto map = Map::Instance();
    if (!map || *SaveManager::isLoading) return;
    if (iOSSaves::LastGameType() != Map::GameType::Editor) {
        if (const Transform* point = map->PlayerSpawnPointMission()) transform.SetPosition(point->Position());
        return;
    }
    const auto& points = map->PlayerSpawnPoints();
    if (points.empty()) return;
    const int opened = Preferences().GetInt(map->PrefsName(), 0);
    const Ref<Transform>& point = points[size_t(std::max(opened, 0)) % points.size()];
    if (!point) return;
    transform.SetPosition(point->Position());
    FaceTo(point->EulerAngles().y);
}

// Looks slightly down, so that the player sees ground on which he can place something.
void Character::FaceTo(float yaw) { LookAlong(Quaternion::Euler(12, yaw, 0)); }

void Character::LookAlong(Quaternion view) {
    auto* look = GetComponentInChildren<CameraLook>(true);
    if (!look) return;
    const Vector3 turn = view.EulerAngles();
    const Quaternion pitch = Quaternion::Euler(turn.x, 0, 0);
    look->transform.SetLocalRotation(pitch);
    look->SetRotation(pitch, Quaternion::Euler(0, turn.y, 0));
}

Vector3 Character::Velocity() const { return movement ? movement->GetVelocity() : Vector3(); }

void Character::ApplyVelocity(Vector3 newVelocity) {
    if (movement) movement->ApplyVelocity(newVelocity);
}

// Keeps the body from touching anything while a map is being loaded. The player's saved place is known only at the end,
// and until then he must not knock over what is built where he waits.
Routine Character::WaitForSavedMap() {
    const Ref<CharacterController> body(GetComponent<CharacterController>());
    if (body) body->SetDetectsCollisions(false);
    while (*SaveManager::isLoading) co_await NextFrame();
    if (body) body->SetDetectsCollisions(true);
}

void Character::SetPosAndRotToSpawnPoint_PvpArena() {
    const auto map = PvpArenaArcsMap::Instance();
    if (!map || !map->CameraPoint || *SaveManager::isLoading) return;
    transform.SetPosition(map->GetCameraPosition());
    LookAlong(map->CameraPoint->Rotation());
}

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

const PlayerShield* Character::Shield() const {
    for (const auto* shield : FindComponents<PlayerShield>())
        if (shield->IsObjectInShield(transform.Position())) return shield;
    return nullptr;
}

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
