#pragma once

// No scene of the game has any of these.

#include "online/session/NetCore.h"
#include "vehicles/tank/SimpleKit.h"

// The names by which scenes know the simple kit.
namespace game {

class VehicleController : public TankKit::Car {};
class VehiclesManager : public TankKit::VehicleSwitch {};
class CameraOrbit : public TankKit::OrbitCamera {};
class BillboardFX : public TankKit::Billboard {};

class VehiclesAntiStuckSystem : public TankKit::AntiStuck {
protected:
    Component* Owner() const override { return GetComponentInParent<TankKit::Car>(true); }
};

// Shows some objects of a scene only offline, and others only in rooms.
class VehicleGameModeInitializer : public Component {
public:
    std::vector<Ref<GameObject>> offlineObjects, onlineObjects;

    void Wake() override {
        const bool inRoom = TarnwickOnline::NetCore::IsOnline();
        for (const auto& object : offlineObjects)
            if (object) object->SetActive(!inRoom);
        for (const auto& object : onlineObjects)
            if (object) object->SetActive(inRoom);
    }
};

}  // namespace game
