#pragma once

#include <vector>

#include "vehicles/control/InitializePlayer.h"

namespace game::Trundor {

// The object of the player in a vehicle. It is made when he gets in, binds all its parts to the vehicle and goes when
// he gets out. Its first child holds everything that is switched off while he looks through another camera.
class PlayerController : public InitializePlayer {
public:
    std::vector<Ref<InitializePlayer>> InitializeObjects;

    bool Initialize(VehicleController* vehicle) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnOutFromCar(bool out);
    void OnEnterVehicle();
};

}  // namespace game::Trundor
