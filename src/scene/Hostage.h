#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// The player reached one of the people he came for.
class Hostage : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
