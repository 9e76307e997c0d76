#include "actors/attacks/SpecialEffect.h"

#include "actors/CombatActorBase.h"

namespace game::SpecialAttacks {

void SpecialEffect::Initialize(CombatActorBase* source, Transform* target) {
    _sourceActor = source;
    _target = target;
}

}  // namespace game::SpecialAttacks
