#include "actors/kinds/ShooterActor.h"

#include "actors/SimpleWeapon.h"
#include "actors/behaviour/ShooterDefaultBehaviour.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "weapons/IPoolObject.h"
#include "weapons/Pool.h"

namespace game {

MethodTable ShooterActor::Methods() {
    return CombatActorBase::Methods().With({{"Shoot", &ShooterActor::Shoot, Caller::OwnerOrHost}});
}

void ShooterActor::Wake() {
    DefautShootDistance = shootDistance;
    CombatActorBase::Wake();
    pool = GetComponentInChildren<Pool>();
    shoots = shootsStart;
}

std::unique_ptr<IExtendedState> ShooterActor::MakeHunting() { return std::make_unique<ShooterDefaultBehaviour>(*this); }

void ShooterActor::SetAngelAttackDistance() { shootDistance = 4; }
void ShooterActor::ResetAttackDistance() { shootDistance = DefautShootDistance; }

void ShooterActor::CheckShootingState() {
    _checkDistanceTimer -= Time().Delta();
    if (_checkDistanceTimer > 0) return;
    _checkDistanceTimer = 0.2f;
    shootingIsActive = currentTarget &&
                       Vector3::Distance(transform.Position(), currentTarget->Position()) < shootDistance &&
                       !WallCheck();
}

void ShooterActor::MoveToTarget() {
    if (currentTarget && shootingIsActive) return;  // the actor stands still while it shoots
    if (ActorTarget &&
        Vector3::Distance(transform.Position(), ActorTarget->TargetTransform().Position()) + currentSize +
                ActorTarget->Size() / 2 <=
            shootDistance / 2 &&
        !WallCheck())
        return;
    CombatActorBase::MoveToTarget();
}

void ShooterActor::Shoot(Vector3 point) {
    if (!point.IsFinite()) return;
    if (shootSound) shootSound->PlayOneShot(shootSound->clip);
    if (simpleWeapon) {
        simpleWeapon->Fire(point);
    } else if (pool && !shootPoints.empty()) {
        const Transform& muzzle = *shootPoints[size_t(shoots) % shootPoints.size()];
        GameObject& shot = pool->GetFromPool();
        Transform& place = shot.GetTransform();
        place.SetParent(nullptr);
        place.SetPosition(muzzle.Position());
        place.LookAt(point);
        shot.SetActive(true);
    }
    ++shoots;
    ShowShot();
}

void ShooterActor::ShowShot() {
    if (!anim) return;
    ResetAllTriggers();
    SetAnimatorTrigger(FightAnimation());
}

}  // namespace game
