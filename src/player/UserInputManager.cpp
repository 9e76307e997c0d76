#include "player/UserInputManager.h"

#include "core/LoggerHelper.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "player/ShootButton.h"
#include "vehicles/TanksControlls.h"

namespace game {

void UserInputManager::AwakeSingleton() {
    const bool computer = Platform().device.kind == DeviceKind::Computer;
    LoggerHelper::Log(computer ? "[UserInputManager] is GooglePlayGames PlatformType = PC"
                               : "[UserInputManager] is PlatformType = Mobile");
    platformType = computer ? game::PlatformType::PC : game::PlatformType::Mobile;
}

void UserInputManager::Update() {
    if (platformType != game::PlatformType::PC) return;
    keyboardMove = {};
    if (Input().Held(Key::A)) keyboardMove += Vector2::Left;
    if (Input().Held(Key::D)) keyboardMove += Vector2::Right;
    if (Input().Held(Key::W)) keyboardMove += Vector2::Up;
    if (Input().Held(Key::S)) keyboardMove += Vector2::Down;
    if (keyboardMove != Vector2::Zero) return;
    for (const InputDevice* pad : Input().Gamepads())
        if (const Vector2 stick = pad->Read("leftStick"); stick.Length() > keyboardMove.Length()) keyboardMove = stick;
}

bool UserInputManager::ShootButtonPressed() const {
    const ShootButton* button = ShootButton::Instance();
    return button && button->IsPressed();
}

Vector2 UserInputManager::GetControlledMoveInput() const {
    if (platformType == game::PlatformType::PC) return keyboardMove;
    const TanksControlls* stick = TanksControlls::Instance();
    if (!stick) stick = FindComponent<TanksControlls>();
    return stick ? Vector2::ClampLength({stick->HorizontalValue, stick->VerticalValue}, 1) : Vector2::Zero;
}

}  // namespace game
