#pragma once

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"

namespace game::TarnwickOnline {

class CarrierLaunch;
class OrbitCamera;
class StartShip_Vehicle;

// Launches each ship that is boarded in the hangar into space, from where it stands. Its pilot sees it from outside.
class HangarLaunch : public Component {
public:
    Bounds hangar;       // in this object's coordinates
    float wayOut = 130;  // metres that a ship is moved by the launch
    Ref<CarrierLaunch> launch;
    Ref<OrbitCamera> view;  // only active during a launch

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void OnBoarded(StartShip_Vehicle& ship);
    void OnLaunched(Body& ship);

    Ref<StartShip_Vehicle> launched;
};

void AddHangarLaunch(GameObject& hangar);

}  // namespace game::TarnwickOnline
