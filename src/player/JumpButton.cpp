#include "player/JumpButton.h"

#include "catalogue/InteractableGravyObject.h"
#include "catalogue/WeaponGravyGun.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "weapons/Character.h"
#include "weapons/JeckPackBahavior.h"

namespace game {

using Ombrevo::Kestrune::Character;

namespace {

bool GunIsFree() {
    const Ref<WeaponGravyGun> gun = WeaponGravyGun::Instance();
    return !gun || !gun->interactableGravyObject;
}

bool HasFuel() {
    const auto jetpack = JeckPackBahavior::Instance();
    return jetpack && jetpack->HasFuel();
}

void Jump() {
    if (const auto player = Character::Instance()) player->OnTryJump();
}

}  // namespace

void JumpButton::OnPointerDown(Pointer& pointer) {
    if (GunIsFree() && _lookJoystick) _lookJoystick->OnPointerDown(pointer);
    _pressed = true;
    if (!HasFuel()) Jump();
}

void JumpButton::OnPointerUp(Pointer&) {
    if (GunIsFree() && _lookJoystick) _lookJoystick->CancellPress();
    _pressed = false;
}

void JumpButton::Update() {
    if (Input().Held(Key::Space)) _pressed = true;
    if (Input().Released(Key::Space)) _pressed = false;
    const bool thrusts = _pressed && HasFuel();
    if (jetpackSound)
        jetpackSound->volume = Math::MoveTowards(jetpackSound->volume, thrusts ? 1 : 0, 5 * Time().Delta());
    if (!HasFuel()) {
        if (Input().Pressed(Key::Space)) Jump();
        return;
    }
    const auto player = Character::Instance();
    if (!thrusts || !player) return;
    const auto jetpack = JeckPackBahavior::Instance();
    player->OnTryJeckPack(jetpack->boostForce);
    jetpack->UpdateBoost();
}

}  // namespace game
