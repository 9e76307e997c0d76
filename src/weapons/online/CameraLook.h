#pragma once

// No scene of the game has this component: the players of rooms are in online/session/.

#include "engine/net/NetworkView.h"
#include "weapons/look/CameraLook.h"

namespace game::OmbrevoCOnline::Kestrune {

// Turns the view of this device's player, and shows on the other devices where he looks.
class CameraLook : public Ombrevo::Kestrune::CameraLook, public Streamed {
public:
    Quaternion RotationCharacter() const { return rotationCharacter; }
    void SetRotationCharacter(Quaternion rotation) { rotationCharacter = rotation; }

    void Stream(NetworkStream& stream) override { stream.Sync(_netRotation); }

    void LateUpdate() override;

private:
    Quaternion _netRotation;  // rotation of the camera that is sent and received
};

}  // namespace game::OmbrevoCOnline::Kestrune
