#include "player/PlayerMobileInput.h"

#include "engine/input/Input.h"
#include "player/LocalPlayer.h"
#include "player/LookJoystick.h"
#include "player/ShootButton.h"
#include "player/UserInputManager.h"

namespace game {

void PlayerMobileInput::OnEnable() {
    LookJoystick::OnMove->Add(*this, &PlayerMobileInput::OnLook);
    ShootButton::OnAction->Add(*this, &PlayerMobileInput::OnFire);
}

void PlayerMobileInput::OnDisable() {
    LookJoystick::OnMove->Remove(*this, &PlayerMobileInput::OnLook);
    ShootButton::OnAction->Remove(*this, &PlayerMobileInput::OnFire);
}

void PlayerMobileInput::OnLook(Vector2 delta) {
    if (LocalPlayer* player = LocalPlayer::Instance()) player->OnLook(delta);
}

// In a vehicle the body is inactive, and the fire button must not fire the weapon that the player carries.
void PlayerMobileInput::OnFire(FireButtonPressedState state) {
    LocalPlayer* player = LocalPlayer::Instance();
    if (player && player->TargetTransform().gameObject.ActiveInHierarchy()) player->OnTryFire(state);
}

void PlayerMobileInput::Update() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    Vector2 movement = joystick ? joystick->Direction() : Vector2::Zero;
    const UserInputManager* input = UserInputManager::Instance();
    const bool mayMove = !joystick || joystick->Enabled();
    if (mayMove && input && input->PlatformType() == PlatformType::PC) movement += input->GetControlledMoveInput();
    player->OnMove(movement);
}

}  // namespace game
