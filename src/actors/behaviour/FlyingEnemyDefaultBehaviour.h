#pragma once

#include "actors/behaviour/DefaultActorBehaviour.h"

namespace game {

class FlyingEnemy;

// Flies to a place above the target and fires, then looks for the next target.
class FlyingEnemyDefaultBehaviour : public DefaultActorBehaviour {
public:
    explicit FlyingEnemyDefaultBehaviour(FlyingEnemy& enemy);

    void Tick() override;

private:
    FlyingEnemy& _flyingEnemy;
};

}  // namespace game
