#include "actors/powers/MissleSuperPower.h"

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "actors/powers/RocketProjectile.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/BoxCollider.h"
#include "weapons/Pool.h"

namespace game {

MethodTable MissleSuperPower::Methods() {
    return SuperPowerBase::Methods().With({{"SyncAttack", &MissleSuperPower::SyncAttack, Caller::OwnerOrHost}});
}

void MissleSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    if (!activate) return;
    isAble = false;
    PlayPose(_mainAttack ? "Fight" : "SuperPower");
}

void MissleSuperPower::Attack() {
    const Transform* target = CombatActor ? CombatActor->currentTarget.Get() : nullptr;
    // Actors on the ground never have a flyer as their target, but this power can shoot at the one it was switched on
    // for.
    const auto* flyer = targetOfPower ? targetOfPower->GetComponent<CombatActorBase>() : nullptr;
    if (!target && CombatActor && flyer && flyer->Flies() && !flyer->dead) target = &flyer->transform;
    if (!target) return EndAttack();
    const BoxCollider* rocket = _pool->orig ? _pool->orig->GetComponent<BoxCollider>() : nullptr;
    const float height = rocket ? rocket->Center().y : 2;
    Tell(&MissleSuperPower::SyncAttack,
         {(target->Position() + Vector3::Up * height - _firePoint->Position()).Normalized(), identificator});
    EndAttackIn(1.8f);
}

void MissleSuperPower::SyncAttack(Vector3 direction, int id) {
    if (id != identificator || !_pool) return;
    if (_attackSound) _attackSound->PlayOneShot(_attackSound->clip);
    GameObject& rocket = _pool->GetFromPool();
    Transform& place = rocket.GetTransform();
    place.SetParent(nullptr);
    place.SetLocalScale(Vector3::One);
    place.SetPose(_firePoint->Position(), Quaternion::LookRotation(direction));
    rocket.SetActive(true);
    auto* flight = rocket.GetComponent<RocketProjectile>();
    flight->Initialize(*_pool, _ignoreCollisionWith, damage, attackLayers);
    flight->Launch(direction);
}

static const MoveMaker rocketLauncher("MissleSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<MissleSuperPower>();
    power._firePoint = site.PointAt(site.row.at);
    power._pool = site.ShotPool(site.Rocket());
    power._pool->most = 20;
    power._ignoreCollisionWith = site.Colliders();
    power._attackSound = site.Sound(site.row.sound.empty() ? "shot.launcher" : site.row.sound);
});

}  // namespace game
