#include "actors/attacks/SpecialEffect.h"

#include "actors/CombatActorBase.h"
#include "player/LocalPlayer.h"

namespace game::SpecialAttacks {

void SpecialEffect::Initialize(CombatActorBase* source, Transform* target) {
    _sourceActor = source;
    _target = target;
}

// Makes the player of this device the attacker when the actor is gone: in a room only the device that controls the
// actor has the effect.
Hit SpecialEffect::HitOf(float amount, const char* from) const {
    Hit hit{.amount = amount, .from = from, .by = _sourceActor, .with = gameObject};
    LocalPlayer* player = _sourceActor ? nullptr : LocalPlayer::Instance();
    if (player) hit.by = player->TargetTransform();
    return hit;
}

}  // namespace game::SpecialAttacks
