#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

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

    void SetPlayerIn(bool inside);

    static MethodTable Methods();
};

class CarController : public VehicleController {};

}  // namespace Trundor

// Flies a craft.
class FlyController : public Component {
public:
    Ref<GameObject> playerModel;
    Ref<Transform> cameraPivot;
    Vector3 cameraOffset;
    bool isAbleToNitro = false;
    bool playerInside = false;

    void SwitchActive(bool on) { SetEnabled(on); }
    void SetPlayerIn(bool inside) { playerInside = inside; }

    static MethodTable Methods();
};

}  // namespace game
