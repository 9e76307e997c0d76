#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game {
class CombatActorBase;
}

namespace game::SpecialAttacks {

// An effect that a special attack has spawned. It outlives the actor and removes itself.
class SpecialEffect : public Component {
public:
    float _duration = 4;  // real seconds; 0: no end

    virtual void Initialize(CombatActorBase* source, Transform* target);

protected:
    Hit HitOf(float amount, const char* from) const;  // the hit that this effect gives

    Ref<CombatActorBase> _sourceActor;  // not hurt by the effect
    Ref<Transform> _target;
};

}  // namespace game::SpecialAttacks
