#pragma once

// No scene of the game has this component.

#include "engine/anim/CameraRig.h"

namespace game {

// Keeps the camera of the rig on the same object at a fixed height.
class CustomLockCameraY : public Component, public CameraRigStage {
public:
    float m_YPosition = 10;

    Vector3 Correct(Vector3 position) override { return Enabled() ? position.WithY(m_YPosition) : position; }
};

}  // namespace game
