#include "online/session/bl_GameInput.h"

#include <optional>

#include "engine/input/Input.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"
#include "player/UserInputManager.h"

namespace game::TarnwickOnline {

namespace {

bool MayPlay() { return !*bl_GameInput::isChating && *bl_GameInput::InputFocus == ZarvekInputFocus::Player; }

bool AskKey(Key key, GameInputType type) {
    if (!MayPlay()) return false;
    switch (type) {
        case GameInputType::Down: return Input().Pressed(key);
        case GameInputType::Up: return Input().Released(key);
        case GameInputType::Hold: return Input().Held(key);
    }
    return false;
}

// Nothing while neither key is held.
std::optional<float> KeyAxis(Key plus, Key minus) {
    const bool up = Input().Held(plus), down = Input().Held(minus);
    if (!up && !down) return {};
    return up && down ? 0.5f : up ? 1.0f : -1.0f;
}

// The left thumb's, or a gamepad's.
Vector2 Stick() {
    const MoveJoystick* stick = FindComponent<MoveJoystick>();
    if (stick && stick->Direction() != Vector2::Zero) return stick->Direction();
    for (const InputDevice* pad : Input().Gamepads())
        if (const Vector2 way = pad->Read("leftStick"); way.Length() > 0.2f) return way;
    return {};
}

}  // namespace

float bl_GameInput::Horizontal() { return MayPlay() ? KeyAxis(Key::D, Key::A).value_or(Stick().x) : 0; }
float bl_GameInput::Vertical() { return MayPlay() ? KeyAxis(Key::W, Key::S).value_or(Stick().y) : 0; }
float bl_GameInput::MouseX() { return LookJoystick::DeltaPos().x; }
float bl_GameInput::MouseY() { return LookJoystick::DeltaPos().y; }

bool bl_GameInput::Run() {
    const auto side = KeyAxis(Key::D, Key::A), ahead = KeyAxis(Key::W, Key::S);
    return side || ahead ? ahead >= 1 : Stick().Length() >= 0.85f;
}

bool bl_GameInput::Jump(GameInputType type) { return AskKey(Key::Space, type); }

}  // namespace game::TarnwickOnline
