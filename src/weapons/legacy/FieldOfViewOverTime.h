#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// Widens or narrows the view of its camera from the start on.
class FieldOfViewOverTime : public Component {
public:
    float from = 60, to = 40;  // degrees
    float seconds = 5;

    void Start() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
