#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Body.h"
#include "engine/physics/RaycastHit.h"
#include "online/vehicles/guns/CollisionScanner.h"
#include "online/vehicles/guns/Detonator.h"

namespace game::DraxumCOnline::Orvennic {

// A shot in flight. Every device of the room moves its own copy; they keep in step because all know where and when the
// shot was fired. The object is used again for later shots, and is inactive in between.
class Projectile : public Component {
public:
    // If null, those on this object are used.
    Ref<CollisionScanner> collisionScanner;
    Ref<Detonator> detonator;
    float speed = 100;  // metres a second
    bool disableAfterLifetime = false;
    float lifetime = 3;  // seconds
    bool disableAfterDistanceCovered = true;
    float maxDistance = 1000;  // metres

    virtual float Speed() const { return speed; }
    virtual float Range() const;

    // Moves the shot to where it is if it left the barrel at `position`, `secondsAgo`.
    void Set(const Shooter& shooter, Vector3 position, Quaternion rotation, float secondsAgo);
    virtual void AddVelocity(Vector3) {}  // adds the velocity of the vehicle that has fired it
    void DisableProjectile() { gameObject.SetActive(false); }

    void Wake() override;
    void OnEnable() override;
    void Update() override;

protected:
    virtual Vector3 Velocity() const { return direction * speed; }  // velocity with which the shot leaves the barrel
    virtual void OnTooOld() { DisableProjectile(); }
    virtual float LongestLife() const { return 4; }  // seconds

private:
    void OnCollision(const RaycastHit& hit);

    Vector3 direction, lastPosition;
    float age = 0;              // seconds
    float distanceCovered = 0;  // metres
};

// A shot that is moved by physics.
class RigidbodyProjectile : public Projectile {
public:
    enum class ProjectilePropulsionType { Speed, Force };

    ProjectilePropulsionType propulsionType = ProjectilePropulsionType::Speed;
    float force = 500;  // newtons

    float Speed() const override;
    void AddVelocity(Vector3 velocity) override;

    void Wake() override;
    void OnEnable() override;
    void PhysicsStep() override;

protected:
    Vector3 Velocity() const override { return m_Rigidbody ? m_Rigidbody->Velocity() : Vector3(); }

    Ref<Body> m_Rigidbody;
};

}  // namespace game::DraxumCOnline::Orvennic
