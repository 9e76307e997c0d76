#pragma once

#include "vehicles/control/CameraControllerBase.h"

namespace game {
class LookJoystick;
}

namespace game::TrundorCOnline {

// The camera behind a car of these scenes. When the player has turned it, it stays like that until the car has driven
// some metres. It keeps in front of walls, and moves back while the car accelerates.
class CameraController : public Trundor::CameraControllerBase {
public:
    float DistanceAfterMouseMove = 5;  // metres

    bool CameraRotatedManually() const { return CurrentDistanceAfterMouseMove > 0; }
    void OnStartRotateCamera(Vector2) { ManualRotation = true; }
    void OnEndRotateCamera(Vector2) { ManualRotation = false; }

    void PhysicsStep() override;
    void LateUpdate() override;

protected:
    void OnSoftMove() override;

private:
    void ChooseRotation();
    void ApplyGForce();

    Ref<LookJoystick> lookJoystick;
    bool ManualRotation = false;
    float CurrentDistanceAfterMouseMove = 0;
    float CarSpeedDelta = 0, PrevCarSpeed = 0;
};

}  // namespace game::TrundorCOnline
