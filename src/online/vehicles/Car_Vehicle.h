#pragma once

#include <array>

#include "core/Hit.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/math/Curve.h"
#include "engine/net/NetworkStream.h"
#include "engine/physics/Wheel.h"
#include "engine/render/MeshRenderer.h"
#include "vehicles/IVehicle.h"

namespace game {

class VehicleRemoteTransformInterpolator;

namespace TarnwickOnline {

class AdvancedCarCameraFollow;
class bl_NamePlateDrawer;
class Tank_Turret;

// The tank, or the wheeled car, that only rooms have. It is not from the catalogue, and has a network view of its own.
// Its driver also fires its gun. When it has no health left, it explodes, and the player who shot it gets the kills of
// those inside.
class Car_Vehicle : public Component, public IVehicle, public Hittable, public Streamed {
public:
    // A wheel with its visible part. It only rolls on the device that controls the tank; the others show it.
    struct WheelPreset {
        Ref<engine::Wheel> Collider;
        Ref<Transform> View;
        Quaternion TargetWheelRotation;
        float TargetWheelPosition = 0;  // height of the wheel in the tank's coordinates
    };

    VehicleType _type = VehicleType::Tank;
    std::array<WheelPreset, 4> _wheels;  // front left and right, rear left and right
    float _maxSteerAngle = 30;           // degrees
    float _motorTorque = 1500, _brakeTorque = 3000;
    float _maxRPM = 3000;
    std::vector<Ref<MeshRenderer>> _tankWheels;     // tracks, whose texture moves with the wheels
    std::vector<Ref<GameObject>> _objectsToActive;  // shown to the driver
    Ref<Camera> _myCamera;
    AudioClipRef _engineIdleSound, _engineMoveSound;
    Curve _engineSoundPitch = Curve::Linear(0, 0.8f, 1, 1.6f);  // by speed; 1 stands for 30 metres a second

    // --- Its parts, found when it wakes ---
    Ref<Tank_Turret> TankGun;
    Ref<Body> MyRigidbody;

    // --- The players inside ---
    VehicleType Type() const override { return _type; }
    void SetNamePlate(const std::string& nickname) override;
    bool Activate(SeatType seat) override;
    void Deactivate() override;
    Transform& TargetTransform() override { return transform; }
    std::vector<Ref<GameObject>> Controls(const ViewController& view) const override;

    // --- Damage ---
    Kind HitKind() const override { return Kind::Vehicle; }
    void TakeHit(const Hit& hit) override;
    float Health() const override { return health; }
    void DestroyMe() override;
    void ShowShootEffect();

    void Stream(NetworkStream& stream) override;

    void Wake() override;
    void Start() override;
    void Update() override;
    void PhysicsStep() override;
    void OnDestroy() override;  // throws the player out

    static MethodTable Methods();

private:
    void Damage(float size, int ownerId, const CallInfo& info);
    void ShowHealth();
    void Drive();
    void FollowWheels();
    void PlayEngine(bool isTaken);
    void LookRound();
    bool HoldsOwnPlayer() const;

    float health = 100;
    int _lastDamageOwner = -1;  // network view of the last attacker; -1: nobody
    int lastStriker = 0;        // number of the player whose device did the last damage; 0: none
    float _wheelsVelocity = 0;  // turns a minute
    bool burst = false;
    Ref<AdvancedCarCameraFollow> _orbitCamera;
    Ref<bl_NamePlateDrawer> namePlate;
    Ref<VehicleRemoteTransformInterpolator> motion;
    Ref<AudioSource> _audioSource;
};

}  // namespace TarnwickOnline

}  // namespace game
