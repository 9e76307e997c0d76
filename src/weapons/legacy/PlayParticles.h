#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// Starts all particle systems on and below its object when the object is switched on.
class PlayParticles : public Component {
public:
    void OnEnable() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
