#include "vehicles/control/InitializePlayer.h"

#include "engine/base/Log.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

bool InitializePlayer::Initialize(VehicleController* vehicle) {
    Vehicle = Ref<VehicleController>(vehicle);
    Car = Ref<Trundor::Car>(dynamic_cast<Trundor::Car*>(vehicle));
    IsInitialized = vehicle;
    if (!vehicle) Log::Error("Error initialize player: Car is null");
    return IsInitialized;
}

void InitializePlayer::Start() {
    if (TargetVehicle) Initialize(TargetVehicle.Get());
}

void InitializePlayer::ShowCamera(bool on) {
    if (baseCamera) baseCamera->gameObject.SetActive(on);
}

}  // namespace game::Trundor
