#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// Changes the field of view of its camera evenly when the scene starts.
class FieldOfViewOverTime : public Component {
public:
    float from = 60, to = 40;  // degrees
    float seconds = 5;

    void Start() override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
