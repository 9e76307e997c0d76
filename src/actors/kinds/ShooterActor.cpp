#include "actors/kinds/ShooterActor.h"

#include "actors/SimpleWeapon.h"
#include "actors/behaviour/ShooterDefaultBehaviour.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"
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

// Unlike that of the others it leaves a fight alone.
bool ShooterActor::WallCheck() {
    if (!currentTarget) return false;
    LocalPlayer* player = LocalPlayer::Instance();
    const bool playerIsThere = player && player->TargetTransform().gameObject.ActiveInHierarchy();
    const RaycastHit hit =
        Physics().Linecast(transform.Position() + Vector3::Up, currentTarget->Position() + Vector3::Up, layerMask,
                           playerIsThere ? Triggers::Usual : Triggers::Ignore);
    if (!hit) return false;
    const int layer = hit.collider->Layer();
    return layer == Layer::Default || layer == Layer::Wall ||
           (layer == Layer::GravyGunObject && hit.collider->Tag() == "Buildings");
}

void ShooterActor::MoveToTarget() {
    if (currentTarget && shootingIsActive) return;  // it stands while it shoots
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
