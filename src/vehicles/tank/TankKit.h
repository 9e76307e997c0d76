#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/physics/Wheel.h"
#include "engine/render/Material.h"

namespace engine {
class ParticleSystem;
}

// Vehicles on tracks, their guns and turrets. Two sets of classes stand on these bases: those of the game, which ask
// who drives and whose shots count, and those of TarnwickOnline, where every device plays for itself. What the sets do
// differently are hooks.
namespace game::TankKit {

struct Track {
    bool enable = true;  // a broken one is braked for good
    std::vector<Ref<engine::Wheel>> wheelsCollider;
    std::vector<Ref<Transform>> wheelsTransform, wheelsBones;  // the same number, where there is something to see
};

// Drives two tracks. It turns only while it drives, whatever the throttle says, and stands still by itself.
class Tank : public Component {
public:
    bool controlVehicle = false;
    Vector3 centerOfMass{0, -1, 0};
    Track leftTrack, rightTrack;
    float maxBrakeTorque = 1000, motorForce = 1500;  // newton metres of one wheel
    float topSpeed = 20;                             // kilometres an hour
    MaterialRef rightTracksMat, leftTracksMat;       // roll by their texture
    Ref<AudioSource> engineSound;
    float currentSpeed = 0;                            // kilometres an hour
    float m_horizontalInput = 0, m_verticalInput = 0;  // -1 to 1
    Ref<Body> rb;

    void Wake() override;
    void Start() override;
    void Update() override;
    void PhysicsStep() override;

protected:
    virtual void ReadInput() = 0;  // while it is controlled
    virtual bool IsDriven() const { return controlVehicle && m_verticalInput != 0; }

private:
    void Drive(const Track& track, float torque, float brake) const;
    static void Roll(const MaterialRef& material, const Track& track);
    void RollCopy();

    Vector3 lastPlace;
    float rolled = 0;  // metres that a copy has gone
};

// A gun with a magazine that lasts for its life. It fires shells that are seen to fly.
class Gun : public Component {
public:
    bool gunsActive = false;  // only then it gets ready for the next shot
    int currentBullets = 0, maxBulletsPerMag = 100;
    float fireRate = 0.17f;  // seconds
    AudioClipRef shotSound;
    Ref<AudioSource> barrelSource;
    float minPitch = 0.9f, maxPitch = 1.1f;
    float recoilForce = 0;  // newton seconds along recoilPosition
    Ref<Transform> recoilPosition;
    Vector3 randomRotation{0.1f, 0.1f, 0.1f};  // degrees to either side
    Ref<GameObject> ShellPrefab;
    float shellVelocity = 500;  // newton seconds
    Ref<GameObject> hitPrefab;
    Ref<ParticleSystem> muzzleFlash;
    Ref<Transform> ejectPoint;
    Ref<Transform> recoilBarrelTransform;
    Vector3 kickBackRecoilBarrel;
    float kickBackSpeed = 8, barrelReturnSpeed = 18;
    float fireTimer = 0;  // seconds since the last shot
    Vector3 positionRecoil;

    bool IsReady() const { return fireTimer >= fireRate && currentBullets > 0; }

    void Start() override;
    void Update() override;
    void PhysicsStep() override;

protected:
    GameObject* FireShell(bool recoils);  // the shell, when there is one
    Ref<Body> rb;

private:
    Vector3 barrelRest;
};

// A shell. It leaves a blast where it lands, or is gone after a while.
class Shell : public Component {
public:
    int projectileDestroyTime = 25, hitDestroyTime = 10;  // seconds
    Ref<GameObject> hitPrefab;

    void Start() override { Destroy(gameObject, float(projectileDestroyTime)); }
    void OnCollisionEnter(const Collision& collision) override;

private:
    bool landed = false;
};

// Turns to the point that the camera looks at.
class Turret : public Component {
public:
    bool turretActive = false;
    Ref<Transform> cam;
    Ref<Transform> cameraTarget;  // for cameras that circle round it
    Vector3 lookPos;
    int lookPosMaxDistance = 20;  // metres
    float turnRate = 30;          // degrees a second
    Ref<Transform> lookPosTransform;
    Ref<Transform> baseTurret, barrelTurret;
    Vector3 initialBaseRotation, initialBarrelRotation;
    bool limitRotation = true;
    float leftLimit = 60, rightLimit = 60, upLimit = 60, downLimit = 5;  // degrees
    bool tiltsBarrel = false;                                            // follows the camera up and down

    void LookPos();
    void RotateBase();
    void RotateBarrel();

    void Start() override;
    void PhysicsStep() override;

private:
    void Turn(Transform& part, Quaternion target) const;
};

// Grows the wheel while something sticks into it, so that it climbs out.
class AntiStuck : public Component {
public:
    bool enable = true;
    Ref<Transform> wheelModel;
    int raysNumber = 36;
    float raysMaxAngle = 180;    // degrees
    float wheelWidth = 0.3f;     // metres
    float correctionSpeed = 10;  // part of the way in a second

    void Wake() override;
    void Update() override;

protected:
    virtual Component* Owner() const = 0;  // the vehicle that it belongs to

private:
    float Penetration() const;

    Ref<engine::Wheel> _wheelCollider;
    Ref<Component> owner;
    float orgRadius = 0;
};

// Breaks a track.
class TrackBreaker : public Component {
public:
    enum class Tracks { leftTrack, rightTrack };

    Ref<GameObject> destroyTrack;  // what lies about then
    Ref<GameObject> leftTrack, rightTrack;
    Ref<Body> rb;
    Ref<Tank> controller;

    // Answers what lies about now; null without a template of it.
    GameObject* damage(Tracks track, Vector3 position, Quaternion rotation, float explosionForce,
                       Vector3 explosionPosition);
};

}  // namespace game::TankKit
