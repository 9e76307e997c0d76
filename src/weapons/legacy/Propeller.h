#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// Turns its object all the time about its own z axis.
class Propeller : public Component {
public:
    float speed = 360;  // degrees a second

    void Update() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
