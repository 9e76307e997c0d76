#include "vehicles/train/TheTrain_TrainBumper.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/Collider.h"
#include "online/session/NetPlayer.h"
#include "player/CharacterHealth.h"
#include "vehicles/train/TheTrain_Train.h"

namespace game {

constexpr float runOver = 1000, knocked = 35;  // hit points

void TheTrain_TrainBumper::OnTriggerEnter(Collider& other) {
    const auto train = TheTrain_Train::Instance();
    if (!train || train->CurrentSpeedNormalized() < _killSpeedNormalizedThreshold) return;
    if (auto* player = other.GetComponentInParent<NetPlayer>(true)) {
        // Each device speaks for its own player.
        if (player != NetPlayer::Instance() || !player->gameObject.ActiveInHierarchy() || !player->Health) return;
        TarnwickOnline::DamageData death;
        death.Damage = int(runOver);
        death.From = "Train";
        death.Cause = TarnwickOnline::DamageCause::Vehicle;
        death.ActorViewID = -1;
        player->Health->DoDamage(death, &gameObject);
        return;
    }
    if (other.Tag() == "Player") {
        if (auto* player = CharacterHealth::Instance()) player->TakeDamage(runOver, &gameObject);
    } else if (auto* actor = other.GetComponentInParent<CombatActorBase>()) {
        Knock(*actor);
    }
}

void TheTrain_TrainBumper::Knock(CombatActorBase& actor) {
    auto* body = actor.GetComponentInParent<InteractableGravyObject>();
    if (!body || std::ranges::count(_kickedActors, Ref<CombatActorBase>(actor))) return;
    StartRoutine(Forget(Ref<CombatActorBase>(actor)));
    if (actor.health) actor.health->TakeDamage(knocked, true);
    const Vector3 away = (actor.transform.Position() - transform.Position()).Normalized();
    body->Push(away + Vector3::Up * 0.2f, TheTrain_Train::Instance()->_mobsKickForce);
}

Routine TheTrain_TrainBumper::Forget(Ref<CombatActorBase> actor) {
    _kickedActors.push_back(actor);
    co_await Seconds(1);
    std::erase(_kickedActors, actor);
}

}  // namespace game
