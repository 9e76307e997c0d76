#include "actors/behaviour/ShooterDefaultBehaviour.h"

#include "actors/ActorNavMeshAgent.h"
#include "actors/kinds/ShooterActor.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/render/Renderer.h"

namespace game {

ShooterDefaultBehaviour::ShooterDefaultBehaviour(ShooterActor& shooter)
    : DefaultActorBehaviour(shooter), _shooterActor(shooter) {}

void ShooterDefaultBehaviour::Tick() {
    DefaultActorBehaviour::Tick();
    ShooterActor& shooter = _shooterActor;
    if (!shooter.isActive || !shooter.IsMine() || shooter.posses) return;
    shooter.shootTimer -= Time().Delta();
    if (!shooter.currentTarget) {
        shooter.shootingIsActive = false;
        return;
    }
    shooter.CheckShootingState();
    const QelRagdoll* ragdoll = shooter.Ragdoll();
    if (!shooter.shootingIsActive || (ragdoll && ragdoll->State() != RagdollState::Animated)) return;
    shooter.ActorNavMeshAgent->SetStopped(true);
    shooter.ActorNavMeshAgent->ResetPath();
    Aim();
    if (shooter.shootTimer > 0) return;
    shooter.shootTimer = shooter.timeBetweenAttack;
    if (shooter.listenAnimationFire)
        shooter.ShowShot();
    else
        CustomGameplayTools::InvokeActionForAllGameTypes(&ShooterActor::Shoot, &shooter, {AimPoint()}, Target::All);
}

void ShooterDefaultBehaviour::Aim() {
    if (!_shooterActor.modelForRotate) return;
    Vector3 way = _shooterActor.currentTarget->Position() - _shooterActor.transform.Position();
    if (_shooterActor.blockYRot) way.y = 0;
    Transform& model = *_shooterActor.modelForRotate;
    model.SetRotation(Quaternion::RotateTowards(model.Rotation(), Quaternion::LookRotation(way),
                                                _shooterActor.rotateSpeed * Time().Delta()));
}

// Returns the middle of the target's visible parts. The offline player has only arms to see, so a fixed height is used.
Vector3 ShooterDefaultBehaviour::AimPoint() {
    Transform& target = *_shooterActor.currentTarget;
    if (target.Layer() == Layer::Character) return target.Position() + Vector3::Up;
    if (aimedAt != &target) {
        aimedAt = target;
        looks = target.GetComponentInChildren<Renderer>(true);
    }
    return looks ? looks->GetBounds().center : target.Position();
}

}  // namespace game
