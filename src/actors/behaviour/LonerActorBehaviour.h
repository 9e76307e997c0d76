#pragma once

#include "actors/behaviour/DefaultActorBehaviour.h"

namespace game {

// Hunts like the others. What makes a loner is that everybody is his foe (see ActorTargets::IsEnemy).
class LonerActorBehaviour : public DefaultActorBehaviour {
public:
    using DefaultActorBehaviour::DefaultActorBehaviour;
};

}  // namespace game
