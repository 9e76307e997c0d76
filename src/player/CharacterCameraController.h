#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// Turns the drag of the look area into the angles of a camera rig.
class CharacterCameraController : public Component {
public:
    Vector2 mouseDelta;
    float TargetManualRotationAngle = 0;  // degrees
    float TargetVerticalRotation = 0;     // degrees, -90 to 90

    void LateUpdate() override;
};

}  // namespace game
