#include "engine/input/OnScreenControl.h"

#include "engine/input/Input.h"

namespace engine {

void OnScreenControl::Send(float value) {
    sent = {value, 0};
    isVector = false;
    if (!controlPath.empty()) Input().SetControl(controlPath, value);
}

void OnScreenControl::Send(Vector2 value) {
    sent = value;
    isVector = true;
    if (controlPath.empty()) return;
    Input().SetControl(controlPath + "/x", value.x);
    Input().SetControl(controlPath + "/y", value.y);
}

void OnScreenControl::OnDisable() {
    if (sent == Vector2::Zero) return;
    if (isVector)
        Send(Vector2::Zero);
    else
        Send(0.0f);
}

}  // namespace engine
