#include "online/vehicles/guns/Missile.h"

#include "actors/CombatActorHealth.h"
#include "core/Authority.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "online/vehicles/guns/ProjectileWeaponUnit.h"

namespace game::DraxumCOnline::Orvennic {

using LockState = TargetLocker::LockState;

void Missile::Wake() {
    RigidbodyProjectile::Wake();
    if (!targetLocker) targetLocker = Ref<TargetLocker>(GetComponent<TargetLocker>());
    if (targetLocker) targetLocker->lockingEnabled = false;  // a missile keeps the target that it was given
}

void Missile::OnEnable() {
    RigidbodyProjectile::OnEnable();
    unlockedFor = 0;
    if (targetLocker) targetLocker->SetTarget(nullptr);
}

void Missile::SetTarget(Transform* target) {
    if (!targetLocker) return;
    targetLocker->SetTarget(target);
    if (target) SetLockState(LockState::Locked);
}

void Missile::SetLockState(LockState state) {
    if (targetLocker) targetLocker->SetState(state);
}

float Missile::Range() const {
    const auto* locker = GetComponent<TargetLocker>();
    return locker ? locker->lockingRange : 0;
}

// Adds the vehicle's velocity twice, so that the missile leaves a fast ship at once.
void Missile::AddVelocity(Vector3 velocity) { RigidbodyProjectile::AddVelocity(velocity * 2); }

void Missile::Explode() {
    if (collisionScanner) collisionScanner->HurtAround(transform.Position());
    detonator ? detonator->Detonate() : DisableProjectile();
}

void Missile::Update() {
    Projectile::Update();
    if (!gameObject.ActiveSelf()) return;
    const bool sees = targetLocker && targetLocker->IsLocked() && targetLocker->SeesTarget();
    if (targetLocker && !sees) targetLocker->SetState(LockState::NoLock);
    unlockedFor = sees ? 0 : unlockedFor + Time().Delta();
    const bool isThere =
        sees && Vector3::Distance(MiddleOf(*targetLocker->Target()), transform.Position()) <= proximity;
    if (isThere || unlockedFor > noLockLifetime) Explode();
}

void Missile::PhysicsStep() {
    if (!m_Rigidbody) return;
    const float step = Time().Delta();
    Quaternion course = m_Rigidbody->Rotation();
    if (targetLocker && targetLocker->IsLocked()) {
        const Transform& target = *targetLocker->Target();
        const Vector3 point =
            GetInterceptPoint(m_Rigidbody->Position(), topSpeed, MiddleOf(target), VelocityOf(target));
        const Vector3 way = point - m_Rigidbody->Position();
        course = Quaternion::RotateTowards(course, Quaternion::LookRotation(way), turnRate * step);
        m_Rigidbody->TurnTo(course);
    }
    const float now = m_Rigidbody->Velocity().Length();
    m_Rigidbody->SetAngularVelocity({});
    m_Rigidbody->SetVelocity(course * Vector3::Forward * Math::MoveTowards(now, topSpeed, acceleration * step));
}

// --- The launcher ---

MethodTable MissileWeapon::Methods() {
    return Weapon::Methods().With({{"SetLock", &MissileWeapon::SetLock, Caller::Anybody}});
}

void MissileWeapon::Wake() {
    Weapon::Wake();
    if (!targetLocker) targetLocker = Ref<TargetLocker>(GetComponent<TargetLocker>());
    if (targetLocker) targetLocker->onLockChanged.Add(*this, &MissileWeapon::TellLock);
    for (const Ref<WeaponUnit>& unit : weaponUnits)
        if (auto* launcher = dynamic_cast<ProjectileWeaponUnit*>(unit.Get()))
            launcher->onProjectileLaunched.Add(*this, &MissileWeapon::OnMissileLaunched);
}

void MissileWeapon::Update() {
    Weapon::Update();
    if (!targetLocker) return;
    const bool here = IsWorkedHere(*this), on = !module || module->IsActivated();
    targetLocker->lockingEnabled = here && on;
    if (here && !on) targetLocker->SetState(LockState::NoLock);
}

void MissileWeapon::OnMissileLaunched(Projectile& projectile) {
    auto* missile = dynamic_cast<Missile*>(&projectile);
    if (!missile)
        return LoggerHelper::LogWarning("Launched missile has no Missile component. Cannot lock onto target.");
    if (!targetLocker) return;
    const bool locked = targetLocker->IsLocked();
    missile->SetTarget(locked ? targetLocker->Target() : nullptr);
    missile->SetLockState(locked ? LockState::Locked : LockState::NoLock);
}

void MissileWeapon::TellLock() {
    NetworkView* view = GetComponent<NetworkView>();
    if (!view || !IsShared(gameObject) || !IsWorkedHere(*this)) return;
    const NetworkView* target = targetLocker->Target() ? ViewOf(targetLocker->Target()->gameObject) : nullptr;
    view->Call(&MissileWeapon::SetLock, Target::Others.LatestOnly(), target ? target->Id() : 0,
               targetLocker->IsLocked());
}

void MissileWeapon::SetLock(int view, bool locked, const CallInfo& info) {
    if (!targetLocker || !MayWork(*this, info)) return;
    const NetworkView* shell = Realtime().FindView(view);
    const auto* health = shell ? shell->GetComponentInChildren<CombatActorHealth>(true) : nullptr;
    targetLocker->SetTarget(health ? &health->transform : nullptr);
    targetLocker->SetState(health && locked ? LockState::Locked : LockState::NoLock);
}

}  // namespace game::DraxumCOnline::Orvennic
