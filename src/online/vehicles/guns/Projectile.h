#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Body.h"
#include "engine/physics/RaycastHit.h"
#include "online/vehicles/guns/CollisionScanner.h"
#include "online/vehicles/guns/Detonator.h"

namespace game::DraxumCOnline::Orvennic {

// A shot in flight. Every device of the room flies its own copy; they keep in step because all know where and when it
// started. It serves again and again, and is switched off in between.
class Projectile : public Component {
public:
    // At first those on its own object.
    Ref<CollisionScanner> collisionScanner;
    Ref<Detonator> detonator;
    float speed = 100;  // metres a second
    bool disableAfterLifetime = false;
    float lifetime = 3;  // seconds
    bool disableAfterDistanceCovered = true;
    float maxDistance = 1000;  // metres

    virtual float Speed() const { return speed; }
    virtual float Range() const;

    // It left the barrel there, so many seconds ago.
    void Set(const Shooter& shooter, Vector3 position, Quaternion rotation, float secondsAgo);
    virtual void AddVelocity(Vector3) {}  // adds the velocity of the vehicle that has fired it
    void DisableProjectile() { gameObject.SetActive(false); }

    void Wake() override;
    void OnEnable() override;
    void Update() override;

protected:
    virtual Vector3 Velocity() const { return direction * speed; }  // as it leaves the barrel
    virtual void OnTooOld() { DisableProjectile(); }
    virtual float LongestLife() const { return 4; }  // seconds

private:
    void OnCollision(const RaycastHit& hit);

    Vector3 direction, lastPosition;
    float age = 0;              // seconds
    float distanceCovered = 0;  // metres
};

// One that physics moves.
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
