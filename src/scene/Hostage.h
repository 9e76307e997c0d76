#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// A person that the player has to reach in a mission. Reaching him counts for the mission.
class Hostage : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
