#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game {
class CombatActorBase;
}

namespace game::SpecialAttacks {

// What a special attack has put into the world. It lives on without the actor and removes itself.
class SpecialEffect : public Component {
public:
    float _duration = 4;  // real seconds; 0: without end

    virtual void Initialize(CombatActorBase* source, Transform* target);

protected:
    Hit HitOf(float amount, const char* from) const;  // as it hurts somebody

    Ref<CombatActorBase> _sourceActor;  // is not hurt by it
    Ref<Transform> _target;
};

}  // namespace game::SpecialAttacks
