#include "online/session/bl_GameInput.h"

#include <optional>

#include "engine/input/Input.h"
#include "online/session/bl_InputData.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"

namespace game::TarnwickOnline {

namespace {

bool MayPlay() { return !*bl_GameInput::isChating && *bl_GameInput::InputFocus == ZarvekInputFocus::Player; }

bool Ask(const char* binding, GameInputType type) {
    if (!MayPlay()) return false;
    bl_InputData& keys = bl_InputData::Instance();
    switch (type) {
        case GameInputType::Down: return keys.GetButtonDown(binding);
        case GameInputType::Up: return keys.GetButtonUp(binding);
        case GameInputType::Hold: return keys.GetButton(binding);
    }
    return false;
}

// Returns nothing while neither key is held.
std::optional<float> KeyAxis(const char* plus, const char* minus) {
    const bl_InputData& keys = bl_InputData::Instance();
    const bool up = keys.GetButton(plus), down = keys.GetButton(minus);
    if (!up && !down) return {};
    return up && down ? 0.5f : up ? 1.0f : -1.0f;
}

// Direction of the left stick, on the screen or on a gamepad.
Vector2 Stick() {
    const MoveJoystick* stick = FindComponent<MoveJoystick>();
    if (stick && stick->Direction() != Vector2::Zero) return stick->Direction();
    Vector2 farthest;
    for (const InputDevice* pad : Input().Gamepads())
        if (const Vector2 way = pad->Read("leftStick"); way.Length() > farthest.Length()) farthest = way;
    return farthest;
}

}  // namespace

float bl_GameInput::Horizontal() { return MayPlay() ? KeyAxis("Right", "Left").value_or(Stick().x) : 0; }
float bl_GameInput::Vertical() { return MayPlay() ? KeyAxis("Forward", "Backward").value_or(Stick().y) : 0; }
float bl_GameInput::MouseX() { return LookJoystick::DeltaPos().x; }
float bl_GameInput::MouseY() { return LookJoystick::DeltaPos().y; }

bool bl_GameInput::Run() {
    const auto side = KeyAxis("Right", "Left"), ahead = KeyAxis("Forward", "Backward");
    if (!side && !ahead) return Stick().Length() >= 0.85f;
    return bl_InputData::Instance().runWithButton ? Ask("Run", GameInputType::Hold) : ahead >= 1;
}

bool bl_GameInput::Jump(GameInputType type) { return Ask("Jump", type); }
bool bl_GameInput::Fire(GameInputType type) { return Ask("Fire", type); }
bool bl_GameInput::Talk(GameInputType type) { return Ask("VoiceTalk", type); }
bool bl_GameInput::GeneralChat(GameInputType type) { return Ask("GeneralChat", type); }
bool bl_GameInput::TeamChat(GameInputType type) { return Ask("TeamChat", type); }

}  // namespace game::TarnwickOnline
