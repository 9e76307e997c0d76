#include "player/JumpButton.h"

#include "catalogue/IGravityGun.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/CanvasSystem.h"
#include "online/session/NetPlayer.h"
#include "player/LocalPlayer.h"
#include "weapons/JeckPackBahavior.h"

namespace game {

namespace {

bool GunIsFree() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    return !gun || !gun->interactableGravyObject;
}

// Returns false while the player looks through a free camera or is stunned, since the body must not fly then.
bool HasFuel() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const NetPlayer* inRoom = NetPlayer::Instance();
    if ((player && player->IsAway()) || (inRoom && inRoom->IsStunned())) return false;
    const auto jetpack = JeckPackBahavior::Instance();
    return jetpack && jetpack->HasFuel();
}

void Jump() {
    if (LocalPlayer* player = LocalPlayer::Instance()) player->OnTryJump();
}

}  // namespace

void JumpButton::OnPointerDown(Pointer& pointer) {
    if (GunIsFree() && _lookJoystick) _lookJoystick->OnPointerDown(pointer);
    _pressed = true;
    if (!HasFuel()) Jump();
}

void JumpButton::OnPointerUp(Pointer& pointer) {
    if (_lookJoystick) _lookJoystick->OnPointerUp(pointer);
    _pressed = Canvases().IsPressed(gameObject);  // by another finger
}

void JumpButton::OnDisable() {
    _pressed = false;
    if (jetpackSound) jetpackSound->volume = 0;  // otherwise it would be heard when the button comes back
}

void JumpButton::Update() {
    if (OwnKeys::Any(Key::Space, &InputDevices::Held)) _pressed = true;
    if (OwnKeys::Any(Key::Space, &InputDevices::Released)) _pressed = false;
    const bool thrusts = _pressed && HasFuel();
    if (jetpackSound)
        jetpackSound->volume = Math::MoveTowards(jetpackSound->volume, thrusts ? 1 : 0, 5 * Time().Delta());
    if (!HasFuel()) {
        if (OwnKeys::Any(Key::Space, &InputDevices::Pressed)) Jump();
        return;
    }
    LocalPlayer* player = LocalPlayer::Instance();
    if (!thrusts || !player) return;
    const auto jetpack = JeckPackBahavior::Instance();
    player->OnTryJeckPack(jetpack->boostForce);
    jetpack->UpdateBoost();
}

}  // namespace game
