#include "actors/kinds/Enemy.h"

#include <utility>

#include "actors/ActorNavMeshAgent.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "scene/GifSequence.h"

namespace game {

void Enemy::Wake() {
    CombatActorBase::Wake();
    _spriteRenderer = GetComponentInChildren<SpriteRenderer>();
}

void Enemy::OnEnable() {
    CombatActorBase::OnEnable();
    StartRoutine(Jumps());
    if (std::exchange(falls, false)) StartRoutine(Fall());  // the monster was deactivated while it fell
}

void Enemy::Update() {
    seeksTarget = false;
    CombatActorBase::Update();
    deltaPosition = transform.Position() - previousPosition;
    previousPosition = transform.Position();
    if (jumpSequence->IsPlaying() && IsTaken()) jumpSequence->Kill();
}

void Enemy::MoveToTarget() {
    seeksTarget = true;
    if (!jumpSequence->IsPlaying() && !falls) CombatActorBase::MoveToTarget();
}

// --- Jumps ---

Routine Enemy::Jumps() {
    while (true) {
        co_await Seconds(2);
        TryToJump();
        co_await Seconds(1);
    }
}

bool Enemy::IsTaken() const {
    return dead || freezed || roped || posses || (interactableGravyObject && interactableGravyObject->holded);
}

bool Enemy::IsStay() const {
    return deltaPosition.Length() <= (meshAgent ? meshAgent->speed * 0.1f * Time().Delta() : 0);
}

bool Enemy::CanReachDestination(Vector3 point) const {
    if (!meshAgent || !meshAgent->IsOnMesh()) return true;
    return Navigation().FindPath(transform.Position(), point).status == PathStatus::Complete;
}

void Enemy::TryToJump() {
    if (seeksTarget && !IsTaken() && currentTarget && IsStay() && !CanReachDestination(currentTarget->Position()))
        DoJump();
}

void Enemy::DoJump() {
    if (!currentTarget || jumpSequence->IsPlaying()) return;
    ActorNavMeshAgent->DisableAgent();
    *jumpSequence = Tweens::Jump(transform, currentTarget->Position(), 6, 1, 2).OnComplete([this] {
        if (!Land()) StartRoutine(Fall());
        if (currentTarget && meshAgent && meshAgent->IsOnMesh())
            ActorNavMeshAgent->SetDestination(currentTarget->Position());
    });
}

bool Enemy::Land() {
    const auto place = Navigation().Nearest(transform.Position(), 7);
    if (!place || !meshAgent) return false;
    ActorNavMeshAgent->EnableAgent();
    return meshAgent->Warp(*place);
}

// Lets the monster fall until there is ground to walk on. Gives up when it dies, or is frozen, tied, ridden or held.
Routine Enemy::Fall() {
    const Ref<Body> body(GetComponent<Body>());
    if (!body || falls) co_return;
    falls = true;
    while (body && !IsTaken() && IsMine()) {
        body->SetKinematic(false);  // again and again, as the monster may have come to rest on a tower that is gone now
        body->SetUsesGravity(true);
        const Vector3 place = transform.Position();
        const auto ground = Physics().Raycast({place, Vector3::Down}, INFINITY, Layer::Mask(Layer::Default));
        if (ground && ground.distance <= 5 && Land()) {
            body->SetKinematic(true);
            break;
        }
        co_await NextFrame();
    }
    falls = false;
}

// --- Ice and lava ---

void Enemy::SetFreezedMaterials(FreezeType type) {
    CombatActorBase::SetFreezedMaterials(type);
    const auto* registry = GameObjectManager::Instance();
    if (registry && _spriteRenderer) _spriteRenderer->materials = {registry->GetFreezeSpriteMaterial(type)};
    if (auto* pictures = GetComponentInChildren<GifSequence>()) pictures->Pause();
    if (sound) sound->Stop();
}

void Enemy::SetDefaultMaterials() {
    CombatActorBase::SetDefaultMaterials();
    if (auto* pictures = GetComponentInChildren<GifSequence>()) pictures->Unpause();
    if (sound) sound->Play();
}

}  // namespace game
