#include "modes/party/maze/MazeMonster.h"

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/kinds/ActorKind.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveObject.h"
#include "core/Format.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/party/maze/MazeSpawner.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"

namespace game {

void MazeMonster::Wake() {
    gameObject.name = Format("MazeMonster_{0}", ++*count);
    maze = FindComponent<MazeSpawner>();
    CombatActorBase::Wake();
}

void MazeMonster::Start() {
    CombatActorBase::Start();
    Patrol();
}

void MazeMonster::Update() {
    if (isActive)
        CombatActorBase::Update();
    else
        ShowSteps();
    if (audioSource) audioSource->SetEnabled(isActive && !dead);
    if (dead && !replaced && maze) StartRoutine(maze->SpawnMonsters(1));
    replaced = dead;
}

void MazeMonster::ShowSteps() {
    if (dead || IsAtMercy()) return;
    const float speed = ActorNavMeshAgent->GetAgentVelocityMagnitude();
    ActorAnimator->SetFloat("Speed", speed / (stride * transform.LossyScale().y));
    speed > 0.1f ? SetAnimatorsRun() : SetIdle();
}

void MazeMonster::Patrol() {
    if (isActive || !maze) return;
    constexpr int mostDraws = 100;
    constexpr float nearest = 10;  // metres
    const Vector3 here = transform.Position();
    Vector3 place;
    for (int draws = 0; draws < mostDraws; ++draws) {
        const Cell& cell = maze->GetRandomCell();
        place = cell.position;
        if (!maze->IsOutside(cell) && Vector3::Distance(place, here) > nearest) break;
    }
    const auto ground = Navigation().Nearest(place, 10);
    if (!ground) return;
    ActorNavMeshAgent->EnableAgent();
    ActorNavMeshAgent->SetDestination(*ground);
    StartRoutine(CheckReachTarget());
}

Routine MazeMonster::CheckReachTarget() {
    while (!mind.Machine()) co_await NextFrame();
    while (true) {
        const bool walks = meshAgent && meshAgent->stoppingDistance < meshAgent->RemainingDistance();
        int pause = 1;  // frames
        if (!isActive && !dead && !IsAtMercy()) {
            if (!asleep && SeesPlayer()) {
                currentTarget = ViewController::PlayerOrVehicle();
                SetIsActiveFlag(true);
            } else {
                pause = 3;
                if (!walks) co_await EndOfFrame();
            }
        }
        for (int i = 0; i < pause; ++i) co_await NextFrame();
    }
}

bool MazeMonster::IsAtMercy() {
    if (freezed) return true;
    if (interactableGravyObject && interactableGravyObject->holded) {
        if (meshAgent && meshAgent->Enabled()) ActorNavMeshAgent->DisableAgent();
        return true;
    }
    constexpr float still = 0.1f;  // metres a second; below this a monster that was put down counts as standing
    const QelRagdoll* ragdoll = Ragdoll();
    const Body* body = interactableGravyObject ? interactableGravyObject->GORigidbody.Get() : nullptr;
    return (ragdoll && ragdoll->State() != RagdollState::Animated) ||
           (body && !body->IsKinematic() && body->Velocity().Length() > still);
}

bool MazeMonster::SeesPlayer() const {
    const LocalPlayer* player = LocalPlayer::Instance();
    if (!player || player->IsAway() || !player->IsAlive()) return false;
    const Vector3 way = ViewController::PlayerOrVehicle().Position() - transform.Position();
    return Vector3::Angle(transform.Forward(), way) <= halfViewAngle && way.Length() <= viewDistance &&
           !ObstacleCheck();
}

bool MazeMonster::ObstacleCheck() const {
    const Vector3 eyes = transform.Position() + Vector3::Up;
    const Transform& player = ViewController::PlayerOrVehicle();
    const Ray ray{eyes, (player.Position() + Vector3::Up - eyes).Normalized()};
    for (const RaycastHit& hit : Physics().RaycastAll(ray, viewDistance, QueryLayers, Triggers::Ignore))
        if (!hit.collider->transform.IsChildOf(transform)) return !hit.collider->transform.IsChildOf(player);
    return false;
}

namespace {

// Prepares a maze monster. It isn't saved with the map, since the maze brings its own monsters.
void Equip(CombatActorBase& actor, const CatalogueRow&) {
    auto& monster = static_cast<MazeMonster&>(actor);
    monster.mazeMonster = true;
    if (auto* save = monster.GetComponent<SaveObject>()) DestroyNow(*save);
    GameObject& howl = GameObject::Create("Howl", &monster.transform);
    howl.GetTransform().SetLocalPosition({0, 1.5f, 0});
    monster.audioSource = AddPlacedSound(
        howl, {.clip = MakeSound("growl", 7), .loop = true, .volume = 0.8f, .minDistance = 5, .maxDistance = 45});
    monster.audioSource->SetEnabled(false);
}

const ActorKind kind("maze monster", ActorKind::Make<MazeMonster>, Equip);

}  // namespace

}  // namespace game
