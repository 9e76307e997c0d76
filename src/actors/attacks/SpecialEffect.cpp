#include "actors/attacks/SpecialEffect.h"

#include "actors/CombatActorBase.h"
#include "player/LocalPlayer.h"

namespace game::SpecialAttacks {

void SpecialEffect::Initialize(CombatActorBase* source, Transform* target) {
    _sourceActor = source;
    _target = target;
}

// In a room only the device that runs the actor has the effect. Once he is gone the player there answers for it.
Hit SpecialEffect::HitOf(float amount, const char* from) const {
    Hit hit{.amount = amount, .from = from, .by = _sourceActor, .with = gameObject};
    LocalPlayer* player = _sourceActor ? nullptr : LocalPlayer::Instance();
    if (player) hit.by = player->TargetTransform();
    return hit;
}

}  // namespace game::SpecialAttacks
