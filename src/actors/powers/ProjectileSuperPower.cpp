#include "actors/powers/ProjectileSuperPower.h"

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"
#include "weapons/Pool.h"
#include "weapons/WaterProjectile.h"

namespace game {

MethodTable ProjectileSuperPower::Methods() {
    return SuperPowerBase::Methods().With({{"ThrowSync", &ProjectileSuperPower::ThrowSync, Caller::OwnerOrHost}});
}

void ProjectileSuperPower::Wake() {
    SuperPowerBase::Wake();
    AngleAndRadiusHandler = GetComponent<game::AngleAndRadiusHandler>();
}

float ProjectileSuperPower::AttackRadius() const {
    return AngleAndRadiusHandler->attackRadius * (CombatActor ? CombatActor->transform.LocalScale().y : 1);
}

void ProjectileSuperPower::SwitchActive(bool activate, Transform* target) {
    targetOfPower = target;
    if (activate && (active || (CombatActor && CombatActor->dead))) return;
    Tell(&ProjectileSuperPower::SetActive, {activate, identificator}, Target::All.LatestOnly());
    if (activate) PlayPose();
}

void ProjectileSuperPower::Attack() {
    LoggerHelper::Log("[ConeProjectilesAttack] Attack() 1");
    if (CombatActor && CombatActor->dead) return EndAttack();
    Tell(&ProjectileSuperPower::ThrowSync, {Direction(), identificator});
    EndAttackIn(finishDelay);
}

void ProjectileSuperPower::ThrowSync(Vector3 direction, int id) {
    if (id != identificator || !pool) return;
    if (attackSound) attackSound->PlayOneShot(attackSound->clip);
    SpawnProjectile(direction);
}

Vector3 ProjectileSuperPower::Direction() const {
    if (targetOfPower) return (targetOfPower->Position() + Vector3::Up - Origin()).Normalized();
    return (CombatActor ? CombatActor->transform : transform).Forward();
}

void ProjectileSuperPower::SpawnProjectile(Vector3 direction) { Throw(Origin(), direction); }

void ProjectileSuperPower::Throw(Vector3 from, Vector3 direction) {
    GameObject& thrown = pool->GetFromPool();
    Transform& place = thrown.GetTransform();
    place.SetParent(nullptr);
    place.SetLocalScale(Vector3::One);
    place.SetPose(from, Quaternion::LookRotation(direction));
    thrown.SetActive(true);
    if (auto* projectile = thrown.GetComponent<IPoolObject>())
        projectile->SetCallback([power = Ref<ProjectileSuperPower>(*this)](Vector3 position) {
            if (power) power->Hit(position);
        });
    if (auto* projectile = thrown.GetComponent<WaterProjectile>())
        projectile->layerMask = attackLayers | Layer::Mask(Layer::Default);  // walls stop the projectile
}

void ProjectileSuperPower::Hit(Vector3 position) {
    if (!DecidesFor(gameObject)) return;
    BeginDamagePass();
    for (Collider* each : Reached(position, AttackRadius())) MakeDamage(each->transform);
}

void MoveSite::AddThrow(ProjectileSuperPower& power) const {
    power.pool = ShotPool(Thrown());
    power.firePoint = PointAt(row.at);
    if (!row.sound.empty()) power.attackSound = Sound(row.sound);
}

static const MoveMaker aimedThrow("ProjectileSuperPower", [](const MoveSite& site) {
    site.AddCone();
    site.AddThrow(site.AddPower<ProjectileSuperPower>());
});

}  // namespace game
