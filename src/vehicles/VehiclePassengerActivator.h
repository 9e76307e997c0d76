#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"
#include "player/CameraControlInput.h"

namespace game {

namespace TarnwickOnline {
class AdvancedCarCameraFollow;
}

namespace Trundor {

// The camera of a passenger. He can look round.
class VehiclePassengerActivator : public Component {
public:
    float _inputSensitivity = 1;
    Ref<Transform> _cameraTarget;  // object that the camera follows
    Ref<Camera> MyCamera;          // the first camera below this object

    void Activate();
    void Deactivate();

    void Wake() override { SetUp(); }
    void Update() override;

private:
    void SetUp();

    Ref<TarnwickOnline::AdvancedCarCameraFollow> _cameraFollow;
    CameraControlInput _cameraControlInput;
    bool _initialized = false;
};

}  // namespace Trundor

}  // namespace game
