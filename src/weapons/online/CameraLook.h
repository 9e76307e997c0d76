#pragma once

// No scene of the game has it: players of rooms are in online/session/.

#include "engine/net/NetworkView.h"
#include "weapons/look/CameraLook.h"

namespace game::OmbrevoCOnline::Kestrune {

// Looks round for the player whose device it is, and shows the others where he looks.
class CameraLook : public Ombrevo::Kestrune::CameraLook, public Streamed {
public:
    Quaternion RotationCharacter() const { return rotationCharacter; }
    void SetRotationCharacter(Quaternion rotation) { rotationCharacter = rotation; }

    void Stream(NetworkStream& stream) override { stream.Sync(_netRotation); }

    void LateUpdate() override;

private:
    Quaternion _netRotation;  // of the camera, as it travels
};

}  // namespace game::OmbrevoCOnline::Kestrune
