#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"
#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"
#include "engine/render/Camera.h"

namespace game {

class WeaponsController;
namespace Trundor {
class CarController;
}

// The gun on a vehicle, and what its gunner sees. He turns it by dragging over the look area; in a room the others see
// it turn and fire.
class Car_Turret : public Component {
public:
    Ref<Transform> _gunRoot;       // turns to the side, and also up and down if _verticalRoot is null
    Ref<Transform> _verticalRoot;  // turns up and down
    float _rotationSpeed = 25;     // degrees a second for each unit of drag in a usual frame
    // Lowest and highest angle, in degrees.
    Vector2 _xRotationLimit{-45, 20};  // below 0 is up
    Vector2 _yRotationLimit{-80, 80};  // below 0 is left

    Ref<Camera> MyCamera;
    bool Active = false;  // the player on this device is the gunner

    virtual void Activate(int playerId);  // `playerId`: network view of the gunner's avatar; 0 offline
    virtual void DeactivateCarTurret(int playerId);

    void Wake() override;
    void Update() override;

    static MethodTable Methods();

protected:
    virtual void Shoot();
    void SitDown(int playerId);
    void StandUp();
    void RotateGun();
    void ResetRotation();
    Transform* Crosshair() const;
    const Transform* OwnCar() const;

    Ref<Trundor::CarController> _myCar;
    Ref<WeaponsController> _weapon;

private:
    void OnSeatFreed(int playerId);
    void Leave(bool out);
    bool IsFromGunner(const CallInfo& info) const;
    void FireTurretSync(Vector3 target, int weaponIndex, const CallInfo& info);
    void SyncRotateGun(Quaternion gunRootRot, Quaternion verticalRootRot, const CallInfo& info);
    Routine SendRotation();

    float _xRotation = 0, _yRotation = 0;
    Quaternion _startRotation;
    Ref<NetworkView> targetRealtimeView;  // of the gunner's avatar
    RoutineHandle syncGunRotRoutine;
};

}  // namespace game
