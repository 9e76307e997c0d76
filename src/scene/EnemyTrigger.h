#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// Wakes the actor above it when the player comes near, in mission play.
class EnemyTrigger : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
