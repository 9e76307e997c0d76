#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// Starts all particles on and below its object whenever that is switched on.
class PlayParticles : public Component {
public:
    void OnEnable() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
