#include "weapons/online/Character.h"

#include <algorithm>

#include "core/GlobalSettings.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/base/World.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetPlayer.h"
#include "player/GravyButton.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/input/CharacterControls.h"
#include "weapons/online/Inventory.h"
#include "weapons/online/Movement.h"
#include "weapons/online/SeenBody.h"

namespace game::OmbrevoCOnline::Kestrune {

namespace {

// Positions in the inventory of a player in a room.
namespace Position {
constexpr int GravityGun = 5, ReloadsAfterEveryShot = 6, FlameThrower = 8, WaterGun = 9;
}

}  // namespace

void Character::Wake() {
    NetView = ViewOf(gameObject);
    MovementController = GetComponent<Movement>();
    if (cameraWorld) AudioReverb = Ref<ReverbZone>(cameraWorld->GetComponent<ReverbZone>());
    if (NetView) gameObject.name = "Player_" + std::to_string(NetView->Id());
    ArmedCharacter::Wake();
    if (inventory) takenPosition = inventory->GetEquippedIndex();
    if (IsOwn())
        instance = Ref<Character>(this);
    else
        BecomeCopy();
}

// Turns this character into the copy of another player: no cameras and keys of its own, and a body that others can see.
void Character::BecomeCopy() {
    if (cameraWorld) cameraWorld->gameObject.SetActive(false);
    if (cameraDepth) cameraDepth->gameObject.SetActive(false);
    if (characterAnimator) {
        characterAnimator->gameObject.SetLayerInTree(Layer::Character);
        if (auto* body = GetComponentInChildren<SeenBody>(true)) body->Show(characterAnimator->transform);
    }
    if (auto* controls = GetComponent<Ombrevo::Kestrune::CharacterControls>()) controls->SetEnabled(false);
}

void Character::OnEnable() {
    ArmedCharacter::OnEnable();
    AnimationEndedReload();
}

// --- Commands of the player's controls ---

void Character::OnTryFire(FireButtonPressedState state) {
    if (state != FireButtonPressedState::Press) {
        holdingButtonFire = state == FireButtonPressedState::Begin;
        shotsFired = 0;
        return;
    }
    if (!CanPlayAnimationFire() || !equippedWeapon) return;
    if (!equippedWeapon->HasAmmunition())
        FireEmpty();
    else if (!equippedWeapon->IsAutomatic() && IsNextShotDue())
        Fire();
}

void Character::Fire() {
    CountShot();
    equippedWeapon->Fire(SpreadMultiplier());
    const int position = inventory->GetEquippedIndex();
    if (characterAnimator && position != Position::FlameThrower && position != Position::WaterGun)
        characterAnimator->CrossFadeSeconds("Fire", 0.05f, layerOverlay);
    if (equippedWeapon->HasAmmunition()) {
        if (equippedWeapon->IsBoltAction()) StartBolt();
    } else if (equippedWeapon->GetAutomaticallyReloadOnEmpty()) {
        StartRoutine(ReloadAutomatically());
    }
    if (position == Position::ReloadsAfterEveryShot) PlayEmptyReload();
}

Routine Character::ReloadAutomatically() {
    const Ref<Ombrevo::Kestrune::WeaponBehaviour> weapon = equippedWeapon;
    co_await Seconds(weapon->GetAutomaticallyReloadOnEmptyDelay());
    if (weapon && weapon == equippedWeapon && !reloading) PlayReloadAnimation();
}

// Inspecting the weapon is not possible in rooms.
void Character::OnTryInspect(const ActionContext&) { AnimationEndedInspect(); }

void Character::OnLook(Vector2 input) {
    if (IsOwn()) ArmedCharacter::OnLook(input);
}

float Character::LookSensitivity() const { return std::min(GlobalSettings::LookSensitivity(), 0.2f); }

// --- Changing the weapon ---

bool Character::CanChangeWeapon() const { return !IsOwn() || ArmedCharacter::CanChangeWeapon(); }

void Character::OnTryInventoryNext(int position) {
    const auto* carried = dynamic_cast<Inventory*>(inventory.Get());
    if (!carried || !carried->Has(position) || !gameObject.ActiveInHierarchy() || !CanChangeWeapon()) return;
    takenPosition = position;
    changing.Stop();  // copies of other players may be told to change again during a change
    changing = StartRoutine(Equip(position));
}

Routine Character::Equip(int position) {
    if (IsOwn()) {
        _changeWeaponToId = position;
        HandOverControls(position);
    }
    if (PutAway()) co_await While([this] { return holstering; });
    DrawWeapon();
    auto& carried = dynamic_cast<Inventory&>(*inventory);
    HoldGrips(carried.GetWeaponByIndex(position));
    carried.Equip(position);
    RefreshWeaponSetup();
}

// Lets the gravity gun drop what it holds, and shows its button only while the player holds that gun.
void Character::HandOverControls(int position) const {
    const NetPlayer* player = NetPlayer::Instance();
    TarnwickOnline::WeaponGravyGun* gun = player ? player->WeaponGravyGun.Get() : nullptr;
    if (gun && gun->SelectedItem && position != Position::GravityGun) gun->Throw();
    if (auto* button = FindComponent<GravyButton>(true))
        position == Position::GravityGun ? button->Show() : button->Hide();
}

void Character::Stream(NetworkStream& stream) {
    if (stream.IsWriting()) {
        stream.Write(std::exchange(_changeWeaponToId, -1));
        return;
    }
    const int position = stream.Read<int>();
    if (position != takenPosition) OnTryInventoryNext(position);
}

// Sends the current weapon again, since a new player sees all others with their first weapon.
void Character::OnPlayerEntered(Player&) {
    if (IsOwn()) _changeWeaponToId = takenPosition;
}

}  // namespace game::OmbrevoCOnline::Kestrune
