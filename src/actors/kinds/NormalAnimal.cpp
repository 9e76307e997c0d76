#include "actors/kinds/NormalAnimal.h"

#include "actors/ActorNavMeshAgent.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"

namespace game {

void NormalAnimal::Update() {
    walk.Tick();
    if (sound) sound->SetEnabled(!freezed && !dead);
    // An idle animal strikes nobody, so it needn't know what is within its reach.
    if (fightCollider) fightCollider->SetEnabled(isActive && !dead);
}

void NormalAnimal::Activate() {
    WasActive = true;
    if (freezed) return;
    ActorNavMeshAgent->EnableAgent();
    SetIsActiveFlag(true);
    patrol.Stop();
    patrol = StartRoutine(Patrol());
}

// Finds a place within 20 m to which the animal can walk. Returns false if there is none.
bool NormalAnimal::TryPoint(Vector3& point) const {
    for (int i = 0; i < 50; ++i) {
        const Vector3 way = Random().InUnitSphere() * 20;
        const auto place = Navigation().Nearest(transform.Position() + way.WithY(0), 3);
        if (!place || !Navigation().CanReach(transform.Position(), *place)) continue;
        point = *place;
        return true;
    }
    return false;
}

Routine NormalAnimal::Patrol() {
    Vector3 goal;
    bool hasGoal = false;
    for (;;) {
        co_await NextFrame();
        if (!IsMine()) continue;  // the device that controls the animal chooses its way
        // The animal goes on as soon as it is free and on its feet.
        if (roped || ControlledByTornado() || mind.IsInterrupted()) {
            SetIdle(false);
            hasGoal = false;
            continue;
        }
        ActorNavMeshAgent->EnableAgent();
        if (!hasGoal) hasGoal = TryPoint(goal);
        if (!hasGoal || !meshAgent || !meshAgent->IsOnMesh()) continue;
        ActorNavMeshAgent->SetStopped(false);
        ActorNavMeshAgent->SetDestination(goal);
        walk.StepAside();
        walk.CheckAnimators(goal);
        // If a fence was built meanwhile, the way ends there and not at the goal.
        hasGoal =
            meshAgent->IsPathPending() || meshAgent->RemainingDistance() > std::max(meshAgent->stoppingDistance, 0.3f);
    }
}

}  // namespace game
