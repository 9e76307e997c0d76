#include "player/CharacterCameraController.h"

#include <algorithm>

#include "player/LookJoystick.h"

namespace game {

void CharacterCameraController::LateUpdate() {
    mouseDelta = LookJoystick::DeltaPos();
    TargetManualRotationAngle += mouseDelta.x;
    TargetVerticalRotation = std::clamp(TargetVerticalRotation - mouseDelta.y, -90.0f, 90.0f);
}

}  // namespace game
