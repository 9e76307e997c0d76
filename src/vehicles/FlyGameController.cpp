#include "vehicles/FlyGameController.h"

#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasSystem.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"
#include "player/ShootButton.h"
#include "player/UserInputManager.h"

namespace game {

static bool HasKeys() {
    const UserInputManager* input = UserInputManager::Instance();
    return input && input->PlatformType() == PlatformType::PC;
}

void FlyGameController::Start() {
    if (HasKeys() && joystick) joystick->gameObject.SetActive(false);
}

void FlyGameController::ShowShootButton(bool on) {
    if (ShootButton) on&& ModeRules::Current().HasCraftGuns() ? ShootButton->Show() : ShootButton->Hide();
}

void FlyGameController::Update() {
    if (ShootButton && ShootButton->gameObject.ActiveSelf() && !ModeRules::Current().HasCraftGuns())
        ShootButton->Hide();
    if (HasKeys()) {
        if (Input().Pressed(Key::LeftShift)) nitro = true;
        if (Input().Released(Key::LeftShift)) nitro = false;
    }
    looked += LookJoystick::DeltaPos();
    const Vector2 pad = ReadPad();
    if (!HasKeys()) looked += pad;  // on computers the right stick drags the look joystick already
}

// Reads the gamepads. The right stick works like a finger that keeps dragging the view.
Vector2 FlyGameController::ReadPad() {
    constexpr float unitsASecond = 600;
    Vector2 look;
    padMove = {};
    const bool shot = std::exchange(padShoots, false);
    bool boost = false;
    for (const InputDevice* pad : Input().Gamepads()) {
        look += pad->Read("rightStick") * (unitsASecond * Time().Delta());
        padMove += pad->Read("leftStick");
        padShoots |= CountsAsPressed(pad->Read("rightTrigger").x, shot);
        boost |= pad->Read("buttonSouth").x > 0.5f;
    }
    if (boost != std::exchange(padBoosts, boost)) nitro = boost;
    return look;
}

bool FlyGameController::IsShooting() const {
    return ShootButton && ShootButton->gameObject.ActiveSelf() && (padShoots || ShootButton->IsPressed());
}

void FlyGameController::PhysicsStep() {
    const UserInputManager* input = UserInputManager::Instance();
    // GetControlledMoveInput contains the gamepads' sticks on a computer.
    const Vector2 move =
        HasKeys() ? input->GetControlledMoveInput() : padMove + (joystick ? joystick->Direction() : Vector2());
    const Vector2 look = std::exchange(looked, {});
    const auto isHeld = [](const Ref<GameObject>& button) { return button && Canvases().IsPressed(*button); };
    OnLook({look.x, look.y, float(isHeld(rollLeftButton) - isHeld(rollRightButton))});
    OnMove({move.x, move.y, 0}, nitro);
}

void FlyGameController::OnDisable() {
    looked = padMove = {};
    padShoots = padBoosts = false;
    nitro = false;
}

}  // namespace game
