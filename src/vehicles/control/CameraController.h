#pragma once

#include "player/CameraControlInput.h"
#include "vehicles/control/CameraControllerBase.h"

namespace game {
class CombatActorBase;
}

namespace game::Trundor {

// The camera behind the player's vehicle. It turns by itself behind the vehicle, with a lead in a drift, or as the
// player drags it.
class CameraController : public CameraControllerBase {
public:
    bool _returnCameraToLookForward = true;  // the view turns back once the player lets go; not with a tornado
    float speed = 30;                        // how fast the camera takes its place, a second

    bool Initialize(VehicleController* vehicle) override;
    void SoftMoveCamera() override { UpdateActiveCamera(false); }  // PlaceView lets it glide in each frame

    void PhysicsStep() override;
    void LateUpdate() override;
    void OnDisable() override;

protected:
    Vector3 FindTargetPoint() const override;
    void OnReady() override;
    float VehicleSpeed() const override;

private:
    void PlaceView(float seconds);
    void ReadDrag();
    void TurnBehindVehicle();
    void Turn(float seconds);
    void Follow(float seconds);
    void LookFromSeat(float seconds);
    void HideDriversHead(bool hidden) const;  // a camera in its place would look into it

    bool _cameraRotatedManually = false;
    CameraControlInput _cameraControlInput;
    Vector2 dragged;             // how far the player has dragged since the finger went down, in pixels
    float keepsView = 0;         // seconds for which the view stays as the mouse has turned it
    Ref<CombatActorBase> actor;  // the actor that the player rides
    Quaternion fromSeat;         // direction in which the player looks from his seat
};

}  // namespace game::Trundor
