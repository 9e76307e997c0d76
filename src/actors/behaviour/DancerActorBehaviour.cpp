#include "actors/behaviour/DancerActorBehaviour.h"

#include <string>

#include "actors/ActorAnimator.h"
#include "actors/CombatActorBase.h"
#include "engine/base/World.h"

namespace game {

DancerActorBehaviour::DancerActorBehaviour(CombatActorBase& actor) : _actor(actor) {
    DanceHash = AnimatorName::Hash("Dance" + std::to_string(Random().Range(1, 4)));
}

void DancerActorBehaviour::Enter() { _actor.ActorAnimator->SetTrigger(DanceHash); }

// Begins to dance again if fire or electricity has interrupted it.
void DancerActorBehaviour::Tick() {
    if (_actor.IsInState({"mixamo_com_idle"})) _actor.ActorAnimator->SetTrigger(DanceHash);
}

void DancerActorBehaviour::Exit() { _actor.ActorAnimator->SetTrigger(AnimatorName::Hash("Idle")); }

}  // namespace game
