#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// The player reached the rocket, which then takes off.
class RocketArea : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
