#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// Activates the actor above this object when the player comes near. Only in mission play.
class EnemyTrigger : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
