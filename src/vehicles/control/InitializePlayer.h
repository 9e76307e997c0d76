#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game::Trundor {

class Car;
class VehicleController;

// A part of what the player has while he uses a vehicle: his input, his camera, his dashboard, and the object that
// holds them.
class InitializePlayer : public Component {
public:
    Ref<VehicleController> TargetVehicle;  // a vehicle of the scene to which this part binds itself when it starts
    Ref<VehicleController> Vehicle;
    Ref<game::Trundor::Car> Car;  // the same vehicle, if it has an engine
    bool IsInitialized = false;
    Ref<Camera> baseCamera;

    virtual bool Initialize(VehicleController* vehicle);  // false, with an error, for null
    void EnableCamera() { ShowCamera(true); }
    void DisableCamera() { ShowCamera(false); }

    void Start() override;

private:
    void ShowCamera(bool on);
};

}  // namespace game::Trundor
