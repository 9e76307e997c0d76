#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// Starts the rocket when the player reaches it, which also counts for the mission.
class RocketArea : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
