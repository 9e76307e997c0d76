#pragma once

// No scene of the game has any of these components.

#include "vehicles/tank/SimpleKit.h"

// The classes of the simple kit under the names that scenes use.
namespace game {

class VehicleController : public TankKit::Car {};
class VehiclesManager : public TankKit::VehicleSwitch {};
class CameraOrbit : public TankKit::OrbitCamera {};
class BillboardFX : public TankKit::Billboard {};

class VehiclesAntiStuckSystem : public TankKit::AntiStuck {};

// Shows some objects of a scene only offline, and others only in rooms.
class VehicleGameModeInitializer : public Component {
public:
    std::vector<Ref<GameObject>> offlineObjects, onlineObjects;

    void Wake() override;
};

}  // namespace game
