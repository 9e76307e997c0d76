#include "actors/behaviour/FlyingEnemyDefaultBehaviour.h"

#include "actors/kinds/FlyingEnemy.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Body.h"

namespace game {

FlyingEnemyDefaultBehaviour::FlyingEnemyDefaultBehaviour(FlyingEnemy& enemy)
    : DefaultActorBehaviour(enemy), _flyingEnemy(enemy) {}

void FlyingEnemyDefaultBehaviour::Tick() {
    FlyingEnemy& enemy = _flyingEnemy;
    if (enemy.flySound) enemy.flySound->volume = enemy.currrentState == FlyingStates::Die ? 0 : 1;
    if (!enemy.isActive || enemy.dead || !enemy.IsMine()) return;
    if (!enemy.currentTarget) {
        enemy.currentTarget = enemy.GetTarget();
        enemy.currrentState = FlyingStates::MoveToPoint;
        if (!enemy.currentTarget) return enemy.Hover();
        enemy.FixPoint();
    }
    const Vector3 target = enemy.currentTarget->Position();
    enemy.targetPoint = target + enemy.taretDir;
    Body* body = enemy.FlyingBody();
    if (body && enemy.currrentState != FlyingStates::Firing &&
        Vector3::Distance(enemy.targetPoint, body->Position()) < 2) {
        body->SetVelocity({});
        body->SetAngularVelocity({});
        enemy.currrentState = FlyingStates::OnPoint;
    }
    if (enemy.currrentState == FlyingStates::MoveToPoint) enemy.MoveToTarget();
    if (enemy.currrentState == FlyingStates::OnPoint) enemy.StartAttackCoroutine();
    enemy.RotateTo(enemy.currrentState == FlyingStates::MoveToPoint ? enemy.targetPoint : target);
}

}  // namespace game
