#pragma once

#include "core/Singleton.h"

namespace game {

class CombatActorBase;

// The mode in which all players of a room fight one boss after the other.
class KillOrDieController : public NewestSingleton<KillOrDieController> {
public:
    Ref<CombatActorBase> currentActor;  // the boss

    virtual void Restart(bool checkMaster) = 0;  // counts down to the next boss
};

}  // namespace game
