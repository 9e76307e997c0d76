#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game::Trundor {

// Gives a body another centre of mass.
class SetCOMRB : public Component {
public:
    Vector3 ComPos;  // in the body's own coordinates

    void Start() override;
};

}  // namespace game::Trundor
