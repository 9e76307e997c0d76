#include "vehicles/InitializePlayer.h"

#include "engine/anim/CameraRig.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"

namespace game::Trundor {

bool InitializePlayer::Initialize(VehicleController& vehicle) {
    Vehicle = Ref<VehicleController>(vehicle);
    if (auto* rig = GetComponentInChildren<CameraRig>(true)) {
        rig->follow = rig->lookAt = Ref<Transform>(vehicle.transform);
        rig->Snap();
    }
    if (ViewController* view = ViewController::Instance()) view->mainCamera = baseCamera;
    return true;
}

}  // namespace game::Trundor
