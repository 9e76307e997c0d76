#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"
#include "online/vehicles/VehicleSeats.h"

namespace game {

class CharacterHealth;

namespace Trundor {

// What all driven things have in common.
class VehicleController : public Component {
public:
    bool isCharacter = false;  // a rideable actor
    bool IsWeapon = false;     // stands still and shoots
    bool IsPublicTransport = false;
    bool BlockControl = false;
    bool playerInside = false;
    Ref<GameObject> playerModel;
    Ref<Camera> baseCamera;  // that watches it while the player drives
    Ref<CharacterHealth> characterHealth;
    Ref<TarnwickOnline::VehicleSeats> Seats;  // without them there is always room

    void SetPlayerIn(bool inside);

    static MethodTable Methods();
};

class CarController : public VehicleController {
public:
    void OnDestroy() override;  // throws the player out
};

}  // namespace Trundor

// Flies a craft.
class FlyController : public Component {
public:
    Ref<GameObject> playerModel;
    Ref<Transform> cameraPivot;
    Vector3 cameraOffset;
    bool isAbleToNitro = false;
    bool playerInside = false;
    Ref<TarnwickOnline::VehicleSeats> Seats;

    void SwitchActive(bool on) { SetEnabled(on); }
    void SetPlayerIn(bool inside) { playerInside = inside; }

    void OnDestroy() override;

    static MethodTable Methods();
};

}  // namespace game
