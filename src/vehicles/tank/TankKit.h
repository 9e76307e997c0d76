#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Component.h"
#include "engine/physics/Wheel.h"
#include "engine/render/Material.h"

namespace engine {
class ParticleSystem;
}

// Vehicles on tracks, their guns and turrets. Two sets of classes derive from these: those of the game, which ask who
// drives and whose shots count, and those of TarnwickOnline, where every device simulates for itself. Both sets
// override the virtual functions.
namespace game::TankKit {

struct Track {
    bool enable = true;  // false: the track is broken, and braked for good
    std::vector<Ref<engine::Wheel>> wheelsCollider;
    // As many as wheelsCollider, where there is something to see.
    std::vector<Ref<Transform>> wheelsTransform, wheelsBones;
};

// Drives two tracks. The tank turns only while it drives, whatever the throttle says, and brakes by itself.
class Tank : public Component {
public:
    bool controlVehicle = false;
    Vector3 centerOfMass{0, -1, 0};
    Track leftTrack, rightTrack;
    float maxBrakeTorque = 1000, motorForce = 1500;  // newton metres of one wheel
    float topSpeed = 20;                             // kilometres an hour
    MaterialRef rightTracksMat, leftTracksMat;       // materials whose textures move with the tracks
    Ref<AudioSource> engineSound;
    float currentSpeed = 0;                            // kilometres an hour
    float m_horizontalInput = 0, m_verticalInput = 0;  // -1 to 1
    Ref<Body> rb;

    void Wake() override;
    void Start() override;
    void Update() override;
    void PhysicsStep() override;

protected:
    virtual void ReadInput() = 0;  // called while the tank is controlled
    virtual bool IsDriven() const { return controlVehicle && m_verticalInput != 0; }

private:
    void Drive(const Track& track, float torque, float brake) const;
    static void Roll(const MaterialRef& material, const Track& track);
    void RollCopy();

    Vector3 lastPlace;
    float rolled = 0;  // metres that the copy of another player's tank has moved
};

// A gun with a single magazine that is never refilled. It fires shells that are seen to fly.
class Gun : public Component {
public:
    bool gunsActive = false;  // the pause between two shots passes only while this is true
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
    GameObject* FireShell(bool recoils);  // returns the shell; null if there is none
    Ref<Body> rb;

private:
    Vector3 barrelRest;
};

// A shell. It leaves a blast where it lands, or disappears after a while.
class Shell : public Component {
public:
    int projectileDestroyTime = 25, hitDestroyTime = 10;  // seconds
    Ref<GameObject> hitPrefab;

    void Start() override { Destroy(gameObject, float(projectileDestroyTime)); }
    void OnCollisionEnter(const Collision& collision) override;

private:
    bool landed = false;
};

// Turns a turret to the point that the camera looks at.
class Turret : public Component {
public:
    bool turretActive = false;
    Ref<Transform> cam;
    Ref<Transform> cameraTarget;  // cameras that circle round the turret look at it
    Vector3 lookPos;
    int lookPosMaxDistance = 20;  // metres
    float turnRate = 30;          // degrees a second
    Ref<Transform> lookPosTransform;
    Ref<Transform> baseTurret, barrelTurret;
    Vector3 initialBaseRotation, initialBarrelRotation;
    bool limitRotation = true;
    float leftLimit = 60, rightLimit = 60, upLimit = 60, downLimit = 5;  // degrees
    bool tiltsBarrel = false;                                            // the barrel follows the camera up and down

    void LookPos();
    void RotateBase();
    void RotateBarrel();

    void Start() override;
    void PhysicsStep() override;

private:
    void Turn(Transform& part, Quaternion target) const;
};

// Makes a wheel larger while something sticks into it, so that it climbs out.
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

private:
    float Penetration() const;

    Ref<engine::Wheel> _wheelCollider;
    Ref<Body> vehicle;
    float orgRadius = 0;
};

// Breaks the tracks of a tank.
class TrackBreaker : public Component {
public:
    enum class Tracks { leftTrack, rightTrack };

    Ref<GameObject> destroyTrack;  // template of the torn track that then lies about
    Ref<GameObject> leftTrack, rightTrack;
    Ref<Body> rb;
    Ref<Tank> controller;

    // Returns the torn track that lies about now; null without a template of it.
    GameObject* damage(Tracks track, Vector3 position, Quaternion rotation, float explosionForce,
                       Vector3 explosionPosition);
};

}  // namespace game::TankKit
