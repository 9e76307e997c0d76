#include "online/vehicles/guns/Projectile.h"

#include <cmath>

#include "engine/base/Clock.h"

namespace game::DraxumCOnline::Orvennic {

float Projectile::Range() const {
    return std::min(disableAfterLifetime ? lifetime * Speed() : INFINITY,
                    disableAfterDistanceCovered ? maxDistance : INFINITY);
}

void Projectile::Wake() {
    if (!collisionScanner) collisionScanner = Ref<CollisionScanner>(GetComponent<CollisionScanner>());
    if (!detonator) detonator = Ref<Detonator>(GetComponent<Detonator>());
    if (collisionScanner) collisionScanner->onHitDetected.Add(*this, &Projectile::OnCollision);
}

void Projectile::OnEnable() {
    lastPosition = transform.Position();
    direction = transform.Forward();
    age = distanceCovered = 0;
}

// The scanner still begins at the muzzle, so that it also finds what the shot has met before this device heard of it.
void Projectile::Set(const Shooter& shooter, Vector3 position, Quaternion rotation, float secondsAgo) {
    if (collisionScanner) collisionScanner->Set(shooter);
    direction = rotation * Vector3::Forward;
    transform.SetPosition(position + Velocity() * secondsAgo);
}

void Projectile::Update() {
    const float step = Time().Delta();
    if (speed != 0) transform.SetPosition(transform.Position() + direction * (speed * step));
    distanceCovered += Vector3::Distance(transform.Position(), lastPosition);
    lastPosition = transform.Position();
    age += step;
    if (age > LongestLife()) return OnTooOld();
    if ((disableAfterLifetime && age > lifetime) || (disableAfterDistanceCovered && distanceCovered >= maxDistance))
        DisableProjectile();
}

void Projectile::OnCollision(const RaycastHit& hit) { detonator ? detonator->Detonate(hit) : DisableProjectile(); }

// --- Moved by physics ---

void RigidbodyProjectile::Wake() {
    Projectile::Wake();
    m_Rigidbody = Ref<Body>(GetComponent<Body>());
}

void RigidbodyProjectile::OnEnable() {
    Projectile::OnEnable();
    if (!m_Rigidbody) return;
    m_Rigidbody->SetVelocity(transform.Forward() * speed);
    m_Rigidbody->SetAngularVelocity({});
}

float RigidbodyProjectile::Speed() const {
    if (propulsionType == ProjectilePropulsionType::Speed) return speed;
    const auto* body = GetComponent<Body>();
    return body && body->Drag() > 0 ? force / body->Mass() / body->Drag() : 0;
}

void RigidbodyProjectile::AddVelocity(Vector3 velocity) {
    if (m_Rigidbody) m_Rigidbody->SetVelocity(m_Rigidbody->Velocity() + velocity);
}

void RigidbodyProjectile::PhysicsStep() {
    if (m_Rigidbody && propulsionType == ProjectilePropulsionType::Force)
        m_Rigidbody->AddRelativeForce(Vector3::Forward * force);
}

}  // namespace game::DraxumCOnline::Orvennic
