#include "vehicles/train/TheTrain_TrainBumper.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/Collider.h"
#include "player/PlayerBody.h"
#include "vehicles/train/TheTrain_Train.h"

namespace game {

constexpr float runOver = 1000, knocked = 35;  // hit points

void TheTrain_TrainBumper::OnTriggerEnter(Collider& other) {
    const auto train = TheTrain_Train::Instance();
    if (!train || train->CurrentSpeedNormalized() < _killSpeedNormalizedThreshold) return;
    if (PlayerBody* player = PlayerBody::Above(other)) {
        if (player->TargetTransform().gameObject.ActiveInHierarchy())
            player->TakeHit({.amount = runOver,
                             .cause = TarnwickOnline::DamageCause::Vehicle,
                             .from = "Train",
                             .by = *this,
                             .countedBy = Hit::Device::Victim});
    } else if (auto* actor = other.GetComponentInParent<CombatActorBase>()) {
        Knock(*actor);
    }
}

void TheTrain_TrainBumper::Knock(CombatActorBase& actor) {
    auto* body = actor.GetComponentInParent<InteractableGravyObject>();
    if (!body || std::ranges::count(_kickedActors, Ref<CombatActorBase>(actor))) return;
    StartRoutine(Forget(Ref<CombatActorBase>(actor)));
    if (actor.health) actor.health->TakeHit({.amount = knocked, .by = *this, .countedBy = Hit::Device::Victim});
    const Vector3 away = (actor.BodyPosition() - transform.Position()).Normalized();
    body->Push(away + Vector3::Up * 0.2f, TheTrain_Train::Instance()->_mobsKickForce);
}

Routine TheTrain_TrainBumper::Forget(Ref<CombatActorBase> actor) {
    _kickedActors.push_back(actor);
    co_await Seconds(1);
    std::erase(_kickedActors, actor);
}

}  // namespace game
