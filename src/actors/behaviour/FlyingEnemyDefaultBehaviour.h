#pragma once

#include "actors/behaviour/DefaultActorBehaviour.h"

namespace game {

class FlyingEnemy;

// Flies to its place above the target, fires and looks for the next.
class FlyingEnemyDefaultBehaviour : public DefaultActorBehaviour {
public:
    explicit FlyingEnemyDefaultBehaviour(FlyingEnemy& enemy);

    void Tick() override;

private:
    FlyingEnemy& _flyingEnemy;
};

}  // namespace game
