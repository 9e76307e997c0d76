#include "actors/behaviour/ShooterDefaultBehaviour.h"

#include <algorithm>
#include <utility>

#include "actors/ActorGun.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/kinds/ShooterActor.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"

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
    // A shot would end the pose of a power or a special attack before its blow.
    const auto isPlaying = [](const auto& attack) { return attack && attack->IsPlaying; };
    if (shooter.AtLeastOneSuperPowerIsActive() || std::ranges::any_of(shooter.SpecialAttacks, isPlaying)) return;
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

// Returns the middle of the target's body. If the target runs, it is the place ahead where the shot will meet it, by
// the way that it has come since the last shot.
Vector3 ShooterDefaultBehaviour::AimPoint() {
    const Transform& target = *_shooterActor.currentTarget;
    const auto* body = target.GetComponentInChildren<Collider>();
    if (!body) body = target.GetComponentInParent<Collider>();  // alone, the player's target is a point at the feet
    const Vector3 middle = body ? body->GetBounds().center : target.Position();
    const Sight before = std::exchange(last, {Ref(target), middle, Time().Now()});
    if (before.target != &target) return middle;
    const Vector3 velocity = (middle - before.place) / float(Time().Now() - before.time);
    return middle + velocity * (Vector3::Distance(middle, _shooterActor.transform.Position()) / ActorGun::speed);
}

}  // namespace game
