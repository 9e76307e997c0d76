#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

class CombatActorBase;

// The mode in which all players of a room fight one boss after the other.
class KillOrDieController : public Component {
public:
    static KillOrDieController* Instance() { return instance->Get(); }

    Ref<CombatActorBase> currentActor;  // the boss

    virtual void Restart(bool checkMaster) = 0;  // counts down to the next boss

protected:
    static inline Static<Ref<KillOrDieController>> instance;
};

}  // namespace game
